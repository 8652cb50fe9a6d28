import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { IonNote } from '@ionic/angular/ion-note';
import { NavController } from '@ionic/angular/nav-controller';
import { ContentOverflowGradientComponent } from '../../../../ui/components/content-overflow-gradient.component';
import { LoadFailureComponent } from '../../../../ui/components/load-failure.component';
import { PageHeaderComponent } from '../../../../ui/components/page-header.component';
import { SectionHeaderComponent } from '../../../../ui/components/section-header.component';
import { EditorPage } from '../editor-page';

@Component({
  selector: 'app-panel-editor-panel-breakers',
  template: `
    <ion-header heading="Breaker List" [backRoute]="panelPath" />
    <ion-content>
      <div class="page">
        <app-section-header label="{{ getPanel()?.name }} Breakers" />
        <ion-list class="app-rows">
          @for (breaker of loadCenter.getCachedBreakersByPanelId(panelId()); track breaker.id) {
            <ion-item button detail (click)="edit(breaker.id)">
              <ion-label>
                <div>{{ breaker.name }}</div>
                <ion-note>{{ breaker.id }}</ion-note>
                <ion-note
                  >Model: {{ breaker.model }} - Position: {{ breaker.position }} - Poles: {{ breaker.poles }}</ion-note
                >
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
export class PanelBreakersPage extends EditorPage {
  private readonly navigation = inject(NavController);

  protected edit(breakerId: string): Promise<boolean> {
    return this.navigation.navigateForward(`${this.panelPath}/breakers/${encodeURIComponent(breakerId)}`);
  }
}
