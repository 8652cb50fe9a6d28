import { ChangeDetectionStrategy, Component, inject, input, output, signal } from '@angular/core';
import { NavigationEnd } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonLabel } from '@ionic/angular/ion-label';
import { getLoggerForName } from '../../core/util/logging';
import { ActivatedRouteCaptureService } from './activated-route-capture.service';
import { CustomBackActionService, CustomBackEvent } from './custom-back-action.service';
import { CustomBackListenerDirective } from './custom-back-listener.directive';
import { CustomBackTriggerDirective } from './custom-back-trigger.directive';

const logger = getLoggerForName('CustomBackButtonComponent');

/**
 * The back button of a page's header. Pages below the top one stay alive and so do their buttons; only the one whose
 * page was entered last answers.
 */
@Component({
  selector: 'app-custom-back-button',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CustomBackListenerDirective, CustomBackTriggerDirective, IonButton, IonIcon, IonLabel],
  template: `
    <div
      appCustomBackListener
      [backListenerDisabled]="backEventConsumptionDisabled"
      (back)="handleBackEvent($event)"
      [class.hidden]="!showContent()"
    >
      <ion-button
        fill="clear"
        [attr.aria-label]="targetText"
        [disabled]="isButtonDisabled"
        [appCustomBackTrigger]="id()"
        [backTriggerDisabled]="backEventEmissionDisabled"
      >
        @if (!hideIcon()) {
          <ion-icon aria-hidden="true" [slot]="hideText() ? 'icon-only' : 'start'" [name]="targetIcon" />
        }
        @if (!hideText()) {
          <ion-label>{{ targetText }}</ion-label>
        }
      </ion-button>
    </div>
  `,
  styles: `
    :host {
      display: inline-block;
    }
    .button-disabled {
      opacity: 0.5;
    }
    .hidden {
      pointer-events: none;
      visibility: hidden;
    }
  `,
})
export class CustomBackButtonComponent {
  private readonly backAction = inject(CustomBackActionService);
  private readonly routes = inject(ActivatedRouteCaptureService);
  private readonly targetRoute = signal<NavigationEnd | null>(null);

  readonly icon = input('');
  readonly text = input('');
  readonly id = input('');
  /** Where to go when there is nothing to go back to. */
  readonly fallbackRouterLink = input('');
  readonly fallbackAsRoot = input(false);
  readonly hideText = input(true);
  readonly hideIcon = input(false);
  readonly disabled = input(false);
  /** Without its content the button keeps its place. */
  readonly showContent = input(true);
  /** Leaves it to the page, by the output `back`, what going back means. */
  readonly preventDefault = input(false);
  readonly disableBackEventTrigger = input(false);
  readonly disableBackEventListener = input(false);
  /** Answers on whatever page the user is. */
  readonly bypassRouteChecks = input(false);
  readonly back = output<CustomBackEvent>();

  constructor() {
    this.routes.captureOwnRoute().then(
      (route) => this.targetRoute.set(route),
      (error) => logger.fatal('initialize error: ', error),
    );
  }

  get targetIcon(): string {
    return this.icon() || this.backAction.targetIcon;
  }

  get targetText(): string {
    return this.text() || this.backAction.targetText;
  }

  get isTopOfRouterStack(): boolean {
    return this.routes.isLastEnteredRoute(this.targetRoute());
  }

  get backEventEmissionDisabled(): boolean {
    return this.disableBackEventTrigger() || !this.isTopOfRouterStack;
  }

  get backEventConsumptionDisabled(): boolean {
    return !this.bypassRouteChecks() && (this.disableBackEventListener() || !this.isTopOfRouterStack);
  }

  get isButtonDisabled(): boolean {
    return this.disabled() || !this.showContent();
  }

  get uniqueId(): string {
    return this.id() || 'BACK_BUTTON_MISSING_ID';
  }

  handleBackEvent(event: CustomBackEvent): void {
    if (this.backEventConsumptionDisabled) {
      logger.trace('back button event consumption is disabled: ', this.uniqueId);
    } else if (this.preventDefault()) {
      this.back.emit(event);
    } else {
      this.backAction.executeAsync(this.fallbackRouterLink(), this.fallbackAsRoot());
    }
  }
}
