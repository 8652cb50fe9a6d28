import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonItem } from '@ionic/angular/ion-item';
import { IonList } from '@ionic/angular/ion-list';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { NavController } from '@ionic/angular/nav-controller';
import { IotSwitch } from '../../../cloud/models/iot-switch';
import { idFromAddress } from '../../../core/util/values';
import { IotSwitchModelType } from '../../../devices/models/device-models';
import { IotSwitchManagerService } from '../../../devices/services/iot-switch-manager.service';
import { ChoiceFieldComponent, plainChoices } from '../../../load-center/components/choice-field.component';
import { AppSessionService } from '../../../session/app-session.service';
import { InputStackedLabelComponent } from '../../../ui/components/input-stacked-label.component';
import { LoadFailureComponent } from '../../../ui/components/load-failure.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { pageLoad } from '../../../ui/pages/page-load';

/** Edits the table's own row, so every page shows a change at once. Only a save stores it. */
@Component({
  selector: 'app-iot-switch-mock-settings',
  template: `
    <ion-header heading="IotSwitch Mock Generator" backRoute="/development/iot-switch-mock-list">
      <ion-buttons slot="end">
        <ion-button (click)="saveModelChanges()">Save</ion-button>
      </ion-buttons>
    </ion-header>
    <ion-content>
      <div class="page">
        @if (iotSwitch; as mock) {
          <app-input-stacked-label class="inset" label="ID" inputType="number" isDisabled value="{{ mock.id }}" />
          <app-input-stacked-label class="inset" label="Serial" isDisabled [value]="mock.serial" />
          <app-input-stacked-label class="inset" label="Name" [value]="mock.name" (valueChange)="mock.name = $event" />
          <app-choice-field
            class="inset"
            label="Model"
            [choices]="modelTypes"
            [value]="mock.model"
            (valueChange)="mock.model = $event"
          />
          <ion-list class="app-rows">
            <ion-item>
              <ion-toggle [checked]="!!mock.connected" (ionChange)="mock.connected = $event.detail.checked"
                >Connected</ion-toggle
              >
            </ion-item>
          </ion-list>
          <ion-button expand="block" color="app-devtool" (click)="saveAndShow('/iot-switch-settings')"
            >Show Settings</ion-button
          >
          <ion-button expand="block" color="app-devtool" (click)="saveAndShow('/iot-switch-advanced-settings')">
            Show Advanced Settings
          </ion-button>
        } @else if (load.didFail) {
          <app-load-failure (retry)="ionViewWillEnter()" />
        }
      </div>
    </ion-content>
  `,
  styleUrl: '../../developer-page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ChoiceFieldComponent,
    InputStackedLabelComponent,
    IonButton,
    IonButtons,
    IonContent,
    IonItem,
    IonList,
    IonToggle,
    LoadFailureComponent,
    PageHeaderComponent,
  ],
})
export class IotSwitchMockSettingsPage {
  private readonly session = inject(AppSessionService);
  private readonly switches = inject(IotSwitchManagerService);
  private readonly navigation = inject(NavController);
  protected readonly load = pageLoad();

  readonly id = input(0, { transform: idFromAddress });

  protected readonly modelTypes = plainChoices<string>(Object.values(IotSwitchModelType));

  protected get iotSwitch(): IotSwitch | undefined {
    return this.session.iotSwitches.get(this.id());
  }

  ionViewWillEnter(): Promise<void> {
    return this.load.run(async () => {
      if (!(await this.switches.loadMockModelById(this.id()))) await this.switches.loadById(this.id());
    });
  }

  /** Makes a mock of a real switch, too. */
  protected async saveModelChanges(): Promise<void> {
    if (this.iotSwitch) await this.switches.saveMockModel(this.iotSwitch);
  }

  protected async saveAndShow(path: string): Promise<void> {
    await this.saveModelChanges();
    await this.navigation.navigateForward([path, this.id()]);
  }
}
