import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { FlexImageComponent } from '../../ui/components/flex-image.component';
import { AssetPathPipe } from '../../ui/pipes/asset-path.pipe';

export enum EnrollmentGraphicType {
  VANTRA_SMART = 'vantra-smart',
  LOAD_CENTER = 'load-center',
}

/** The phone's Wi-Fi settings with the network of a switch or of a panel in them. */
@Component({
  selector: 'app-enrollment-wifi-settings-graphic',
  template: `<app-flex-image [height]="height()" [src]="file() | assetPath: 'enrollmentIllustration'" />`,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AssetPathPipe, FlexImageComponent],
})
export class EnrollmentWifiSettingsGraphicComponent {
  readonly height = input('36vh');
  readonly enrollmentType = input<`${EnrollmentGraphicType}`>(EnrollmentGraphicType.VANTRA_SMART);

  protected readonly file = computed(() =>
    this.enrollmentType() === 'load-center'
      ? 'wifi-settings/wifi-settings-hlc.svg'
      : 'wifi-settings/wifi-settings@2x.png',
  );
}
