import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { IllustrationComponent } from '../../ui/components/illustration.component';
import { WizardPageComponent } from '../../ui/components/wizard-page.component';

/** The whole last screen of a set-up. Content inside follows the message. */
@Component({
  selector: 'app-setup-complete-view',
  template: `
    <app-wizard-page
      [heading]="headingKey() | translate"
      [confirmText]="'FINISH' | translate"
      [cancelText]="addAnotherKey() | translate"
      [withoutCancel]="!addAnotherKey()"
      (confirm)="finish.emit()"
      (cancel)="addAnother.emit()"
    >
      <app-illustration [name]="illustration()" [size]="illustrationSize()" />
      @if (messageKey()) {
        <p>{{ messageKey() | translate }}</p>
      }
      <ng-content />
    </app-wizard-page>
  `,
  styleUrl: './wizard-text.scss',
  styles: `
    :host {
      display: contents;
    }
    app-illustration {
      margin-bottom: var(--app-space-4);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IllustrationComponent, TranslatePipe, WizardPageComponent],
})
export class SetupCompleteViewComponent {
  readonly headingKey = input('SETUP_COMPLETE_HAPPY_HEADER');
  readonly illustration = input('residence/illustration-success');
  readonly illustrationSize = input('md');
  readonly messageKey = input('SETUP_COMPLETE_HAPPY_MESSAGE');
  /** Empty for no second button. */
  readonly addAnotherKey = input('ADD_ANOTHER_PRODUCT');

  readonly finish = output<void>();
  readonly addAnother = output<void>();
}
