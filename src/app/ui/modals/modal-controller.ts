import { Injectable } from '@angular/core';
import type { ModalOptions } from '@ionic/angular';
import { ModalController as IonicModalController } from '@ionic/angular/modal-controller';
import { keepAnswer } from '../../core/overlays/keep-answer';
import { jsonStringifySafe } from '../../core/util/values';

/** Ionic's controller, with a spoken name for every modal, and one modal for a double press. */
@Injectable({ providedIn: 'root' })
export class ModalController extends IonicModalController {
  /** Asked for, but not yet covering what was pressed. */
  private coming?: { options: ModalOptions; modal: Promise<HTMLIonModalElement> };

  override create(options: ModalOptions): Promise<HTMLIonModalElement> {
    if (this.coming && isSamePage(this.coming.options, options)) return this.coming.modal;
    const modal = this.createNamed(options);
    const forget = () => {
      if (this.coming?.modal === modal) this.coming = undefined;
    };
    this.coming = { options, modal };
    modal.then((element) => element.addEventListener('ionModalWillPresent', forget), forget);
    return modal;
  }

  /** Screen readers announce the modal by its first heading. One without any needs an `aria-label` among its options. */
  private async createNamed(options: ModalOptions): Promise<HTMLIonModalElement> {
    const modal = keepAnswer(await super.create(options));
    modal.addEventListener('ionModalDidPresent', () => nameAfterHeading(modal), { once: true });
    return modal;
  }
}

function isSamePage(one: ModalOptions, other: ModalOptions): boolean {
  return (
    one.component === other.component &&
    jsonStringifySafe(one.componentProps) === jsonStringifySafe(other.componentProps)
  );
}

/** Ionic takes a name only when the modal is created, and its page is not there by then. */
function nameAfterHeading(modal: HTMLIonModalElement): void {
  const headings = [...modal.querySelectorAll('ion-title, h1, h2')];
  const name = headings.map((heading) => heading.textContent?.trim()).find((text) => text);
  if (name) modal.shadowRoot?.querySelector('[role=dialog]:not([aria-label])')?.setAttribute('aria-label', name);
}
