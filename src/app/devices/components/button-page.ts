import { computed, Directive, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import type { ViewWillEnter } from '@ionic/angular';
import { NavController } from '@ionic/angular/nav-controller';
import { IotButton } from '../../cloud/models/iot-button';
import { statusOf } from '../../core/util/errors';
import { parseIntSafe } from '../../core/util/values';
import { AppSessionService } from '../../session/app-session.service';
import { pageLoad } from '../../ui/pages/page-load';
import { getLinkedActivityId } from '../models/iot-button';
import { FourButtonControllerManagerService } from '../services/four-button-controller-manager.service';

/** What the pages share that configure the controller button of their address. */
@Directive()
export abstract class ButtonPage implements ViewWillEnter {
  protected readonly session = inject(AppSessionService);
  protected readonly manager = inject(FourButtonControllerManagerService);
  protected readonly navigation = inject(NavController);
  protected readonly pageLoad = pageLoad();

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
    await this.pageLoad.run(async () => this.load(await this.session.loadIotButtonById(this.buttonId, true)));
  }

  /** Brings what the page needs besides the button. */
  protected async load(_button: IotButton): Promise<void> {
    // most pages need no more
  }

  /** Leaves a button without one whose activity has been deleted. */
  protected async loadLinkedActivity(button: IotButton): Promise<void> {
    const id = getLinkedActivityId(button);
    if (!id) return;
    await this.session.loadResidentialActivityById(id, true).catch((error) => {
      if (statusOf(error) !== 404) throw error;
    });
  }
}
