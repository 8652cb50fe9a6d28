import { ChangeDetectionStrategy, Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';

/** Holds the address for a list of locks. Nothing leads here. */
@Component({
  selector: 'app-august-locks',
  template: `
    <ion-header [heading]="'AUGUST_LOCKS' | translate" backRoute="/connections" />
    <ion-content><p>TODO: august-locks page content</p></ion-content>
  `,
  styles: `
    p {
      text-align: center;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, PageHeaderComponent, TranslatePipe],
})
export class AugustLocksPage {}
