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
      (brightnessChange)="move($event ?? 0)"
      (appTouchEventEnd)="tellMove()"
      (keyup)="tellMove()"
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

  /** Nobody else moves the slider under the finger. */
  protected readonly level = linkedSignal<number, number>({
    source: () => this.brightness() ?? this.minLevel() ?? 0,
    computation: (brightness, before) => (this.isMoved ? before!.value : brightness),
  });

  private isMoved = false;

  protected move(level: number): void {
    this.level.set(level);
    this.isMoved = true;
  }

  /** A touch of the words, or a scroll that begins here, moves nothing. */
  protected tellMove(): void {
    if (this.isMoved) this.brightnessChange.emit(this.level());
    this.isMoved = false;
  }
}
