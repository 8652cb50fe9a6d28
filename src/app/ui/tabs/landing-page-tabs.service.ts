import { inject, Injectable, signal } from '@angular/core';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { Subject } from 'rxjs';
import { buildEnvironment } from '../../../environments/build';
import { claimAnswer, presentOnce } from '../../core/overlays/alerts';
import { NativeStorageService } from '../../core/storage/native-storage.service';
import { getLoggerForName } from '../../core/util/logging';
import { sanitizeEnumValue } from '../../core/util/values';
import { AppSessionService } from '../../session/app-session.service';
import { injectTranslate } from '../language/inject-translate';

const logger = getLoggerForName('LandingPageTabsService');

export enum LandingPageTabType {
  devices,
  activities,
  schedules,
}

/** What the person chose to add. */
export enum LandingPageAddRole {
  room = 'room',
  device = 'device',
  breakers = 'breakers',
  cancel = 'cancel',
}

/** The steps of the tour, in their order. */
export enum LandingTabTourSegment {
  residenceTab = 'residenceTab',
  activitiesTab = 'activitiesTab',
  schedulesTab = 'schedulesTab',
  sideMenu = 'sideMenu',
  finished = 'finished',
}

const tourSteps = Object.values(LandingTabTourSegment);

/** A page behind one of the tabs. */
export interface LandingTabPage {
  readonly landingPageTabType: LandingPageTabType;
  /** The tabs are shown again after another page covered them. */
  onTabRootViewWillEnter(): void;
  onTabRootViewWillLeave(): void;
}

/** The tabs of the home page: which is selected, what to add there, and how far the tour of them got. */
@Injectable({ providedIn: 'root' })
export class LandingPageTabsService {
  static readonly tabTourCompletedStorageKey = 'landingTabsTourCompleted';
  /** Shows the tour at every visit, in development builds. */
  static readonly debugTourView: boolean = false;

  private readonly actionSheetController = inject(ActionSheetController);
  private readonly translate = injectTranslate();
  private readonly storage = inject(NativeStorageService);
  private readonly session = inject(AppSessionService);
  private readonly tabs = new Map<LandingPageTabType, LandingTabPage>();
  private readonly selectedType = signal(LandingPageTabType.devices);
  private readonly tourSegment = signal(LandingTabTourSegment.residenceTab);
  private readonly isTourStateLoaded = signal(false);
  private readonly isTourCompleted = signal(false);
  private readonly addRequests = new Subject<LandingPageTabType>();

  readonly options = LandingPageTabType;
  readonly tabTourOptions = LandingTabTourSegment;
  readonly onAdd = this.addRequests.asObservable();

  registerTab(page: LandingTabPage): void {
    this.tabs.set(page.landingPageTabType, page);
  }

  get selectedTab(): LandingTabPage | undefined {
    return this.tabs.get(this.selectedType());
  }

  get selectedTabType(): LandingPageTabType {
    return this.selectedType();
  }

  set selectedTabType(type: LandingPageTabType) {
    this.selectTab(type);
  }

  selectTab(type: LandingPageTabType): void {
    this.selectedType.set(sanitizeEnumValue(LandingPageTabType, type, LandingPageTabType.devices));
    logger.debug('set selectedTab = ', this.selectedType());
  }

  async onAddModel(): Promise<void> {
    this.addRequests.next(this.selectedType());
  }

  /** Asks what to add and resolves as soon as the sheet starts to close. A second tap meanwhile chooses nothing. */
  async promptForDevicesTabActionSheetSelection(): Promise<{ role?: string; data?: unknown }> {
    const button = (key: string, role: LandingPageAddRole) => ({ text: this.translate(key), role });
    const hasPanels = !this.session.residentialBreakerPanels.isEmpty();
    const sheet = await presentOnce(this.actionSheetController, {
      htmlAttributes: { 'aria-label': this.translate('SPOKEN.ADD_TO_HOME') },
      buttons: [
        button('ADD_DEVICE', LandingPageAddRole.device),
        button('ADD_ROOM', LandingPageAddRole.room),
        ...(hasPanels ? [button('ADD_BREAKERS', LandingPageAddRole.breakers)] : []),
        button('CANCEL', LandingPageAddRole.cancel),
      ],
    });
    return claimAnswer(sheet) ? sheet.onWillDismiss() : {};
  }

  async loadStorageValues(): Promise<void> {
    if (LandingPageTabsService.debugTourView && !buildEnvironment.production) {
      this.isTourStateLoaded.set(true);
      this.resetTabTour();
      return;
    }
    this.isTourStateLoaded.set(false);
    const isCompleted = await this.storage.getItemOrDefault(LandingPageTabsService.tabTourCompletedStorageKey, false);
    this.isTourCompleted.set(!!isCompleted);
    this.isTourStateLoaded.set(true);
  }

  get isTabTourActive(): boolean {
    return this.isTourStateLoaded() && !this.isTourCompleted();
  }

  get tabTourSegment(): LandingTabTourSegment {
    return this.tourSegment();
  }

  get tabTourAdvanceButtonKey(): string {
    return this.tabTourSegment === LandingTabTourSegment.sideMenu ? 'DONE' : 'NEXT';
  }

  advanceTabTour(): void {
    const next = tourSteps[tourSteps.indexOf(this.tabTourSegment) + 1] ?? LandingTabTourSegment.finished;
    this.tourSegment.set(next);
    if (next === LandingTabTourSegment.finished) this.markTabTourAsComplete();
  }

  exitTabTour(): void {
    this.tourSegment.set(LandingTabTourSegment.finished);
    this.markTabTourAsComplete();
  }

  markTabTourAsComplete(): void {
    this.setTabTourComplete(true);
  }

  resetTabTour(): void {
    this.tourSegment.set(LandingTabTourSegment.residenceTab);
    this.setTabTourComplete(false);
  }

  /** Does nothing until it is known whether the tour was completed before. */
  setTabTourComplete(isCompleted: boolean): void {
    if (!this.isTourStateLoaded()) return;
    logger.debug('setTabTourComplete(): ', isCompleted);
    this.isTourCompleted.set(isCompleted);
    this.storage.set(LandingPageTabsService.tabTourCompletedStorageKey, isCompleted);
  }
}
