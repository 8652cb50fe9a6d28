/*
 * Shows a switch between home and away and passes a pick on in two ways: through the two-way bound
 * status and as an event. A value from outside marks the matching button, and a missing one marks
 * neither.
 */
import { booleanAttribute, ChangeDetectionStrategy, Component, input, model, output } from '@angular/core';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { TranslatePipe } from '@ngx-translate/core';
import { ResidenceOccupancyStatus, sanitizeResidenceOccupancyStatus } from '../models/residence-occupancy-status';

/**
 * Whether somebody is at home. It keeps the person's pick, so a holder that refuses one binds both ways and puts its
 * own value back.
 */
@Component({
  selector: 'app-home-away',
  template: `
    @if (!hidden()) {
      <ion-segment
        mode="ios"
        [swipeGesture]="false"
        [value]="occupancyStatus() ?? ''"
        [attr.aria-label]="'SPOKEN.HOME_OR_AWAY' | translate"
        (ionChange)="pick($event.detail.value)"
      >
        <ion-segment-button [value]="occupancyStatusOptions.HOME">
          <ion-label>{{ 'HOME' | translate }}</ion-label>
        </ion-segment-button>
        <ion-segment-button [value]="occupancyStatusOptions.AWAY">
          <ion-label>{{ 'AWAY' | translate }}</ion-label>
        </ion-segment-button>
      </ion-segment>
    }
  `,
  styles: `
    :host {
      display: block;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonLabel, IonSegment, IonSegmentButton, TranslatePipe],
})
export class HomeAwayComponent {
  /**
   * Null and undefined both mean that the status is not known.
   */
  readonly occupancyStatus = model<ResidenceOccupancyStatus | null | undefined>();
  /**
   * The bare attribute counts as true and the text "false" as false.
   */
  readonly hidden = input(false, { transform: booleanAttribute });
  readonly select = output<ResidenceOccupancyStatus>();
  readonly occupancyStatusOptions = ResidenceOccupancyStatus;

  /**
   * The event's value is untyped, so it is sanitized first. The status is set before the event
   * goes out; in the other order, a holder that puts its own value back while handling the event
   * would be overwritten.
   */
  protected pick(value: unknown): void {
    const status = sanitizeResidenceOccupancyStatus(value);
    this.occupancyStatus.set(status);
    this.select.emit(status);
  }
}
