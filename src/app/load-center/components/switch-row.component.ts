/*
 * Lays out a label, an optional note and a toggle whose state follows the input. The toggle has
 * already moved when it reports a flip, so the flip is passed on as a request and the toggle is
 * then set to what the input says.
 */
import {
  afterNextRender,
  ChangeDetectionStrategy,
  Component,
  inject,
  Injector,
  input,
  output,
  viewChild,
} from '@angular/core';
import { OnOffToggleComponent } from '../../ui/components/on-off-toggle.component';

/** A setting with its switch. It shows what its holder gives it: a change that isn't taken up goes back. */
@Component({
  selector: 'app-switch-row',
  template: `
    <div>
      <div class="label">{{ label() }}</div>
      @if (note()) {
        <div class="note">{{ note() }}</div>
      }
    </div>
    <app-on-off-toggle [label]="label()" [isOn]="isOn()" [disabled]="disabled()" (isOnChange)="flip($event)" />
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: var(--app-space-4);
      min-height: 56px;
      padding-block: var(--app-space-1);
      border-bottom: 1px solid var(--app-line);
    }
    .label {
      font: var(--app-type-row);
    }
    .note {
      font: var(--app-type-note);
      color: var(--app-text-soft);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [OnOffToggleComponent],
})
export class SwitchRowComponent {
  private readonly injector = inject(Injector);
  private readonly toggle = viewChild.required(OnOffToggleComponent);

  readonly label = input.required<string>();
  readonly note = input('');
  readonly isOn = input(false);
  readonly disabled = input(false);
  readonly isOnChange = output<boolean>();

  protected flip(isOn: boolean): void {
    // Also stops the echo of the reset below, which would otherwise go out as a new request.
    if (isOn === this.isOn()) return;
    this.isOnChange.emit(isOn);
    // Waiting for the render gives the parent's answer time to reach the input. If it is still
    // false after a flip to true, the toggle returns to false.
    afterNextRender(() => this.toggle().isOn.set(this.isOn()), { injector: this.injector });
  }
}
