import { inject, Injectable } from '@angular/core';
import { AppFingerprint } from './app-fingerprint';
import { NativeStorageService } from './native-storage.service';

/** Names this installation in the log, in log mails and to the cloud. */
@Injectable({ providedIn: 'root' })
export class AppFingerprintService extends AppFingerprint {
  static readonly storageKey = 'MyHarlundAppInstanceUUID';

  constructor() {
    super(inject(NativeStorageService), AppFingerprintService.storageKey);
  }
}
