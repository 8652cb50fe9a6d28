/*
 * Tests three attribute directives through one host component. `show` creates the host with the
 * debounce options of a test, which then changes signals or fires DOM events and checks the
 * recorded outputs or the footer's state. Fake timers move `Date.now()` and the timeouts together,
 * and the debounce needs both.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FooterManagerService } from '../web-view/footer-manager.service';
import { FooterStateChangeTriggerDirective } from './footer-state-change-trigger.directive';
import { ModelDebounceDirective } from './model-debounce.directive';
import { TouchEventListenerDirective } from './touch-event-listener.directive';

/**
 * The debounced element and the text field sit inside the condition, so that a test can destroy
 * them through `isThere`.
 */
@Component({
  template: `
    @if (isThere()) {
      <i
        [appModelDebounceTarget]="level()"
        [appModelDebounceTargetDelay]="delay()"
        [appModelDebounceEdgeTarget]="edge()"
        [appModelDebounceMaxWait]="maxWait()"
        (appModelDebounceTargetChange)="told.push($event)"
      ></i>
      <input appFooterStateChangeTrigger />
    }
    <b appTouchEventListener (appTouchEventStart)="told.push('down')" (appTouchEventEnd)="told.push('up')"></b>
  `,
  imports: [FooterStateChangeTriggerDirective, ModelDebounceDirective, TouchEventListenerDirective],
})
class Holder {
  readonly isThere = signal(true);
  readonly level = signal(0);
  readonly delay = signal(100);
  readonly edge = signal('trailing');
  readonly maxWait = signal<number | null>(null);
  readonly told: unknown[] = [];
}

/**
 * The options are set before the first change detection, because that run already writes level 0
 * and opens a burst with them.
 */
function show(edge = 'trailing', maxWait: number | null = null) {
  const fixture = TestBed.createComponent(Holder);
  const holder = fixture.componentInstance;
  holder.edge.set(edge);
  holder.maxWait.set(maxWait);
  fixture.detectChanges();
  const write = (level: number, ms: number) => {
    holder.level.set(level);
    fixture.detectChanges();
    vi.advanceTimersByTime(ms);
  };
  return { fixture, holder, write };
}

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

it.each([
  ['trailing', null, [3]],
  ['leading', null, [0]],
  ['all', null, [0, 3]],
  ['default', null, [3]],
  ['none of them', null, []],
])('passes on a burst by its %s edge', (edge, maxWait, delivered) => {
  const { holder, write } = show(edge, maxWait);
  // Level 0 from `show` opened the burst. Levels 1, 2 and 3 follow at 0, 50 and 100 ms, each
  // within the delay of 100 ms, so it closes at 200 ms with 3 waiting.
  [1, 2, 3].forEach((level) => write(level, 50));
  vi.advanceTimersByTime(100);
  expect(holder.told).toEqual(delivered);
});

it('does not wait for the end of a burst longer than the limit', () => {
  const { holder, write } = show('trailing', 300);
  // The limit ends bursts at 300, 600 and 900 ms, which passes on levels 6, 12 and 18.
  for (let level = 1; level <= 20; level++) write(level, 50);
  expect(holder.told.length).toBeGreaterThanOrEqual(3);
});

it('passes on what still waits when the page is left', () => {
  const { fixture, holder, write } = show();
  write(5, 20);
  holder.isThere.set(false);
  fixture.detectChanges();
  expect(holder.told).toEqual([5]);
});

it('takes a tap and its mouse echo as one touch and loses no quick second touch', () => {
  // This edge matches no choice, so the debounce adds nothing to `told`.
  const { fixture, holder } = show('none of them');
  const target = fixture.nativeElement.querySelector('b');
  const fire = (type: string, timeStamp: number) => {
    const event = new Event(type, { bubbles: true });
    Object.defineProperty(event, 'timeStamp', { value: timeStamp });
    target.dispatchEvent(event);
  };
  fire('touchstart', 0);
  fire('touchend', 50);
  // Comes 5 ms after the touch ended, within the 200 ms in which a `mousedown` is ignored.
  fire('mousedown', 55);
  fire('mouseup', 56);
  expect(holder.told).toEqual(['down', 'up']);
  // Only 70 ms after the last touch, but the throttle holds back mouse events, not touches.
  fire('touchstart', 120);
  fire('touchend', 170);
  expect(holder.told).toEqual(['down', 'up', 'down', 'up']);
});

it('hides the bottom bar for a phone keyboard only, and never beyond its field', async () => {
  const { fixture, holder } = show();
  const footer = TestBed.inject(FooterManagerService);
  const field = fixture.nativeElement.querySelector('input');
  for (const tap of ['first', 'second, without a focus event']) {
    field.click();
    expect(footer.isFooterActive, tap).toBe(false);
    await vi.advanceTimersByTimeAsync(1000);
    expect(footer.isFooterActive, tap).toBe(true);
  }
  // Only `focusin` marks the field as focused, and without that mark its removal would not bring
  // the footer back.
  field.dispatchEvent(new Event('focusin', { bubbles: true }));
  field.click();
  holder.isThere.set(false);
  fixture.detectChanges();
  expect(footer.isFooterActive).toBe(true);
});
