import { ChangeDetectionStrategy, Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';

/** Holds the address of settings for all panels. There are none yet, and no page leads here. */
@Component({
  selector: 'app-load-center-settings',
  template: `
    <ion-header backRoute="/load-center" [heading]="'SETTINGS' | translate" />

    <ion-content>
      <p class="app-web">Global Load Center settings are still to be added.</p>
    </ion-content>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, PageHeaderComponent, TranslatePipe],
})
export class LoadCenterSettingsPage {}
