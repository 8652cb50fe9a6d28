import { booleanAttribute, ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { InputStackedLabelComponent } from '../../ui/components/input-stacked-label.component';
import { BlurOnEnterKeyDirective } from '../../ui/directives/blur-on-enter-key.directive';
import { FooterStateChangeTriggerDirective } from '../../ui/directives/footer-state-change-trigger.directive';
import { AssetPathPipe } from '../../ui/pipes/asset-path.pipe';

/** The picture of an activity or scene, and the field with its name. */
@Component({
  selector: 'app-automation-identity',
  template: `
    <div class="picture">
      @if (icon()) {
        <img alt="" [src]="icon() + '.svg' | assetPath: 'activities'" />
      }
      @if (canEditIcon()) {
        <button type="button" [attr.aria-label]="'CHOOSE_AN_ICON' | translate" (click)="editIcon.emit()">
          <ion-icon name="md-create" aria-hidden="true" />
        </button>
      }
    </div>
    <app-input-stacked-label
      appBlurOnEnterKey
      appFooterStateChangeTrigger
      autocapitalize="words"
      [label]="label()"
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
    .picture {
      position: relative;
      display: grid;
      place-items: center;
      width: 120px;
      height: 120px;
      margin: var(--app-space-2) auto var(--app-space-5);
      background: var(--app-plate);
      border-radius: 50%;
    }
    img {
      width: 64px;
      height: 64px;
    }
    button {
      position: absolute;
      inset: auto -8px 0 auto;
      display: grid;
      place-items: center;
      width: 50px;
      height: 50px;
      padding: 0;
      font-size: 22px;
      color: var(--app-ink);
      background: var(--app-plate);
      border: 3px solid var(--app-wall);
      border-radius: 50%;
      cursor: pointer;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AssetPathPipe,
    BlurOnEnterKeyDirective,
    FooterStateChangeTriggerDirective,
    InputStackedLabelComponent,
    IonIcon,
    TranslatePipe,
  ],
})
export class AutomationIdentityComponent {
  readonly icon = input<string>('');
  readonly canEditIcon = input(false, { transform: booleanAttribute });
  readonly label = input('');
  readonly name = input('');
  readonly maxLength = input(32);

  readonly nameChange = output<string>();
  readonly nameBlur = output<void>();
  readonly editIcon = output<void>();
}
