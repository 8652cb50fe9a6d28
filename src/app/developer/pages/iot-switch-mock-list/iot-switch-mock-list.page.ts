import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonItemOption } from '@ionic/angular/ion-item-option';
import { IonItemOptions } from '@ionic/angular/ion-item-options';
import { IonItemSliding } from '@ionic/angular/ion-item-sliding';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { IonNote } from '@ionic/angular/ion-note';
import { NavController } from '@ionic/angular/nav-controller';
import { IotSwitch } from '../../../cloud/models/iot-switch';
import { IotSwitchModelType } from '../../../devices/models/device-models';
import { IotSwitchManagerService } from '../../../devices/services/iot-switch-manager.service';
import { createFakeDeviceSerial } from '../../../enrollment/models/fake-serial';
import { getSerialSuffix } from '../../../enrollment/models/serial-suffix';
import { AppSessionService } from '../../../session/app-session.service';
import { ContentOverflowGradientComponent } from '../../../ui/components/content-overflow-gradient.component';
import { LoadFailureComponent } from '../../../ui/components/load-failure.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { pageLoad } from '../../../ui/pages/page-load';

function generateNewModel(): IotSwitch {
  const serial = createFakeDeviceSerial(Math.floor(Math.random() * 0x10000));
  const modelType = IotSwitchModelType.SWITCH_15A;
  return { id: Date.now(), serial, model: modelType, name: `${modelType} ${getSerialSuffix(serial)}`, connected: true };
}

/** Switches that exist on this phone alone. Entering the page puts them among the real ones. */
@Component({
  selector: 'app-iot-switch-mock-list',
  template: `
    <ion-header heading="IotSwitch Mock List" backRoute="/development/dashboard">
      <ion-buttons slot="end">
        <ion-button aria-label="Add" (click)="onGenerateNewModel()">
          <ion-icon slot="icon-only" name="add" aria-hidden="true" />
        </ion-button>
      </ion-buttons>
    </ion-header>
    <ion-content>
      <div class="page">
        @if (iotSwitches().length) {
          <ion-list class="app-rows">
            @for (mock of iotSwitches(); track mock.id) {
              <ion-item-sliding role="listitem">
                <ion-item button detail role="none" (click)="onSelectModel(mock)">
                  <ion-label>
                    <div>{{ mock.name }}</div>
                    <ion-note>{{ mock.serial }}</ion-note>
                    <ion-note>{{ mock.id }}</ion-note>
                  </ion-label>
                </ion-item>
                <ion-item-options side="end">
                  <ion-item-option color="danger" (click)="onDeleteModel(mock)">Delete</ion-item-option>
                </ion-item-options>
              </ion-item-sliding>
            }
          </ion-list>
        } @else if (load.isLoaded) {
          <ion-button expand="block" color="app-green-base" (click)="onGenerateNewModel()"
            >Generate New Model</ion-button
          >
        }
        @if (load.didFail) {
          <app-load-failure compact (retry)="ionViewWillEnter()" />
        }
      </div>
      <app-content-overflow-gradient />
    </ion-content>
  `,
  styleUrl: '../../developer-page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ContentOverflowGradientComponent,
    IonButton,
    IonButtons,
    IonContent,
    IonIcon,
    IonItem,
    IonItemOption,
    IonItemOptions,
    IonItemSliding,
    IonLabel,
    IonList,
    IonNote,
    LoadFailureComponent,
    PageHeaderComponent,
  ],
})
export class IotSwitchMockListPage {
  private readonly session = inject(AppSessionService);
  private readonly switches = inject(IotSwitchManagerService);
  private readonly navigation = inject(NavController);
  protected readonly load = pageLoad();

  /** As stored: the table loses its mocks whenever it is loaded from the cloud. */
  protected readonly iotSwitches = signal<IotSwitch[]>([]);

  ionViewWillEnter(): Promise<void> {
    return this.load.run(async () => {
      this.iotSwitches.set(await this.switches.loadMockModels());
    });
  }

  /** Only a save on the next page stores it. */
  protected onGenerateNewModel(): Promise<boolean> {
    return this.onSelectModel(this.switches.upsertMockModel(generateNewModel()));
  }

  protected onSelectModel({ id }: IotSwitch): Promise<boolean> {
    return this.navigation.navigateForward(`/development/iot-switch-mock-settings/${id}`);
  }

  protected async onDeleteModel(mock: IotSwitch): Promise<void> {
    await this.switches.deleteMockModel(mock);
    this.iotSwitches.update((mocks) => mocks.filter(({ id }) => id !== mock.id));
  }
}
