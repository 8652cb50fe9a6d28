/*
 * Frames the privacy policy component as a page that can be routed to. The header with its way
 * back is drawn while the web app is not active; otherwise the policy stands without it.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { WebappViewStateService } from '../../../ui/web-view/webapp-view-state.service';
import { PrivacyPolicyComponent } from './privacy-policy.component';

/**
 * The `ion-header` tag is matched by `PageHeaderComponent`, not by Ionic's own header, which is
 * not imported.
 */
@Component({
  selector: 'app-privacy',
  template: `
    @if (!viewState.isWebappActive) {
      <ion-header [heading]="'PRIVACY' | translate" backRoute="/" backAsRoot />
    }
    <ion-content>
      <div class="app-web"><app-privacy-policy /></div>
    </ion-content>
  `,
  styleUrl: '../legal-page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, PageHeaderComponent, PrivacyPolicyComponent, TranslatePipe],
})
export class PrivacyPage {
  protected readonly viewState = inject(WebappViewStateService);
}
