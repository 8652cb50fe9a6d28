import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { TouchEventListenerDirective } from '../../ui/directives/touch-event-listener.directive';
import { HeldValue } from './held-value';
import { IotSwitchBrightnessSliderComponent } from './iot-switch-brightness-slider.component';

/** A brightness slider that tells the level once the finger lets go, not on the way. */
@Component({
  selector: 'app-brightness-controls',
  template: `
    <app-iot-switch-brightness-slider
      appTouchEventListener
      [brightness]="level.value"
      [brightnessMinLevel]="minLevel()"
      [brightnessMaxLevel]="maxLevel()"
      (brightnessChange)="level.hold($event ?? 0)"
      (appTouchEventEnd)="level.letGo()"
      (keyup)="level.letGo()"
    />
  `,
  styles: `
    :host {
      display: block;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IotSwitchBrightnessSliderComponent, TouchEventListenerDirective],
})
export class BrightnessControlsComponent {
  readonly minLevel = input<number | undefined>(0);
  readonly maxLevel = input<number | undefined>(100);
  readonly brightness = input<number | undefined>();
  readonly brightnessChange = output<number>();

  protected readonly level = new HeldValue(
    () => this.brightness() ?? this.minLevel() ?? 0,
    (level) => this.brightnessChange.emit(level),
  );
}
