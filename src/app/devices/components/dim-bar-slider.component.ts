/*
 * Turns a finger's height or a key press into a stepped value between min and max, and draws the
 * bar from that value. A drag goes through the Ionic gesture to follow(), which stores the raw
 * ratio and sets the rounded value; keys set the value directly. Both pass through limit(), so
 * neither leaves the range. The gesture needs the rendered bar, so it is created after the first
 * render and kept in a signal, which lets an effect enable or disable it from then on.
 */
import {
  afterNextRender,
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  input,
  model,
  output,
  signal,
  viewChild,
} from '@angular/core';
import type { Gesture, GestureDetail } from '@ionic/angular';
import { GestureController } from '@ionic/angular/gesture-controller';
import { clampRatio, ratioOf, ratioToPercent } from '../../core/util/ratio';
import { FlexImageComponent } from '../../ui/components/flex-image.component';
import { AssetPathPipe } from '../../ui/pipes/asset-path.pipe';

/**
 * Steps per key, with the sign as direction. A key that isn't listed gives undefined and is left
 * to the browser.
 */
const steps: Record<string, number> = {
  ArrowUp: 1,
  ArrowRight: 1,
  ArrowDown: -1,
  ArrowLeft: -1,
  PageUp: 10,
  PageDown: -10,
};

