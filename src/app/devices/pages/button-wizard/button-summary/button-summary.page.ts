/*
 * Shows and saves a button function that needs no further choice of devices or activities. The
 * manager's configuration type decides which name is shown, and that name in turn decides whether
 * the summary is complete. After loading, a type without a name here is replaced by the one
 * recognized from the button itself, and if that gives no name either, the user is sent to choose
 * a type.
 */
import { ChangeDetectionStrategy, Component, computed } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { IotButton } from '../../../../cloud/models/iot-button';
import { ActivityIconName } from '../../../../scenes/models/activity-icon-name';
import { injectTranslate } from '../../../../ui/language/inject-translate';
import { ButtonConfigurationSummaryComponent } from '../../../components/button-configuration-summary.component';
import { ButtonPage } from '../../../components/button-page';
import { ReviewDeviceListComponent } from '../../../components/review-device-list.component';
import { IotButtonConfigurationType, recognizeIotButtonConfiguration } from '../../../models/iot-button';

/**
 * Doubles as the list of types that this page handles: for a type without an entry, name() is
 * empty and the summary stays incomplete.
 */
const names: Partial<Record<IotButtonConfigurationType, string>> = {
  [IotButtonConfigurationType.homeaway]: 'TOGGLE_HOME_AWAY',
  [IotButtonConfigurationType.ifttt]: 'IFTTT_TRIGGER',
};

/** Makes a button switch between Home and Away, or trigger an IFTTT applet. */
@Component({
  selector: 'app-button-summary',
  template: `
    <app-button-configuration-summary
      [button]="button()"
      [section]="'ASSIGNED' | translate"
      [isIncomplete]="!name()"
      [didFail]="pageLoad.didFail"
      [save]="save"
      (retry)="ionViewWillEnter()"
    >
      <app-review-device-list type="activities" [model]="icon" [name]="name()" />
    </app-button-configuration-summary>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ButtonConfigurationSummaryComponent, ReviewDeviceListComponent, TranslatePipe],
})
export class ButtonSummaryPage extends ButtonPage {
  private readonly translate = injectTranslate();

  protected readonly icon = ActivityIconName.ALL_ON;

  private readonly presentType = computed(() => recognizeIotButtonConfiguration(this.button(), this.linkedActivity()));
  /** The button's own once it does what is shown. */
  protected readonly name = computed(() => {
    const type = this.manager.configurationType;
    const name = names[type];
    if (!name) return '';
    // A button that already switches Home and Away shows its own text; one that triggers IFTTT,
    // with homeaway newly chosen, shows the translation of TOGGLE_HOME_AWAY.
    return type === this.presentType() ? this.button()!.text : this.translate(name);
  });

  protected readonly save = (button: IotButton) => this.manager.saveButtonConfiguration(button);

  /** After a reload nothing is chosen any more: shows what the button does, or asks anew. */
  protected override async load(): Promise<() => void> {
    // Handed back as a function, so that the manager and the button are read when it is called and
    // not when load starts.
    return () => {
      if (names[this.manager.configurationType]) return;
      // Must come before the next check, since name() depends on this type.
      this.manager.configurationType = this.presentType();
      if (!this.name()) void this.chooseAt('/button-type-selection');
    };
  }
}
