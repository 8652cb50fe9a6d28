// The services that the app calls. Those of the cloud's other models are in other-services.ts.
import { Injectable } from '@angular/core';
import { modelApi } from './model-api';

export { PersonApi } from './person-api';

@Injectable({ providedIn: 'root' })
export class PreferenceApi extends modelApi('Preference') {}

@Injectable({ providedIn: 'root' })
export class GeocoderApi extends modelApi('Geocoder') {}

@Injectable({ providedIn: 'root' })
export class ResidentialAccountApi extends modelApi('ResidentialAccount') {}

@Injectable({ providedIn: 'root' })
export class ResidenceApi extends modelApi('Residence') {}

@Injectable({ providedIn: 'root' })
export class ResidentialRoomApi extends modelApi('ResidentialRoom') {}

@Injectable({ providedIn: 'root' })
export class ResidentialPermissionApi extends modelApi('ResidentialPermission') {}

@Injectable({ providedIn: 'root' })
export class ResidentialBreakerPanelApi extends modelApi('ResidentialBreakerPanel') {}

@Injectable({ providedIn: 'root' })
export class ResidentialBreakerApi extends modelApi('ResidentialBreaker') {}

@Injectable({ providedIn: 'root' })
export class IotSwitchApi extends modelApi('IotSwitch') {}

@Injectable({ providedIn: 'root' })
export class ResidentialSceneApi extends modelApi('ResidentialScene') {}

@Injectable({ providedIn: 'root' })
export class ResidentialActivityApi extends modelApi('ResidentialActivity') {}

@Injectable({ providedIn: 'root' })
export class ResidentialActionApi extends modelApi('ResidentialAction') {}

@Injectable({ providedIn: 'root' })
export class ResidentialScheduleApi extends modelApi('ResidentialSchedule') {}

@Injectable({ providedIn: 'root' })
export class AugustIntegrationApi extends modelApi('AugustIntegration') {}

@Injectable({ providedIn: 'root' })
export class HcsAppApi extends modelApi('HcsApp') {}

@Injectable({ providedIn: 'root' })
export class IotButtonApi extends modelApi('IotButton') {}

@Injectable({ providedIn: 'root' })
export class ResidentialOrganizationApi extends modelApi('ResidentialOrganization') {}

@Injectable({ providedIn: 'root' })
export class AppLogApi extends modelApi('AppLog') {}

@Injectable({ providedIn: 'root' })
export class IotMmaApi extends modelApi('IotMma') {}

@Injectable({ providedIn: 'root' })
export class IotBridgeApi extends modelApi('IotBridge') {}
