/*
 * Wraps the icon grid in a wizard page and holds the picked name in a signal until the person goes
 * on. A pick only sets that signal; confirming emits it through `choose`. Leaving is reported
 * through `cancel`, either by the wizard page or by a back button that is rendered but not
 * displayed.
 */
import { ChangeDetectionStrategy, Component, input, output, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { CustomBackButtonComponent } from '../../ui/back/custom-back-button.component';
import { IconPickerGridComponent } from '../../ui/components/icon-picker-grid.component';
import { WizardPageComponent } from '../../ui/components/wizard-page.component';

/** A page on which to choose the picture of an activity or scene. */
@Component({
  selector: 'app-icon-choice-page',
  template: `
    <app-wizard-page
      [backRoute]="backRoute()"
      [heading]="heading()"
      [instruction]="instruction()"
      [confirmText]="'NEXT' | translate"
      [isConfirmDisabled]="!icon()"
      (confirm)="choose.emit(icon())"
      (cancel)="cancel.emit()"
    >
      @if (!backRoute()) {
        <app-custom-back-button class="key" [preventDefault]="true" (back)="cancel.emit()" />
      }
      <app-icon-picker-grid iconSet="activities" [width]="3" (selectedIconChange)="icon.set($event)" />
    </app-wizard-page>
  `,
  styles: `
    :host {
      display: contents;
    }
    /* Without a back button to see, the phone's key still leads back. */
    .key {
      display: none;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CustomBackButtonComponent, IconPickerGridComponent, TranslatePipe, WizardPageComponent],
})
export class IconChoicePageComponent {
  readonly heading = input('');
  readonly instruction = input('');
  /**
   * Empty means that no route leads back: then the undisplayed back button is rendered and its
   * event becomes `cancel`.
   */
  readonly backRoute = input('');

  /** The icon's name, once the person goes on. */
  readonly choose = output<string>();
  readonly cancel = output<void>();

  /**
   * Empty until the grid reports a pick, and the confirm button stays disabled for as long.
   */
  protected readonly icon = signal('');
}