/** A tall bar that is lit up to its value. A touch or a drag anywhere on it sets the value from the finger's height. */
@Component({
  selector: 'app-dim-bar-slider',
  template: `
    <div class="container" [class.dimmed]="isDimmed()" [style.height]="height()">
      <div
        #bar
        class="bar"
        role="slider"
        aria-orientation="vertical"
        [attr.aria-label]="label()"
        [attr.aria-valuemin]="min()"
        [attr.aria-valuemax]="max()"
        [attr.aria-valuenow]="value()"
        [attr.aria-valuetext]="indicatorText() || null"
        [attr.aria-disabled]="disabled()"
        [tabindex]="disabled() ? -1 : 0"
        (keydown)="moveByKey($event)"
      >
        <div class="unlit" [style.height.%]="unlitPercent()"></div>
        @if (showStepLines()) {
          @for (offset of stepOffsets(); track offset) {
            <div class="line" [style.top.%]="offset"></div>
          }
        }
      </div>
      <div class="handle" [style.top.%]="unlitPercent()">
        <app-flex-image [src]="'range-scrubber.svg' | assetPath: 'icon'" />
        @if (indicatorText()) {
          <span class="bubble">{{ indicatorText() }}</span>
        }
      </div>
    </div>
  `,
  styles: `
    :host {
      display: block;
      min-height: 100px;
    }
    .container {
      position: relative;
      width: 132px;
      margin-inline: auto;
    }
    .bar {
      position: relative;
      height: 100%;
      overflow: hidden;
      background: var(--app-plate);
      border-radius: var(--app-radius-sheet);
      box-shadow: var(--app-shadow-plate);
      cursor: pointer;
      touch-action: none;
    }
    .bar:focus-visible {
      outline: 2px solid var(--ion-text-color);
      outline-offset: 2px;
    }
    .unlit {
      box-sizing: border-box;
      background: var(--app-color-ocean-lighten-40);
      border: 4px solid var(--app-plate);
      border-bottom-width: 0;
      border-radius: var(--app-radius-sheet) var(--app-radius-sheet) 0 0;
    }
    .line {
      position: absolute;
      inset-inline: 0;
      height: 1px;
      background: var(--app-color-ocean-base);
      opacity: 0.6;
    }
    .handle {
      position: absolute;
      left: 50%;
      width: 60px;
      height: 44px;
      translate: -50% -50%;
      pointer-events: none;
    }
    .bubble {
      position: absolute;
      top: 50%;
      left: calc(50% + 66px + var(--app-space-4));
      padding: var(--app-space-2) var(--app-space-3);
      translate: 0 -50%;
      font: var(--app-type-readout-sm);
      font-size: min(1.25rem, 6.25vw); /* what fits beside the bar */
      white-space: nowrap;
      background: var(--app-well-deep);
      border-radius: var(--app-radius-plate);
    }
    .dimmed {
      opacity: 0.5;
    }
    .dimmed .bar {
      cursor: default;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AssetPathPipe, FlexImageComponent],
})
export class DimBarSliderComponent {
  readonly min = input(0);
  readonly max = input(100);
  /** Above 0. */
  readonly step = input(1);
  /**
   * Drags and keys write here, and a two-way binding hears of it. Setting the value it already has
   * emits nothing, so a finger that moves within one step stays silent.
   */
  readonly value = model(0);
  readonly disabled = input(false, { transform: booleanAttribute });
  /** Looks disabled, yet can be dragged. */
  readonly disabledAppearance = input(false, { transform: booleanAttribute });
  /** Otherwise the lit part follows the finger, while the values still step. */
  readonly snapToStep = input(true);
  readonly showStepLines = input(false);
  readonly height = input('100%');
  readonly indicatorText = input('');
  readonly suppressGestureDefaults = input(true);
  readonly label = input('');
  /** A finger or the mouse has left the bar. */
  readonly letGo = output<void>();

  private readonly gestures = inject(GestureController);
  private readonly bar = viewChild.required<ElementRef<HTMLElement>>('bar');
  /**
   * A signal and not a plain field, so that the effect in the constructor runs again once the
   * gesture exists.
   */
  private readonly gesture = signal<Gesture | undefined>(undefined);
  /**
   * The finger's last height, from 0 at the bottom to 1 at the top, before any rounding. It is
   * drawn only when snapToStep is off.
   */
  private readonly fingerRatio = signal(0);

  protected readonly isDimmed = computed(() => this.disabled() || this.disabledAppearance());
  /**
   * The unlit part hangs from the top, so it is the complement: a value of 75 on a bar from 0 to
   * 100 leaves 25 percent unlit. The handle sits at the same offset.
   */
  protected readonly unlitPercent = computed(
    () => 100 - (this.snapToStep() ? this.percentOf(this.value()) : ratioToPercent(this.fingerRatio())),
  );
  protected readonly stepOffsets = computed(() => {
    // One line more than there are steps, because both ends count: 0 to 100 by 25 gives 4 + 1 = 5
    // offsets, 0, 25, 50, 75 and 100. A step of 0 would make the count infinite.
    const count = Math.ceil((this.max() - this.min()) / this.step()) + 1;
    return Array.from({ length: count }, (_, index) => this.percentOf(this.min() + index * this.step()));
  });

  constructor() {
    // The bar element behind viewChild isn't there during construction.
    afterNextRender(() => this.gesture.set(this.createGesture()));
    // Does nothing until the gesture is set, then runs at once and after each change of disabled.
    // It ignores disabledAppearance, so a bar that only looks disabled can still be dragged.
    effect(() => this.gesture()?.enable(!this.disabled()));
    inject(DestroyRef).onDestroy(() => this.gesture()?.destroy());
  }

  protected moveByKey(event: KeyboardEvent): void {
    const direction = steps[event.key];
    // Returns before preventDefault(), so Tab and other keys keep their normal effect, and a
    // disabled bar doesn't swallow the arrows.
    if (!direction || this.disabled()) return;
    event.preventDefault();
    // Moves from the current value and doesn't round to the step grid: with a step of 25, ArrowUp
    // takes 60 to 85. PageUp from 50 would reach 300 and is held at 100. Keys don't emit letGo.
    this.value.set(this.limit(this.value() + direction * this.step()));
  }

  private createGesture(): Gesture {
    const follow = (detail: GestureDetail) => this.follow(detail);
    return this.gestures.create({
      el: this.bar().nativeElement,
      gestureName: 'dimBarRange',
      gesturePriority: 100,
      threshold: 0,
      direction: 'y',
      disableScroll: true,
      passive: false,
      onStart: follow,
      onMove: follow,
      // The last position is applied before letGo is emitted, so a holder that acts on letGo
      // already has the final value.
      onEnd: (detail) => {
        follow(detail);
        this.letGo.emit();
      },
    });
  }

  private follow({ currentY, event }: GestureDetail): void {
    // Measured at each move, because the bar may have scrolled or changed its size since the last
    // one.
    const { top, height } = this.bar().nativeElement.getBoundingClientRect();
    // Screen coordinates grow downwards, so the share is turned round: with top 100 and height
    // 200, a finger at 150 gives 1 - 50 / 200 = 0.75.
    const ratio = clampRatio(1 - (currentY - top) / height);
    this.fingerRatio.set(ratio);
    // Steps are counted from min, and a half goes up: 62.5 percent of 0 to 100 by 25 is 2.5 steps,
    // so 3, which is 75. This local number hides the key table of the same name.
    const steps = Math.round((ratio * (this.max() - this.min())) / this.step());
    // With min 1, max 100 and step 25 the top gives 3.96, rounded to 4 steps, so 1 + 100 = 101;
    // limit() brings it back to 100.
    this.value.set(this.limit(this.min() + this.step() * steps));
    // An event that can't be cancelled, such as a touch move once scrolling has begun, is left
    // alone. The gesture is created with passive false because preventDefault() has no effect in a
    // passive listener.
    if (this.suppressGestureDefaults() && event.cancelable) event.preventDefault();
  }

  /** A range that is no whole number of steps ends at its maximum. */
  private limit(value: number): number {
    return Math.max(this.min(), Math.min(value, this.max()));
  }

  /**
   * Measured from min and not from 0: on a bar from 20 to 120, a value of 70 stands at 50 percent.
   */
  private percentOf(value: number): number {
    return ratioToPercent(ratioOf(value - this.min(), this.max() - this.min()));
  }
}
