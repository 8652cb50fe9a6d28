import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { ResidentialBreaker } from '../../../../cloud/models/residential-breaker';
import { DiagnosticsButtonComponent } from '../../../../devices/components/diagnostics-button.component';
import { LoadCenterBreakerEnergyConsumptionService } from '../../../../load-center/services/load-center-breaker-energy-consumption.service';
import { ContentOverflowGradientComponent } from '../../../../ui/components/content-overflow-gradient.component';
import { LoadFailureComponent } from '../../../../ui/components/load-failure.component';
import { PageHeaderComponent } from '../../../../ui/components/page-header.component';
import { pageAction } from '../../../../ui/pages/page-action';
import { KvpItemComponent } from '../../../components/kvp-item.component';
import { EditorPage } from '../editor-page';
import { PropertyEditorComponent } from '../property-editor.component';

/** Has no watcher: the panel's page beneath it, or the diagnostics above it, bring the live changes. */
@Component({
  selector: 'app-panel-editor-breaker-settings',
  template: `
    <ion-header heading="Breaker Settings" [backRoute]="panelPath + '/breakers'" />
    <ion-content>
      <div class="page">
        @if (load.didFail) {
          <app-load-failure compact (retry)="ionViewWillEnter()" />
        }
        <app-kvp-item key="Name" [value]="getBreaker()?.name" />
        <app-kvp-item key="ID" [value]="breakerId()" />
        <app-diagnostics-button modelName="ResidentialBreakerPanel" [modelId]="panelId()" [getRecord]="getBreaker" />
        <ion-button expand="block" color="app-devtool" (click)="forceOnlineStatus()">Force Online Status</ion-button>
        <ion-button expand="block" color="app-devtool" (click)="tryPatchBreakerAttributes({ remoteTrip: true })">
          Trip
        </ion-button>
        <ion-button expand="block" color="app-devtool" (click)="generateEnergyPoints()"
          >Generate Energy Points</ion-button
        >
        <app-property-editor [record]="getBreaker()" (save)="tryPatchBreakerAttributes($event)" />
      </div>
      <app-content-overflow-gradient />
    </ion-content>
  `,
  styleUrl: '../../../developer-page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ContentOverflowGradientComponent,
    DiagnosticsButtonComponent,
    IonButton,
    IonContent,
    KvpItemComponent,
    LoadFailureComponent,
    PageHeaderComponent,
    PropertyEditorComponent,
  ],
})
export class BreakerSettingsPage extends EditorPage {
  private readonly energy = inject(LoadCenterBreakerEnergyConsumptionService);
  private readonly action = pageAction();

  readonly breakerId = input('');

  protected readonly getBreaker = () => this.session.residentialBreakers.get(this.breakerId());

  protected forceOnlineStatus(): Promise<void> {
    return this.tryPatchBreakerAttributes({ online: new Date().toISOString(), offline: null });
  }

  protected generateEnergyPoints(): Promise<unknown> {
    return this.energy.generateEnergyConsumptionPointsForBreakerById(this.breakerId(), 10);
  }

  protected tryPatchBreakerAttributes(attributes: Partial<ResidentialBreaker>): Promise<void> {
    return this.action.run(() => this.loadCenter.patchBreakerById(this.breakerId(), attributes));
  }
}
