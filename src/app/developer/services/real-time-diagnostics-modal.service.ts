import { inject, Injectable } from '@angular/core';
import { ModalManagerService } from '../../ui/modals/modal-manager.service';
import { ModalModulesBundle } from '../../ui/modals/modal-modules-bundle';

/** Shows developers the live state of a record. */
@Injectable({ providedIn: 'root' })
export class RealTimeDiagnosticsModalService {
  private readonly modals = inject(ModalManagerService);
  private readonly pages = inject(ModalModulesBundle);

  /** Off until the modal page exists. */
  readonly canShowDeveloperOptions: boolean = false;

  async show(modelName: string, modelId: number | string, getRecord: () => unknown): Promise<HTMLIonModalElement> {
    const component = await this.pages.load('DeveloperRealtimeDiagnosticsModalPage');
    return this.modals.openModalWithOptions({ component, componentProps: { modelName, modelId, getRecord } });
  }
}
