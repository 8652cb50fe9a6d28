/*
 * Draws one selectable row with icon, name and optional description, and tells the parent when it
 * is clicked. Whether the row appears depends on the enabled input and on the kind of build; if
 * neither allows it, the host element stays empty.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { TranslatePipe } from '@ngx-translate/core';
import { buildEnvironment } from '../../../environments/build';
import { DeviceDynamicIconAssetPathPipe } from '../../devices/pipes/device-dynamic-icon-asset-path.pipe';

/** Something that can be set up. What is not released to the person is hidden; developers' builds mark it instead. */
@Component({
  selector: 'app-enrollment-option',
  template: `
    @if (enabled() || showsUnreleased) {
      <ion-item button detail lines="full" (click)="choose.emit()">
        <img slot="start" alt="" [src]="iconName() | deviceDynamicIconAssetPath" />
        <ion-label>
          <h2>{{ name() }}</h2>
          @if (description()) {
            <p>{{ description() }}</p>
          }
          @if (!enabled()) {
            <p class="unreleased">{{ 'NOT_RELEASED_TO_ACCOUNT' | translate }}</p>
          }
        </ion-label>
      </ion-item>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    ion-item {
      --padding-start: 0;
      --inner-padding-end: var(--app-space-1);
    }
    img {
      width: 3em;
      height: 4em;
      margin-block: 0;
    }
    ion-label h2 {
      font: var(--app-type-row);
    }
    ion-label p {
      color: var(--app-text-soft);
      font: var(--app-type-note);
    }
    ion-label .unreleased {
      width: fit-content;
      margin-top: var(--app-space-1);
      padding-inline: var(--app-space-2);
      border-radius: var(--app-radius-control);
      background: var(--app-color-yellow-lighten-80);
      color: var(--app-ink);
      font: var(--app-type-micro);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DeviceDynamicIconAssetPathPipe, IonItem, IonLabel, TranslatePipe],
})
export class EnrollmentOptionComponent {
  /**
   * A name for the icon pipe, which turns it into the path of the image, and not a path itself.
   */
  readonly iconName = input.required<string>();
  readonly name = input.required<string>();
  readonly description = input('');
  /**
   * Released unless the parent says otherwise. False hides the row in production and adds a note
   * to it elsewhere.
   */
  readonly enabled = input(true);
  /**
   * Also fires for a row that is marked as unreleased, because the mark doesn't disable the click.
   */
  readonly choose = output<void>();

  /**
   * Templates can only reach members of the class, so the imported build setting is copied here.
   * It is fixed for the whole run and needs no signal.
   */
  protected readonly showsUnreleased = !buildEnvironment.production;
}
