/*
 * Gives each model of the cloud an injectable service by extending the class that `modelApi`
 * builds from the model's name. The name decides the address and the methods a service has, so the
 * bodies are empty, except where a call needs its own code, as in `NexaraInvitationApi`.
 * `PersonApi` has its own code too and is passed on from here, so that callers find the services
 * in one place. The exports must match the model table: a new model needs a class here, and a
 * runtime export that is not a service does not belong here.
 */
import { Injectable } from '@angular/core';
import { Observable } from 'rxjs';
import { HeaderHook } from './cloud-model-api';
import { modelApi } from './model-api';

export { PersonApi } from './person-api';

/**
 * `providedIn: 'root'` creates the service on first injection and shares that instance, so no
 * providers list has to name it. The decorator is needed on each class, as the one `modelApi`
 * returns is not what callers inject.
 */
@Injectable({ providedIn: 'root' })
export class PreferenceApi extends modelApi('Preference') {}

/**
 * Has no `patchAttributes`. `reverse(47.5, -8)` sends its numbers in the query, as
 * `lat=47.5&lng=-8`.
 */
@Injectable({ providedIn: 'root' })
export class GeocoderApi extends modelApi('Geocoder') {}

@Injectable({ providedIn: 'root' })
export class ResidentialAccountApi extends modelApi('ResidentialAccount') {}

/**
 * `energyConsumptionForMonth` takes the id first but sends it last in the query, not in the path;
 * its options object goes along as JSON text.
 */
@Injectable({ providedIn: 'root' })
export class ResidenceApi extends modelApi('Residence') {}

/**
 * `turnOn(42)` names the room in the query, `turnOn?id=42`, whereas `updateAttributes(4, …)` puts
 * the id into the path.
 */
@Injectable({ providedIn: 'root' })
export class ResidentialRoomApi extends modelApi('ResidentialRoom') {}

@Injectable({ providedIn: 'root' })
export class ResidentialPermissionApi extends modelApi('ResidentialPermission') {}

/**
 * Ids may be text such as `HDATA-1`. In `replaceQHB('A', 'B')` the first id goes into the path and
 * the second into the query as `oldId`.
 */
@Injectable({ providedIn: 'root' })
export class ResidentialBreakerPanelApi extends modelApi('ResidentialBreakerPanel') {}

/**
 * `energyConsumptionForDay` wants the panel's id before the breaker's. Both can be strings, so the
 * compiler may not notice when they are swapped.
 */
@Injectable({ providedIn: 'root' })
export class ResidentialBreakerApi extends modelApi('ResidentialBreaker') {}

/**
 * Ids are escaped into one path segment: `../Person/7` becomes `..%2FPerson%2F7` and cannot lead
 * to another model. `identify` without seconds leaves the query out.
 */
@Injectable({ providedIn: 'root' })
export class IotSwitchApi extends modelApi('IotSwitch') {}

/**
 * `execute(42)` sends `?id=42`, but an id of 0 is left out of the query.
 */
@Injectable({ providedIn: 'root' })
export class ResidentialSceneApi extends modelApi('ResidentialScene') {}

@Injectable({ providedIn: 'root' })
export class ResidentialActivityApi extends modelApi('ResidentialActivity') {}

@Injectable({ providedIn: 'root' })
export class ResidentialActionApi extends modelApi('ResidentialAction') {}

/**
 * `patchOrCreate` goes out as PUT for this model, in spite of its name.
 */
@Injectable({ providedIn: 'root' })
export class ResidentialScheduleApi extends modelApi('ResidentialSchedule') {}

/**
 * `operation()` called without arguments still sends its four query parameters, each as an encoded
 * `{}`.
 */
@Injectable({ providedIn: 'root' })
export class AugustIntegrationApi extends modelApi('AugustIntegration') {}

/**
 * In `_getFirmware` null and undefined differ: a null argument is left out of the query, while one
 * that is not given is sent as `{}`. Pass null for what should not appear.
 */
@Injectable({ providedIn: 'root' })
export class HcsAppApi extends modelApi('HcsApp') {}

