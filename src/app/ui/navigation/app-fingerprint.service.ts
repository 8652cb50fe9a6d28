import { inject, Injectable } from '@angular/core';
import { AppFingerprint } from '../../core/storage/app-fingerprint';
import { NativeStorageService } from '../../core/storage/native-storage.service';

/** Names this installation in the log, in log mails and to the cloud. */
@Injectable({ providedIn: 'root' })
export class AppFingerprintService extends AppFingerprint {
  static readonly storageKey = 'MyHarlundAppInstanceUUID';

  constructor() {
    super(inject(NativeStorageService), AppFingerprintService.storageKey);
  }
}
