/*
 * A button that shows whether a breaker's LED blinks and switches it over. The state is read from
 * the session's breakers and written through the manager, with a ChoiceEdit between the two; a tap
 * runs through the page's orReport.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { ChoiceEdit } from '../../../core/util/choice-edit';
import { AppSessionService } from '../../../session/app-session.service';
import { LoadCenterManagerService } from '../../services/load-center-manager.service';
import { BreakerPage } from './breaker-page';

/** Lets one breaker or metering half blink, or stop. It blinks on when the page is left. */
@Component({
  selector: 'app-identify-button',
  template: `
    <ion-button expand="block" fill="outline" color="app-green-base" (click)="toggle()">
      {{ text() }}
      @if (blinks.value) {
        <span slot="end" class="identifying-icon"></span>
      }
    </ion-button>
  `,
  styles: `
    ion-button {
      margin: 0;
    }
    span {
      margin-inline-start: var(--app-space-2);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonButton],
})
export class IdentifyButtonComponent {
  private readonly page = inject(BreakerPage);
  private readonly breakers = inject(AppSessionService).residentialBreakers;
  private readonly manager = inject(LoadCenterManagerService);

  readonly breakerId = input.required<string>();
  readonly text = input.required<string>();

  /**
   * Both functions read breakerId when called, not here: a required input throws if it is read
   * before it is bound. A breaker the session does not know counts as not blinking.
   */
  protected readonly blinks = new ChoiceEdit(
    () => !!this.breakers.get(this.breakerId())?.blinkLED,
    (blinks) => this.manager.setBreakerIdentifyStateById(this.breakerId(), blinks),
  );

  /**
   * The choice is the opposite of the value on display: false shown means true is sent.
   */
  protected toggle(): Promise<void> {
    return this.page.orReport(this.blinks.choose(!this.blinks.value));
  }
}