/**
 * `patchAttributes` uses PATCH here, whereas the same method of `IotBridgeApi` uses PUT; the verb
 * depends on the model.
 */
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

/**
 * `getOrganization(5)` takes a refresh value where list relations may take a filter, and sends
 * `refresh={}` when it is not given.
 */
@Injectable({ providedIn: 'root' })
export class LocationApi extends modelApi('Location') {}

@Injectable({ providedIn: 'root' })
export class OrganizationApi extends modelApi('Organization') {}

@Injectable({ providedIn: 'root' })
export class PermissionApi extends modelApi('Permission') {}

@Injectable({ providedIn: 'root' })
export class InstallationApi extends modelApi('Installation') {}

@Injectable({ providedIn: 'root' })
export class AppApi extends modelApi('App') {}

@Injectable({ providedIn: 'root' })
export class ControllerApi extends modelApi('Controller') {}

@Injectable({ providedIn: 'root' })
export class InvitationApi extends modelApi('Invitation') {}

@Injectable({ providedIn: 'root' })
export class ThermostatApi extends modelApi('Thermostat') {}

@Injectable({ providedIn: 'root' })
export class AreaApi extends modelApi('Area') {}

@Injectable({ providedIn: 'root' })
export class LoadApi extends modelApi('Load') {}

@Injectable({ providedIn: 'root' })
export class ShadeApi extends modelApi('Shade') {}

@Injectable({ providedIn: 'root' })
export class SensorApi extends modelApi('Sensor') {}

/**
 * The address is `Whitelist`, without the plural ending that many other models get.
 */
@Injectable({ providedIn: 'root' })
export class WhitelistApi extends modelApi('Whitelist') {}

@Injectable({ providedIn: 'root' })
export class LoadDefinitionApi extends modelApi('LoadDefinition') {}

@Injectable({ providedIn: 'root' })
export class SensorDefinitionApi extends modelApi('SensorDefinition') {}

@Injectable({ providedIn: 'root' })
export class ThermostatDefinitionApi extends modelApi('ThermostatDefinition') {}

@Injectable({ providedIn: 'root' })
export class UpdateApi extends modelApi('Update') {}

@Injectable({ providedIn: 'root' })
export class ShadeDefinitionApi extends modelApi('ShadeDefinition') {}

/**
 * `unlinkPeople(7, 3)` sends its DELETE to `people/rel/3`, the address of the link between the two
 * records.
 */
@Injectable({ providedIn: 'root' })
export class ManagementTierApi extends modelApi('ManagementTier') {}

/**
 * Patches by id alone: it has `patchAttributes` but no `patchOrCreate`.
 */
@Injectable({ providedIn: 'root' })
export class FeedItemApi extends modelApi('FeedItem') {}

@Injectable({ providedIn: 'root' })
export class HolidayDefinitionApi extends modelApi('HolidayDefinition') {}

@Injectable({ providedIn: 'root' })
export class ActivityApi extends modelApi('Activity') {}

@Injectable({ providedIn: 'root' })
export class ActivityTriggerApi extends modelApi('ActivityTrigger') {}

@Injectable({ providedIn: 'root' })
export class ActionBlockApi extends modelApi('ActionBlock') {}

@Injectable({ providedIn: 'root' })
export class ActionApi extends modelApi('Action') {}

@Injectable({ providedIn: 'root' })
export class TouchscreenApi extends modelApi('Touchscreen') {}

@Injectable({ providedIn: 'root' })
export class TouchscreenDefinitionApi extends modelApi('TouchscreenDefinition') {}

@Injectable({ providedIn: 'root' })
export class ThermostatSnapshotApi extends modelApi('ThermostatSnapshot') {}

@Injectable({ providedIn: 'root' })
export class LoadSnapshotApi extends modelApi('LoadSnapshot') {}

@Injectable({ providedIn: 'root' })
export class SensorSnapshotApi extends modelApi('SensorSnapshot') {}

@Injectable({ providedIn: 'root' })
export class AreaSnapshotApi extends modelApi('AreaSnapshot') {}

