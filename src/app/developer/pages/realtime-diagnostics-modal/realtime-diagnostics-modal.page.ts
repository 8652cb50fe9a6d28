import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { optObject } from '../../../core/util/values';
import { NgHardbRealTimeWatcherDirective } from '../../../session/real-time/ng-hardb-real-time-watcher.directive';
import { CustomBackListenerDirective } from '../../../ui/back/custom-back-listener.directive';
import { CloseIconComponent } from '../../../ui/components/close-icon.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { ModalController } from '../../../ui/modals/modal-controller';
import { KvpItemComponent } from '../../components/kvp-item.component';
import { KvpItemDividerComponent } from './kvp-item-divider.component';

/** Every member of one record, as the session holds it at this moment. */
@Component({
  selector: 'app-developer-realtime-diagnostics-modal',
  template: `
    <hardb-real-time-watcher [modelName]="modelName()" [modelId]="modelId()" />
    <ion-header heading="Real-Time Diagnostics" withoutBack>
      <ion-buttons slot="end" appCustomBackListener (back)="dismiss()">
        <ion-button aria-label="Close" (click)="dismiss()"><app-close-icon /></ion-button>
      </ion-buttons>
    </ion-header>
    <ion-content>
      <div tabindex="0" role="group" aria-label="Record">
        <app-kvp-item-divider>Source Details</app-kvp-item-divider>
        <app-kvp-item key="Model Type" [value]="modelName()" />
        <app-kvp-item key="Model ID" [value]="modelId()" />
        <app-kvp-item-divider>Properties</app-kvp-item-divider>
        @for (key of modelPropertyKeys; track key) {
          <app-kvp-item [key]="key" [value]="record[key]" />
        }
      </div>
    </ion-content>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    CloseIconComponent,
    CustomBackListenerDirective,
    IonButton,
    IonButtons,
    IonContent,
    KvpItemComponent,
    KvpItemDividerComponent,
    NgHardbRealTimeWatcherDirective,
    PageHeaderComponent,
  ],
})
export class DeveloperRealtimeDiagnosticsModalPage {
  private readonly modals = inject(ModalController);

  readonly modelName = input('');
  readonly modelId = input<number | string>();
  readonly getRecord = input<() => unknown>();

  protected get record(): Record<string, unknown> {
    return optObject(this.getRecord()?.());
  }

  protected get modelPropertyKeys(): string[] {
    return Object.keys(this.record).sort();
  }

  protected dismiss(): Promise<boolean> {
    return this.modals.dismiss();
  }
}
