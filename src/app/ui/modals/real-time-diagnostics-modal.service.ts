import { inject, Injectable } from '@angular/core';
import { buildEnvironment } from '../../../environments/build';
import { getLoggerForName } from '../../core/util/logging';
import { BaseUrlManagerService } from '../../session/connection/base-url-manager.service';
import { ModalManagerService } from './modal-manager.service';
import { ModalModulesBundle } from './modal-modules-bundle';

const logger = getLoggerForName('RealTimeDiagnosticsModalService');

/** Shows developers the live state of a record. */
@Injectable({ providedIn: 'root' })
export class RealTimeDiagnosticsModalService {
  private readonly modals = inject(ModalManagerService);
  private readonly pages = inject(ModalModulesBundle);
  private readonly clouds = inject(BaseUrlManagerService);

  /** Stricter than the gate of the developer pages, for which either of the two is enough. */
  get canShowDeveloperOptions(): boolean {
    return !buildEnvironment.production && !this.clouds.hasProdSelected;
  }

  /** Name and id tell whose live changes keep the record current: for a breaker, those of its panel. */
  async show(modelName: string, modelId: number | string, getRecord: () => unknown): Promise<HTMLIonModalElement> {
    logger.debug(`show() with real time watcher options: ${modelName} ${modelId}`);
    const component = await this.pages.load('DeveloperRealtimeDiagnosticsModalPage');
    return this.modals.openModalWithOptions({ component, componentProps: { modelName, modelId, getRecord } });
  }
}
