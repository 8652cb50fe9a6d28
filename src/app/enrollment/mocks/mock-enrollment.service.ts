import { inject, Injectable } from '@angular/core';
import { EnrollmentApiTypeConfig } from '../models/enrollment-types';
import { EnrollmentCloud } from '../services/enrollment-cloud.service';
import { EnrollmentTargetApi } from '../services/transports/enrollment-target-api';
import { MockBleEnrollmentApiService } from './mock-ble-enrollment-api.service';
import { MockEnrollmentCloudService } from './mock-enrollment-cloud.service';
import { MockTwoWireEnrollmentApiService } from './mock-two-wire-enrollment-api.service';
import { MockWifiEnrollmentApiService } from './mock-wifi-enrollment-api.service';

/** Made-up devices and a made-up cloud, for the wizard in a developer's browser. */
@Injectable({ providedIn: 'root' })
export class MockEnrollmentService {
  private readonly cloud = inject(MockEnrollmentCloudService);
  private readonly targets: Record<EnrollmentApiTypeConfig['transport'], EnrollmentTargetApi> = {
    bluetooth: inject(MockBleEnrollmentApiService),
    twoWire: inject(MockTwoWireEnrollmentApiService),
    accessPoint: inject(MockWifiEnrollmentApiService),
  };

  partsFor(transport: EnrollmentApiTypeConfig['transport']): { target: EnrollmentTargetApi; cloud: EnrollmentCloud } {
    return { target: this.targets[transport], cloud: this.cloud };
  }
}
