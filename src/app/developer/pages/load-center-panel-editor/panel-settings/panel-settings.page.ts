import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { ResidentialBreakerPanel } from '../../../../cloud/models/residential-breaker-panel';
import { DiagnosticsButtonComponent } from '../../../../devices/components/diagnostics-button.component';
import { NgHardbRealTimeWatcherDirective } from '../../../../session/real-time/ng-hardb-real-time-watcher.directive';
import { ContentOverflowGradientComponent } from '../../../../ui/components/content-overflow-gradient.component';
import { LoadFailureComponent } from '../../../../ui/components/load-failure.component';
import { PageHeaderComponent } from '../../../../ui/components/page-header.component';
import { pageAction } from '../../../../ui/pages/page-action';
import { KvpItemComponent } from '../../../components/kvp-item.component';
import { EditorPage, editorPath } from '../editor-page';
import { PropertyEditorComponent } from '../property-editor.component';

@Component({
  selector: 'app-panel-editor-panel-settings',
  template: `
    <hardb-real-time-watcher modelName="ResidentialBreakerPanel" [modelId]="panelId()" />
    <ion-header heading="Panel Settings" [backRoute]="dashboardPath" />
    <ion-content>
      <div class="page">
        @if (load.didFail) {
          <app-load-failure compact (retry)="ionViewWillEnter()" />
        }
        <app-kvp-item key="Name" [value]="getPanel()?.name" />
        <app-kvp-item key="ID" [value]="panelId()" />
        <app-diagnostics-button modelName="ResidentialBreakerPanel" [modelId]="panelId()" [getRecord]="getPanel" />
        <ion-button expand="block" color="app-devtool" (click)="viewBreakers()">View Breakers</ion-button>
        <ion-button expand="block" color="app-devtool" (click)="forceOnlineStatus()">Force Online Status</ion-button>
        <app-property-editor [record]="getPanel()" (save)="tryPatchPanelAttributes($event)" />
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
    NgHardbRealTimeWatcherDirective,
    PageHeaderComponent,
    PropertyEditorComponent,
  ],
})
export class PanelSettingsPage extends EditorPage {
  private readonly navigation = inject(NavController);
  private readonly action = pageAction();

  protected readonly dashboardPath = `${editorPath}/dashboard`;

  protected viewBreakers(): Promise<boolean> {
    return this.navigation.navigateForward(`${this.panelPath}/breakers`);
  }

  protected forceOnlineStatus(): Promise<void> {
    return this.tryPatchPanelAttributes({ online: new Date().toISOString() });
  }

  protected tryPatchPanelAttributes(attributes: Partial<ResidentialBreakerPanel>): Promise<void> {
    return this.action.run(() => this.loadCenter.patchPanelById(this.panelId(), attributes));
  }
}
