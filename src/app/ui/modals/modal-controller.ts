import { Injectable } from '@angular/core';
import { ModalController as IonicModalController } from '@ionic/angular/modal-controller';

/** Ionic's own has to be provided at the start, which would make the first page load the code behind modals. */
@Injectable({ providedIn: 'root' })
export class ModalController extends IonicModalController {}
