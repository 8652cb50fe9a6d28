/*
 * Pairs an icon picker with a name field and keeps no state of its own. Values come in through
 * inputs and changes go out through outputs, so the parent must feed a changed name or icon back
 * in.
 */
import { booleanAttribute, ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IconSelectorWidgetComponent } from '../../devices/components/icon-selector-widget.component';
import { InputStackedLabelComponent } from '../../ui/components/input-stacked-label.component';
import { BlurOnEnterKeyDirective } from '../../ui/directives/blur-on-enter-key.directive';
import { FooterStateChangeTriggerDirective } from '../../ui/directives/footer-state-change-trigger.directive';
import { AssetPathPipe } from '../../ui/pipes/asset-path.pipe';

/** The picture of an activity or scene, and the field with its name. */
@Component({
  selector: 'app-automation-identity',
  template: `
    <app-icon-selector-widget
      whitened
      [imageSourcePath]="icon() && (icon() + '.svg' | assetPath: 'activities')"
      [readOnly]="!canEditIcon()"
      (select)="editIcon.emit()"
    />
    <app-input-stacked-label
      appBlurOnEnterKey
      appFooterStateChangeTrigger
      autocapitalize="words"
      [label]="label()"
      [placeHolder]="label()"
      [maxlength]="maxLength()"
      [value]="name()"
      (valueChange)="nameChange.emit($event)"
      (blur)="nameBlur.emit()"
    />
  `,
  styles: `
    :host {
      display: block;
      margin-bottom: var(--app-space-4);
    }
    app-icon-selector-widget {
      padding-top: var(--app-space-2);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AssetPathPipe,
    BlurOnEnterKeyDirective,
    FooterStateChangeTriggerDirective,
    IconSelectorWidgetComponent,
    InputStackedLabelComponent,
  ],
})
export class AutomationIdentityComponent {
  /**
   * Name without `.svg`. When empty, the template passes it on as it is instead of building a path
   * from the ending alone.
   */
  readonly icon = input<string>('');
  /**
   * The transform lets a bare `canEditIcon` attribute count as true. Left out, it is false and the
   * picker is read-only.
   */
  readonly canEditIcon = input(false, { transform: booleanAttribute });
  /**
   * Serves as the placeholder too, so an empty field still says what belongs in it.
   */
  readonly label = input('');
  readonly name = input('');
  readonly maxLength = input(32);

  /**
   * Carries the new text at each change the field reports, while `nameBlur` tells that the field
   * was left.
   */
  readonly nameChange = output<string>();
  readonly nameBlur = output<void>();
  readonly editIcon = output<void>();
}
