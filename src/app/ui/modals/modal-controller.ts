import { Injectable } from '@angular/core';
import type { ModalOptions } from '@ionic/angular';
import { ModalController as IonicModalController } from '@ionic/angular/modal-controller';

/** Ionic's controller, with a spoken name for every modal. */
@Injectable({ providedIn: 'root' })
export class ModalController extends IonicModalController {
  /** Screen readers announce the modal by its first heading. One without any needs an `aria-label` among its options. */
  override async create(options: ModalOptions): Promise<HTMLIonModalElement> {
    const modal = await super.create(options);
    modal.addEventListener('ionModalDidPresent', () => nameAfterHeading(modal), { once: true });
    return modal;
  }
}

/** Ionic takes a name only when the modal is created, and its page is not there by then. */
function nameAfterHeading(modal: HTMLIonModalElement): void {
  const headings = [...modal.querySelectorAll('ion-title, h1, h2')];
  const name = headings.map((heading) => heading.textContent?.trim()).find((text) => text);
  if (name) modal.shadowRoot?.querySelector('[role=dialog]:not([aria-label])')?.setAttribute('aria-label', name);
}
