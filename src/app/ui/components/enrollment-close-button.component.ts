import { ChangeDetectionStrategy, Component } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { CloseIconComponent } from './close-icon.component';

/** Closes a set-up flow from its header. What that means is up to the page: listen to its click. */
@Component({
  selector: 'app-enrollment-close-button',
  template: `
    <ion-button fill="clear" class="app-close-button" [aria-label]="'SPOKEN.CLOSE' | translate">
      <app-close-icon />
    </ion-button>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CloseIconComponent, IonButton, TranslatePipe],
})
export class EnrollmentCloseButtonComponent {}
