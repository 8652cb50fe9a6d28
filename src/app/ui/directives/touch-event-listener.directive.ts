import { Directive, input, output } from '@angular/core';

/** Tells when a finger or the mouse goes down on the host and when it lets go, wherever that is. */
@Directive({
  selector: '[appTouchEventListener]',
  host: {
    '(touchstart)': 'begin($event)',
    '(mousedown)': 'begin($event)',
    '(touchend)': 'end($event)',
    '(touchcancel)': 'end($event)',
    '(window:mouseup)': 'end($event)',
  },
})
export class TouchEventListenerDirective {
  private isTouching = false;
  private lastTouchMs = -Infinity;

  /** Browsers repeat a tap as mouse events; within this time (ms) after a touch they don't count. */
  readonly appTouchEventThrottle = input(200);
  readonly appTouchEventStart = output<Event>();
  readonly appTouchEventEnd = output<Event>();

  protected begin(event: Event): void {
    const isEcho = event.type === 'mousedown' && event.timeStamp - this.lastTouchMs < this.appTouchEventThrottle();
    if (this.isTouching || isEcho) return;
    this.isTouching = true;
    this.appTouchEventStart.emit(event);
  }

  protected end(event: Event): void {
    if (!this.isTouching) return;
    this.isTouching = false;
    if (event.type !== 'mouseup') this.lastTouchMs = event.timeStamp;
    this.appTouchEventEnd.emit(event);
  }
}