@Injectable({ providedIn: 'root' })
export class ResidentialAreaApi extends modelApi('ResidentialArea') {}

@Injectable({ providedIn: 'root' })
export class ResidentialBreakerPanelReplacementApi extends modelApi('ResidentialBreakerPanelReplacement') {}

@Injectable({ providedIn: 'root' })
export class IotNexaraSwitchApi extends modelApi('IotNexaraSwitch') {}

@Injectable({ providedIn: 'root' })
export class NexaraOrganizationApi extends modelApi('NexaraOrganization') {}

@Injectable({ providedIn: 'root' })
export class NexaraPermissionApi extends modelApi('NexaraPermission') {}

@Injectable({ providedIn: 'root' })
export class VexaNotifierApi extends modelApi('VexaNotifier') {}

@Injectable({ providedIn: 'root' })
export class VexaNotifierEmailApi extends modelApi('VexaNotifierEmail') {}

@Injectable({ providedIn: 'root' })
export class AlexaTokenApi extends modelApi('AlexaToken') {}

@Injectable({ providedIn: 'root' })
export class OauthTokenApi extends modelApi('OauthToken') {}

@Injectable({ providedIn: 'root' })
export class ApiPartnerApi extends modelApi('ApiPartner') {}

@Injectable({ providedIn: 'root' })
export class ResidentialPartnerApi extends modelApi('ResidentialPartner') {}

/**
 * Its address is `ifttt/v1`, not one formed from the model's name, and it has no
 * `patchAttributes`.
 */
@Injectable({ providedIn: 'root' })
export class IftttApi extends modelApi('Ifttt') {}

@Injectable({ providedIn: 'root' })
export class UserFeedbackApi extends modelApi('UserFeedback') {}

@Injectable({ providedIn: 'root' })
export class ResidentialFeedItemApi extends modelApi('ResidentialFeedItem') {}

@Injectable({ providedIn: 'root' })
export class ResidentialBreakerSnapshotApi extends modelApi('ResidentialBreakerSnapshot') {}

@Injectable({ providedIn: 'root' })
export class ResidentialBreakerEnergyApi extends modelApi('ResidentialBreakerEnergy') {}

@Injectable({ providedIn: 'root' })
export class ResidentialBreakerTripApi extends modelApi('ResidentialBreakerTrip') {}

@Injectable({ providedIn: 'root' })
export class NestIntegrationApi extends modelApi('NestIntegration') {}

/**
 * `patchOrCreate` uses PATCH here, while `MscFixtureApi` uses PUT for it.
 */
@Injectable({ providedIn: 'root' })
export class NestActivityApi extends modelApi('NestActivity') {}

@Injectable({ providedIn: 'root' })
export class CommercialProjectApi extends modelApi('CommercialProject') {}

@Injectable({ providedIn: 'root' })
export class BeamDeviceApi extends modelApi('BeamDevice') {}

@Injectable({ providedIn: 'root' })
export class BeamTemplateApi extends modelApi('BeamTemplate') {}

@Injectable({ providedIn: 'root' })
export class CommercialPermissionApi extends modelApi('CommercialPermission') {}

@Injectable({ providedIn: 'root' })
export class NestActionApi extends modelApi('NestAction') {}

@Injectable({ providedIn: 'root' })
export class AlexaEventTokenApi extends modelApi('AlexaEventToken') {}

@Injectable({ providedIn: 'root' })
export class AugustActionApi extends modelApi('AugustAction') {}

@Injectable({ providedIn: 'root' })
export class AugustLockApi extends modelApi('AugustLock') {}

@Injectable({ providedIn: 'root' })
export class QpxProjectApi extends modelApi('QpxProject') {}

@Injectable({ providedIn: 'root' })
export class QpxPermissionApi extends modelApi('QpxPermission') {}

@Injectable({ providedIn: 'root' })
export class QpxRoleMappingApi extends modelApi('QpxRoleMapping') {}

/**
 * `getQpxControllers` takes a refresh value here but a filter in `QpxProjectApi`, so the two calls
 * are not interchangeable.
 */
