import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { ProjectManagerService } from '../../session/project-manager.service';
import { FlexImageComponent } from '../components/flex-image.component';
import { AssetPathService, AssetType } from '../icons/asset-path.service';

/** The logo of the app that the person is dealing with. */
@Component({
  selector: 'app-harlund-logo',
  template: `<app-flex-image [src]="source()" [align]="align()" [width]="width()" />`,
  styles: `
    :host {
      display: block;
      height: 42px;
    }
    :host([center='true']) {
      margin-inline: auto;
    }
    :host([expand='title']),
    :host-context(ion-title) {
      width: 18vw;
      min-width: 120px;
      height: 48px;
    }
    :host([expand='full']) {
      width: 100%;
      height: 100%;
    }
  `,
  host: { '[attr.center]': 'center()', '[attr.expand]': 'expand()' },
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FlexImageComponent],
})
export class HarlundLogoComponent {
  private readonly assets = inject(AssetPathService);
  private readonly projects = inject(ProjectManagerService);

  readonly align = input('center');
  readonly width = input('100%');
  /** The logo keeps the height of its place. */
  readonly height = input('');
  /** "title" in a title bar, "full" to fill the element around it. */
  readonly expand = input('');
  readonly center = input(true);

  protected readonly source = computed(() =>
    this.assets.getAbsolutePath(AssetType.logo, `${this.projects.currentAppId}.png`),
  );
}
