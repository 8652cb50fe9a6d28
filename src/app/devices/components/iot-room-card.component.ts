/*
 * Draws a bar with a room's name and its power toggle, and below it the cards that the parent
 * places inside. It switches nothing itself: the toggle's new state goes into the two-way `isOn`,
 * and the parent has to act on it. A click on the bar leaves through `select`.
 */
import { ChangeDetectionStrategy, Component, input, model, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { OnOffToggleComponent } from '../../ui/components/on-off-toggle.component';

/** A room's name and power over a grid of its cards. Each element placed inside is one cell of the grid. */
@Component({
  selector: 'app-iot-room-card',
  template: `
    <div class="header" (click)="select.emit($event)">
      <button type="button">{{ name() }}</button>
      <app-on-off-toggle
        addClass="power-toggle"
        [isOn]="isOn()"
        [label]="'SPOKEN.POWER_OF' | translate: { name: name() }"
        (isOnChange)="isOn.set($event)"
      />
    </div>
    <div class="app-device-grid"><ng-content /></div>
  `,
  styles: `
    :host {
      display: block;
    }
    .header {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: var(--app-space-3);
      margin-bottom: 6px;
      cursor: pointer;
    }
    button {
      min-width: 0;
      min-height: var(--app-touch);
      padding: 0;
      overflow: hidden;
      text-overflow: ellipsis;
      font: var(--app-type-heading);
      color: inherit;
      text-align: start;
      background: none;
      border: 0;
      cursor: inherit;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [OnOffToggleComponent, TranslatePipe],
})
export class IotRoomCardComponent {
  /**
   * 'Room' stands in only while the input is unbound; a bound null or undefined leaves the button
   * without text.
   */
  readonly name = input<string | null | undefined>('Room');
  readonly isOn = model(false);
  /**
   * Carries the DOM event itself, so the parent can look at its target or stop it.
   */
  readonly select = output<Event>();
}
