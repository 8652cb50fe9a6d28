import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { getLoggerForName } from '../../../core/util/logging';
import { HMAccessory } from '../../../homekit/models/hm-accessory';
import { HMCharacteristic, HMService } from '../../../homekit/models/hm-accessory-parts';
import { HMHome } from '../../../homekit/models/hm-home';
import { VantraHomeKitAccessoryManagerService } from '../../../homekit/services/vantra-home-kit-accessory-manager.service';
import { ChoiceFieldComponent } from '../../../load-center/components/choice-field.component';
import { AppSessionService } from '../../../session/app-session.service';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { waitingOverlay } from '../../../ui/pages/waiting-overlay';

const logger = getLoggerForName('HomekitTestingPage');

interface Notifier {
  isNotificationEnabled?: boolean;
  setNotificationsEnabled(enabled: boolean): Promise<unknown>;
}

const toggleNotifications = (target: Notifier) => target.setNotificationsEnabled(!target.isNotificationEnabled);

/** One level of HomeKit's tree: what was loaded of it, and which of that is chosen. */
class Level<T extends { id: string }> {
  readonly options = signal<T[]>([]);
  readonly target = signal<T | undefined>(undefined);
  readonly choices = computed(() => this.options().map((one) => ({ value: one.id, label: this.nameOf(one) ?? '' })));

  constructor(
    readonly label: string,
    private readonly nameOf: (option: T) => string | undefined,
  ) {}

  choose(id: string): void {
    this.target.set(this.options().find((option) => option.id === id));
  }

  /** A button that stands below this level's choice and acts on its target. */
  action(label: string, act: (target: T) => Promise<unknown>, isEnabled = () => !!this.target()) {
    const run = () => {
      logger.debug(label, this.target());
      return act(this.target()!);
    };
    return { level: this as unknown, label, isEnabled, run };
  }
}

/** Fires HomeKit's operations one by one. Results go to the tables and the log; no choice clears those below it. */
@Component({
  selector: 'app-homekit-testing',
  template: `
    <ion-header heading="HomeKit Testing" backRoute="/development/dashboard" />
    <ion-content>
      <div class="page">
        <ion-button expand="block" color="app-devtool" (click)="loadHomes()">Load Homes</ion-button>
        @for (level of levels; track level) {
          <app-choice-field
            class="inset"
            [label]="level.label"
            [choices]="level.choices()"
            [value]="level.target()?.id"
            [disabled]="!$first && !levels[$index - 1].target()"
            (valueChange)="level.choose($event)"
          />
          @for (action of actions; track action) {
            @if (action.level === level) {
              <ion-button expand="block" color="app-devtool" [disabled]="!action.isEnabled()" (click)="action.run()">
                {{ action.label }}
              </ion-button>
            }
          }
        }
      </div>
    </ion-content>
  `,
  styleUrl: '../../developer-page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ChoiceFieldComponent, IonButton, IonContent, PageHeaderComponent],
})
export class HomekitTestingPage {
  private readonly session = inject(AppSessionService);
  private readonly homeKit = inject(VantraHomeKitAccessoryManagerService);
  private readonly behindOverlay = waitingOverlay();

  private readonly home = new Level<HMHome>('Target Home', ({ name }) => name);
  private readonly accessory = new Level<HMAccessory>('Target Accessory', ({ name }) => name);
  private readonly service = new Level<HMService>('Target Service', ({ name }) => name);
  private readonly characteristic = new Level<HMCharacteristic>(
    'Target Characteristic',
    (one) => one.localizedDescription,
  );

  protected readonly levels = [this.home, this.accessory, this.service, this.characteristic];
  private readonly canInteractWithCharacteristic = () => this.levels.every((level) => level.target());

  protected readonly actions = [
    this.home.action('Load Target Home Configuration', (home) => this.loadHome(home)),
    this.home.action('Toggle Target Home Notifications', toggleNotifications),
    this.accessory.action('Load Target Accessory Configuration', (accessory) => this.loadAccessory(accessory)),
    this.accessory.action('Toggle Target Accessory Notifications', toggleNotifications),
    // The scope has no flag of its own.
    this.accessory.action('Toggle Target Accessory Scope Notifications', (accessory) =>
      accessory.setLiveUpdatesEnabled(!accessory.isNotificationEnabled),
    ),
    this.accessory.action('Read Target Accessory Values', (accessory) => accessory.readAllCharacteristics()),
    this.accessory.action('Ping Target Accessory Notifications', (accessory) => accessory.pingNotifications()),
    this.characteristic.action('Read Target Characteristic', (one) => one.read(), this.canInteractWithCharacteristic),
    this.characteristic.action(
      'Toggle Target Characteristic Notifications',
      toggleNotifications,
      this.canInteractWithCharacteristic,
    ),
  ];

  protected loadHomes(): Promise<void> {
    logger.debug('Load Homes');
    return this.behindOverlay(async () => {
      await this.session.waitForBootstrap();
      await this.homeKit.requireAccess();
      this.home.options.set(await this.homeKit.loadHomes());
    });
  }

  private async loadHome(home: HMHome): Promise<void> {
    await home.loadConfiguration();
    this.accessory.options.set(home.accessories);
  }

  private async loadAccessory(accessory: HMAccessory): Promise<void> {
    await accessory.loadConfiguration();
    this.service.options.set(accessory.services);
    this.characteristic.options.set(accessory.characteristics);
  }
}
