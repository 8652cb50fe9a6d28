import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { IllustrationComponent } from '../../../ui/components/illustration.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { SchlageHomeAwayStatus, schlageTriggers } from '../../models/schlage-triggers';

/** Explains the trigger that its route names. */
@Component({
  selector: 'app-schlage-support',
  template: `
    <ion-header [heading]="trigger.title | translate" backRoute="/schlage/dashboard" />
    <ion-content>
      <div class="app-web">
        <app-illustration size="lg" [name]="trigger.illustration" />
        <h1>{{ 'HOW_DOES_IT_WORK' | translate }}</h1>
        @for (paragraph of trigger.help; track paragraph) {
          <p>{{ paragraph | translate }}</p>
        }
      </div>
    </ion-content>
  `,
  styles: `
    .app-web {
      padding-block: var(--app-space-5);
      text-align: center;
    }
    h1 {
      font: var(--app-type-heading);
    }
    p {
      color: var(--app-text-soft);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IllustrationComponent, IonContent, PageHeaderComponent, TranslatePipe],
})
export class SchlageSupportPage {
  protected readonly trigger =
    schlageTriggers[inject(ActivatedRoute).snapshot.data['trigger'] as SchlageHomeAwayStatus];
}
