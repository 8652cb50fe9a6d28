import { ChangeDetectionStrategy, Component, input, linkedSignal, output } from '@angular/core';
import { TouchEventListenerDirective } from '../../ui/directives/touch-event-listener.directive';
import { IotSwitchBrightnessSliderComponent } from './iot-switch-brightness-slider.component';

/** A brightness slider that tells the level once the finger lets go, not on the way. */
@Component({
  selector: 'app-brightness-controls',
  template: `
    <app-iot-switch-brightness-slider
      appTouchEventListener
      [brightness]="level()"
      [brightnessMinLevel]="minLevel()"
      [brightnessMaxLevel]="maxLevel()"
      (brightnessChange)="level.set($event ?? 0)"
      (appTouchEventEnd)="brightnessChange.emit(level())"
      (keyup)="tellKeyboardMove()"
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

  protected readonly level = linkedSignal<number>(() => this.brightness() ?? this.minLevel() ?? 0);

  protected tellKeyboardMove(): void {
    if (this.level() !== (this.brightness() ?? this.minLevel() ?? 0)) this.brightnessChange.emit(this.level());
  }
}
