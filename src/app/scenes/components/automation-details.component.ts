/*
 * Lays out the details of an automation from what its parent passes in, and reports clicks back
 * through outputs. The name is the exception: typing writes straight into the parent's `NameEdit`
 * object, and only leaving the field is announced. Deleting, managing devices and choosing an icon
 * are left to the parent.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ResidentialAction } from '../../cloud/models/residential-action';
import { NameEdit } from '../../core/util/name-edit';
import { ReviewDeviceListComponent } from '../../devices/components/review-device-list.component';
import { TransparentOutlineButtonComponent } from '../../ui/components/transparent-outline-button.component';
import { ActivityManagerService } from '../services/activity-manager.service';
import { AutomationIdentityComponent } from './automation-identity.component';

/** An activity or a scene: its picture, its name, what it does, and the ways to change or delete it. */
@Component({
  selector: 'app-automation-details',
  template: `
    <app-automation-identity
      canEditIcon
      [icon]="icon()"
      [label]="nameLabel()"
      [name]="name().value"
      (nameChange)="name().value = $event"
      (nameBlur)="nameBlur.emit()"
      (editIcon)="editIcon.emit()"
    />
    @for (target of targets(); track $index) {
      <app-review-device-list
        type="icon"
        [name]="target.name"
        [power]="target.power"
        [canSetLevel]="target.canSetLevel"
        [model]="target.model"
        [customType]="target.customType"
        [brightness]="target.brightness"
      />
    }
    <app-transparent-outline-button [text]="'MANAGE_DEVICES.TITLE' | translate" (select)="manageDevices.emit()" />
    <app-transparent-outline-button [text]="deleteText()" color="app-red-base" (select)="delete.emit()" />
  `,
  styles: `
    app-transparent-outline-button {
      margin-top: var(--app-space-3);
    }
    app-review-device-list + app-transparent-outline-button {
      margin-top: var(--app-space-5);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AutomationIdentityComponent, ReviewDeviceListComponent, TransparentOutlineButtonComponent, TranslatePipe],
})
export class AutomationDetailsComponent {
  private readonly manager = inject(ActivityManagerService);

  readonly icon = input<string>('');
  readonly nameLabel = input('');
  /**
   * Shared with the parent, not copied: each change of the text sets `value` on this very object.
   * It is required, since the template reads `value` from the first rendering on.
   */
  readonly name = input.required<NameEdit>();
  /**
   * May stay undefined, for instance before the parent has them; the manager is then asked with
   * undefined.
   */
  readonly actions = input<ResidentialAction[]>();
  readonly deleteText = input('');

  /**
   * By the time this fires, typed text is already in `name().value`, so the parent can take it
   * from there.
   */
  readonly nameBlur = output<void>();
  readonly editIcon = output<void>();
  readonly manageDevices = output<void>();
  readonly delete = output<void>();

  /**
   * Worked out again when `actions` receives a new array; pushing into the old one goes unnoticed.
   * The rows are tracked by position, so two equal targets can stand side by side.
   */
  protected readonly targets = computed(() => this.manager.getActionTargets(this.actions()));
}
