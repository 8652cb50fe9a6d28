import { computed, Directive, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { IotButton } from '../../cloud/models/iot-button';
import { ignoreGone } from '../../core/util/errors';
import { parseIntSafe } from '../../core/util/values';
import { AppSessionService } from '../../session/app-session.service';
import { pageLoad } from '../../ui/pages/page-load';
import { getLinkedActivityId } from '../models/iot-button';
import { FourButtonControllerManagerService } from '../services/four-button-controller-manager.service';

/** What the pages share that configure the controller button of their address. */
@Directive()
export abstract class ButtonPage {
  protected readonly session = inject(AppSessionService);
  protected readonly manager = inject(FourButtonControllerManagerService);
  protected readonly navigation = inject(NavController);
  protected readonly pageLoad = pageLoad();

  private readonly address = location.pathname;
  protected readonly buttonId: number;
  protected readonly button = computed(() => this.session.iotButtons.get(this.buttonId));
  /** What the button runs at present. */
  protected readonly linkedActivity = computed(() =>
    this.session.residentialActivities.get(getLinkedActivityId(this.button())),
  );

  constructor() {
    const { id, buttonId } = inject(ActivatedRoute).snapshot.params;
    this.buttonId = parseIntSafe(buttonId ?? id, 10, 0);
  }

  async ionViewWillEnter(): Promise<void> {
    if (this.manager.chosenButtonId !== this.buttonId) this.manager.startChoice(this.buttonId);
    await this.pageLoad.run(
      async () => {
        const { button } = await this.session.chooseResidenceOf(async () => {
          const button = await this.session.loadIotButtonById(this.buttonId, true);
          const { iotSwitchId: id } = button;
          const controller = this.session.iotSwitches.get(id) ?? (await this.session.loadIotSwitchInfoById(id));
          return { button, residenceId: controller.residenceId };
        });
        return this.load(button);
      },
      (show) => show?.(),
    );
  }

  /** Brings what the page needs besides the button, and gives back what shows it. */
  protected async load(_button: IotButton): Promise<(() => void) | void> {
    // most pages need no more
  }

  /** Where there is nothing to show yet, it is chosen first. Whoever has left the page meanwhile stays away. */
  protected async chooseAt(wizard: string): Promise<void> {
    if (location.pathname !== this.address) return;
    await this.navigation.navigateBack([wizard, this.buttonId], { replaceUrl: true });
  }

  /** Leaves a button without one whose activity has been deleted. */
  protected async loadLinkedActivity(button: IotButton): Promise<void> {
    const id = getLinkedActivityId(button);
    if (!id) return;
    await this.session.loadResidentialActivityById(id, true).catch(ignoreGone);
  }
}
