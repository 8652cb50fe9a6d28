import { NgTemplateOutlet } from '@angular/common';
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  contentChild,
  ElementRef,
  inject,
  input,
  OnDestroy,
  signal,
  TemplateRef,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { FlexImageComponent } from '../../../ui/components/flex-image.component';
import { AssetPathPipe } from '../../../ui/pipes/asset-path.pipe';

const transitionMs = 2400;
/** Long enough to read a slide. */
const restMs = 5000;
/** What is in view has mostly come by then. */
const settleMs = 3000;
/** Pixels; a finger that moves less has tapped. */
const swipeDistance = 40;

const wrap = (value: number, count: number) => ((value % count) + count) % count;
const prefersStillness = () => matchMedia('(prefers-reduced-motion: reduce)').matches;

/**
 * An endless row of slides, each drawn by the template placed inside. It moves on by itself until somebody steers it,
 * and waits while it is pointed at, has the focus or is on a covered page.
 */
@Component({
  selector: 'app-slider',
  templateUrl: './slider.component.html',
  styleUrl: './slider.component.scss',
  host: { role: 'group', '[style.--in-view]': 'inView()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AssetPathPipe, FlexImageComponent, NgTemplateOutlet, TranslatePipe],
})
export class SliderComponent implements OnDestroy {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /** Both count slides and run on past either end; `position` follows `target` through the fractions between. */
  private readonly target = signal(0);
  private readonly position = signal(0);
  private readonly autoplay = setInterval(() => this.playOn(), restMs + transitionMs);
  private readonly settling = setTimeout(() => this.isSettled.set(true), settleMs);
  private frame = 0;
  private touchStart?: Touch;

  readonly slides = input.required<readonly unknown[]>();
  readonly inView = input(1);
  readonly pager = input(false, { transform: booleanAttribute });

  /** Until then a slide out of view need not fetch its picture: its template gets `isDue` false. */
  protected readonly isSettled = signal(false);
  protected readonly template = contentChild.required(TemplateRef);

  ngOnDestroy(): void {
    clearInterval(this.autoplay);
    clearTimeout(this.settling);
    cancelAnimationFrame(this.frame);
  }

  protected get current(): number {
    return wrap(this.target(), this.slides().length);
  }

  /** In slide widths from the left edge. One slide always waits left of it. */
  protected placeOf(index: number): number {
    return wrap(index - this.position() + 1, this.slides().length) - 1;
  }

  protected isShown(index: number): boolean {
    return wrap(index - this.current, this.slides().length) < this.inView();
  }

  protected steer(steps: number): void {
    clearInterval(this.autoplay);
    this.move(steps);
  }

  protected beginSwipe({ changedTouches }: TouchEvent): void {
    this.touchStart = changedTouches[0];
  }

  protected endSwipe({ changedTouches }: TouchEvent): void {
    if (!this.touchStart) return;
    const across = changedTouches[0].clientX - this.touchStart.clientX;
    const down = changedTouches[0].clientY - this.touchStart.clientY;
    if (Math.abs(across) > Math.max(swipeDistance, Math.abs(down))) this.steer(-Math.sign(across));
  }

  private playOn(): void {
    const isCovered = this.host.offsetWidth === 0;
    if (!isCovered && !this.host.matches(':hover, :focus-within') && !prefersStillness()) this.move(1);
  }

  private move(steps: number): void {
    const from = this.position();
    const to = this.target() + steps;
    const start = performance.now();
    const draw = () => {
      const timeLeft = prefersStillness() ? 0 : Math.max(0, 1 - (performance.now() - start) / transitionMs);
      // Most of the way is gone at once, so that a press is answered without delay.
      this.position.set(to + (from - to) * timeLeft ** 6);
      if (timeLeft > 0) this.frame = requestAnimationFrame(draw);
    };
    this.target.set(to);
    this.isSettled.set(true);
    cancelAnimationFrame(this.frame);
    draw();
  }
}