@Injectable({ providedIn: 'root' })
export class QpxAreaApi extends modelApi('QpxArea') {}

@Injectable({ providedIn: 'root' })
export class QpxControllerApi extends modelApi('QpxController') {}

@Injectable({ providedIn: 'root' })
export class QpxInvitationApi extends modelApi('QpxInvitation') {}

@Injectable({ providedIn: 'root' })
export class PartnerRequestApi extends modelApi('PartnerRequest') {}

@Injectable({ providedIn: 'root' })
export class NexaraBuildingApi extends modelApi('NexaraBuilding') {}

@Injectable({ providedIn: 'root' })
export class NexaraAreaApi extends modelApi('NexaraArea') {}

@Injectable({ providedIn: 'root' })
export class NexaraInvitationApi extends modelApi('NexaraInvitation') {
  /** The key stands in the path and in the query. */
  accept(invitationKey: string, hook?: HeaderHook): Observable<unknown> {
    // The placeholder is still in the address at this point; `request` fills it in.
    const url = this.urlOf('/:invitationKey/accept');
    // After the address come the values for the path, the query and the body. Both uses of the key
    // are escaped: `k/1` gives `k%2F1/accept?invitationKey=k%2F1`, so a slash in the key cannot
    // split the path.
    return this.request('POST', url, { invitationKey }, { invitationKey }, {}, false, hook);
  }
}

/**
 * `patchAttributes` uses PATCH, and the address is `Firmware`, the same as the name.
 */
@Injectable({ providedIn: 'root' })
export class FirmwareApi extends modelApi('Firmware') {}

@Injectable({ providedIn: 'root' })
export class HcsRoleApi extends modelApi('HcsRole') {}

@Injectable({ providedIn: 'root' })
export class HcsRoleMappingApi extends modelApi('HcsRoleMapping') {}

@Injectable({ providedIn: 'root' })
export class ResidentialOrganizationPermissionApi extends modelApi('ResidentialOrganizationPermission') {}

@Injectable({ providedIn: 'root' })
export class ResidentialBreakerFirmwareApi extends modelApi('ResidentialBreakerFirmware') {}

@Injectable({ providedIn: 'root' })
export class ApiGatewayApi extends modelApi('ApiGateway') {}

@Injectable({ providedIn: 'root' })
export class KKBLETripDataApi extends modelApi('KKBLETripData') {}

@Injectable({ providedIn: 'root' })
export class VsWiFiLogApi extends modelApi('VsWiFiLog') {}

/**
 * `uploadFirmware(8, 'f', '1')` takes the id first but sends it last, as
 * `filename=f&version=1&id=8`.
 */
@Injectable({ providedIn: 'root' })
export class KKBLEDeviceApi extends modelApi('KKBLEDevice') {}

@Injectable({ providedIn: 'root' })
export class InstallerApplicationApi extends modelApi('InstallerApplication') {}

/**
 * `addEntry('A', 'B', false)` does send `tested=false`; a false value is not treated as missing.
 */
@Injectable({ providedIn: 'root' })
export class OfficeEntryLogApi extends modelApi('OfficeEntryLog') {}

@Injectable({ providedIn: 'root' })
export class NexaraLogApi extends modelApi('NexaraLog') {}

@Injectable({ providedIn: 'root' })
export class NexaraSwitchSnapshotApi extends modelApi('NexaraSwitchSnapshot') {}

@Injectable({ providedIn: 'root' })
export class SchlageIntegrationApi extends modelApi('SchlageIntegration') {}

@Injectable({ providedIn: 'root' })
export class SchlageActionApi extends modelApi('SchlageAction') {}

@Injectable({ providedIn: 'root' })
export class SchlageLockApi extends modelApi('SchlageLock') {}

/**
 * A device has a single fixture, so `updateMscFixture(5)` and `destroyMscFixture(5)` take the
 * device's id and no fixture id.
 */
@Injectable({ providedIn: 'root' })
export class MscDeviceApi extends modelApi('MscDevice') {}

@Injectable({ providedIn: 'root' })
export class MscFixtureApi extends modelApi('MscFixture') {}
