import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { IonNote } from '@ionic/angular/ion-note';
import { NavController } from '@ionic/angular/nav-controller';
import { AppSessionService } from '../../../../session/app-session.service';
import { ContentOverflowGradientComponent } from '../../../../ui/components/content-overflow-gradient.component';
import { LoadFailureComponent } from '../../../../ui/components/load-failure.component';
import { PageHeaderComponent } from '../../../../ui/components/page-header.component';
import { SectionHeaderComponent } from '../../../../ui/components/section-header.component';
import { pageLoad } from '../../../../ui/pages/page-load';
import { editorPath } from '../editor-page';

/** The panels of the current residence, each a way into its record. */
@Component({
  selector: 'app-panel-editor-dashboard',
  template: `
    <ion-header heading="HLC System Dashboard" backRoute="/development/dashboard" />
    <ion-content>
      <div class="page">
        <app-section-header label="Panels" />
        <ion-list class="app-rows">
          @for (panel of session.residentialBreakerPanels.values(); track panel.id) {
            <ion-item button detail (click)="edit(panel.id)">
              <ion-label>
                <div>{{ panel.name }}</div>
                <ion-note>{{ panel.id }}</ion-note>
              </ion-label>
              <ion-note slot="end">Edit</ion-note>
            </ion-item>
          }
        </ion-list>
        @if (load.didFail) {
          <app-load-failure compact (retry)="ionViewWillEnter()" />
        }
      </div>
      <app-content-overflow-gradient />
    </ion-content>
  `,
  styleUrl: '../../../developer-page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ContentOverflowGradientComponent,
    IonContent,
    IonItem,
    IonLabel,
    IonList,
    IonNote,
    LoadFailureComponent,
    PageHeaderComponent,
    SectionHeaderComponent,
  ],
})
export class DashboardPage {
  private readonly navigation = inject(NavController);
  protected readonly session = inject(AppSessionService);
  protected readonly load = pageLoad();

  ionViewWillEnter(): Promise<void> {
    return this.load.run(() => this.session.loadAllBreakerPanelsForCurrentResidence());
  }

  protected edit(panelId: string): Promise<boolean> {
    return this.navigation.navigateForward([editorPath, 'panels', panelId]);
  }
}
