import { Directive, input, output } from '@angular/core';

/** Turns several quick taps on the element into one activation. */
@Directive({ selector: '[appSecretButton]', host: { '(click)': 'handleHostClick($event)' } })
export class SecretButtonDirective {
  private clickCount = 0;
  private timer?: ReturnType<typeof setTimeout>;

  readonly secretButtonUnlockClickCount = input(7);
  /** The longest pause between two taps, in milliseconds. */
  readonly secretButtonUnlockClickTimeout = input(3000);
  readonly secretButtonResetsAfterUnlock = input(true);
  /** Carries the tap that completed the sequence. */
  readonly secretButtonActivated = output<Event>();

  handleHostClick(event: Event): void {
    this.clickCount++;
    if (this.clickCount < this.secretButtonUnlockClickCount()) {
      clearTimeout(this.timer);
      this.timer = setTimeout(() => (this.clickCount = 0), this.secretButtonUnlockClickTimeout());
      return;
    }
    this.secretButtonActivated.emit(event);
    if (!this.secretButtonResetsAfterUnlock()) return;
    clearTimeout(this.timer);
    this.clickCount = 0;
  }
}
