/*
 * Decides when to ask for a rating and leads through the dialogs. A page's report becomes an event
 * with a snapshot of the home; it is checked against the usage conditions, the stored flag and
 * counter, the tour and the open page. If all agree, a trigger starts the questions, whose answers
 * write the counter or flag that hold back later prompts. isAsking spans checks and dialogs, so
 * reports arriving meanwhile are dropped, not queued. initialize() has to come first: it
 * subscribes to the reports and counts this start.
 */
import { DestroyRef, inject, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { Subject } from 'rxjs';
import { buildSettings } from '../../../environments/build';
import { cancelButton, confirmButton, Dialog, DialogService, plainButton } from '../../core/overlays/dialog.service';
import { AppStoreRouterService, AppStoreTarget } from '../../core/platform/app-store-router.service';
import { NativeStorageService } from '../../core/storage/native-storage.service';
import { AlertButtonRole } from '../../core/util/alert-button-role';
import { getLoggerForName } from '../../core/util/logging';
import { AccountManagerService } from '../../session/account/account-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { LandingPageTabsService } from '../../ui/tabs/landing-page-tabs.service';
import { WebappViewStateService } from '../../ui/web-view/webapp-view-state.service';
import { AppRateCondition, AppUsageSnapshot, getPassingConditions } from '../models/app-rating';

const logger = getLoggerForName('AppRatingManagerService');

/**
 * APP_START only counts the start. The three HOME states that belong to a tab are checked against
 * its address, the others are accepted on any page.
 */
export enum AppRatingState {
  APP_START = 'APP_START',
  HOME_DEVICES = 'HOME_DEVICES',
  HOME_SCHEDULES = 'HOME_SCHEDULES',
  HOME_ACTIVITIES = 'HOME_ACTIVITIES',
  DEVICE_ENROLLMENT = 'DEVICE_ENROLLMENT',
  SCHEDULE_CREATION = 'SCHEDULE_CREATION',
  ACTIVITY_CREATION = 'ACTIVITY_CREATION',
  SCENE_CREATION = 'SCENE_CREATION',
  ROOM_CREATION = 'ROOM_CREATION',
}

/**
 * The snapshot is taken when the report is made, so later changes in the home do not alter the
 * decision.
 */
export interface AppStateChangeEvent {
  type: AppRatingState;
  extras?: unknown;
  state: AppUsageSnapshot;
}

export interface AppRatingTrigger {
  stateChange: AppStateChangeEvent;
  timestamp: number;
  passingConditions: AppRateCondition[];
}

/** True once the person went to the store: they are never asked again. */
const appRatePromptAskedKey = '$APP_RATE_ALREADY_PROMPTED$';
/** The starts of the app that have to pass before the next prompt. */
const appRatePromptExpiryKey = '$APP_RATE_EXPIRY$';
/**
 * The wait after a clear no, either to the app or to rating it.
 */
const longExpiry = 50;
/**
 * The wait in the other cases. With 5 stored, the next four starts leave 4, 3, 2 and 1; the fifth
 * reaches 0, and the person can be asked again.
 */
const shortExpiry = 5;

/** A tab reports once it has loaded, and the person may have gone on by then. */
const reportingTabs: Partial<Record<AppRatingState, string>> = {
  [AppRatingState.HOME_DEVICES]: '/landing-tabs/devices',
  [AppRatingState.HOME_ACTIVITIES]: '/landing-tabs/activities',
  [AppRatingState.HOME_SCHEDULES]: '/landing-tabs/schedules',
};

/**
 * Shared by two questions. The flow looks at the roles of the buttons, never at their texts.
 */
const noOrYes = [cancelButton('DIALOGS_NO'), confirmButton('YES')];

const enjoymentQuestion: Dialog = {
  header: 'RATING.THANKS',
  message: 'RATING.ARE_YOU_ENJOYING',
  buttons: noOrYes,
};
const ratingQuestion: Dialog = {
  header: 'RATING.WOULD_YOU_RATE',
  message: 'RATING.GLAD',
  buttons: [confirmButton('RATING.RATE_NOW'), plainButton('RATING.LATER'), cancelButton('RATING.NO_THANKS')],
};
const feedbackQuestion: Dialog = { header: 'RATING.FEEDBACK', buttons: noOrYes };

/** Asks people who have made the phone app their own to rate it, at the moments that the pages report. */
@Injectable({ providedIn: 'root' })
export class AppRatingManagerService {
  private readonly account = inject(AccountManagerService);
  private readonly session = inject(AppSessionService);
  private readonly storage = inject(NativeStorageService);
  private readonly dialogs = inject(DialogService);
  private readonly appStore = inject(AppStoreRouterService);
  private readonly navigation = inject(NavController);
  private readonly router = inject(Router);
  private readonly view = inject(WebappViewStateService);
  private readonly destroyed = inject(DestroyRef);
  private readonly stateChanges = new Subject<AppStateChangeEvent>();
  private readonly triggers = new Subject<AppRatingTrigger>();
  /**
   * Lets the checks wait for the counter to be lowered. Before initialize() it is undefined, and
   * awaiting that simply goes on.
   */
  private startCounted?: Promise<void>;
  /** From the first read of the storage to the last answer. */
  private isAsking = false;

  /**
   * Outsiders can listen but not send; the service itself listens through the same two streams.
   */
  readonly onAppStateChange = this.stateChanges.asObservable();
  readonly onAppRatingTrigger = this.triggers.asObservable();

  /** For the phone app only. Until then nobody hears the reports. */
  async initialize(): Promise<void> {
    // The stream does not wait for the asynchronous handler, so isAsking and not the subscription
    // keeps two checks from overlapping.
    this.onAppStateChange
      .pipe(takeUntilDestroyed(this.destroyed))
      .subscribe((event) => void this.tryTriggerAppRating(event));
    this.onAppRatingTrigger.pipe(takeUntilDestroyed(this.destroyed)).subscribe(() => void this.showAppRatingPrompt());
    this.emitStateChange(AppRatingState.APP_START);
  }

  /**
   * A start is not passed on as an event, so it never leads to a prompt by itself. Each call with
   * APP_START lowers the counter once more.
   */
  emitStateChange(type: AppRatingState, extras?: unknown): void {
    if (type === AppRatingState.APP_START) this.startCounted = this.reduceExpiry();
    else this.stateChanges.next({ type, extras, state: this.getCurrentAppState() });
  }

  private getCurrentAppState(): AppUsageSnapshot {
    // Without a person the empty object makes all three ties false.
    const { email, roleMappings, hcsRoleMappings } = this.account.person ?? {};
    const ties = {
      isHarlundUser: !!email?.includes(`@${buildSettings.projects.makerDomain}`),
      hasAdminMappings: !!roleMappings?.length,
      hasProgramMappings: !!hcsRoleMappings?.length,
    };
    // One tie is enough to be internal; a single role mapping does it, even in a home without any
    // device.
    return {
      ...ties,
      isInternalUser: Object.values(ties).includes(true),
      countSwitches: this.session.iotSwitches.size(),
      countSchedules: this.session.residentialSchedules.size(),
      countActivities: this.session.residentialActivities.size(),
      countRooms: this.session.residentialRooms.size(),
    };
  }

  private async tryTriggerAppRating(stateChange: AppStateChangeEvent): Promise<void> {
    // Test and assignment have no await between them. With one there, two reports in the same tick
    // would both pass and open two dialogs.
    if (this.isAsking) return logger.info(`tryTriggerAppRating() ${stateChange.type}: already asking`);
    this.isAsking = true;
    const passingConditions = getPassingConditions(stateChange.state);
    // The counter has to be lowered before it is read: a stored 1 would otherwise still count as
    // waiting, although this very start uses it up.
    await this.startCounted;
    // Only the boolean true counts; a stored 1 does not hold the prompt back.
    const asked = (await this.storage.getItemOrDefault<unknown>(appRatePromptAskedKey, false)) === true;
    const waiting = (await this.getCurrentExpiry()) > 0;
    // The address is read after the storage, so it is the page open now and not the one that
    // reported. States without a tab fall back to "/", with which each router address begins.
    const isFree = (await this.isTourOver()) && this.router.url.startsWith(reportingTabs[stateChange.type] ?? '/');
    // Either keeps the lock for the dialogs or gives it back at once. All inputs are worked out
    // first, even if one has already failed, so the log line can show them together.
    this.isAsking = passingConditions.length > 0 && !asked && !waiting && isFree;
    const codes = passingConditions.map(({ code }) => code);
    const inputs = `conditions [${codes}], asked ${asked}, waiting ${waiting}, page free ${isFree}`;
    logger.info(`tryTriggerAppRating() ${stateChange.type}: ${inputs}, prompt ${this.isAsking}`);
    // A Subject calls its listeners directly, so the prompt begins within this call, with the lock
    // still held.
    if (this.isAsking) this.triggers.next({ stateChange, timestamp: Date.now(), passingConditions });
  }

  /** Nobody knows yet how they like an app that is still being shown to them. A wide screen has no tour. */
  private async isTourOver(): Promise<boolean> {
    const { tabTourCompletedStorageKey } = LandingPageTabsService;
    // With desktop dimensions the storage is not read at all.
    return this.view.hasDesktopDimensions || !!(await this.storage.getItemOrDefault(tabTourCompletedStorageKey, false));
  }

  /**
   * Splits on the first answer: yes leads to the rating question, no to the feedback question, and
   * a dialog closed without either just starts the short wait.
   */
  private async showAppRatingPrompt(): Promise<void> {
    try {
      const answer = await this.answerTo(enjoymentQuestion);
      if (answer === AlertButtonRole.CONFIRM) await this.askForRating();
      else if (answer === AlertButtonRole.CANCEL) await this.askForFeedback();
      else await this.store(appRatePromptExpiryKey, shortExpiry);
    } catch (error) {
      // The caller does not wait for this method, so an error that got out would become an
      // unhandled rejection.
      logger.fatal('showAppRatingPrompt() FATAL: ', error);
    } finally {
      // Runs after an error as well; otherwise no later report of this run could be considered.
      this.isAsking = false;
    }
  }

  private async askForRating(): Promise<void> {
    const answer = await this.answerTo(ratingQuestion);
    // Stored for each answer before anything else happens: "No, Thanks" gives 50, while rating,
    // putting off and closing give 5.
    await this.store(appRatePromptExpiryKey, answer === AlertButtonRole.CANCEL ? longExpiry : shortExpiry);
    if (answer !== AlertButtonRole.CONFIRM) return;
    // From here on the counter no longer matters, as the flag is enough to hold back later
    // prompts.
    await this.store(appRatePromptAskedKey, true);
    await this.appStore.openAppStoreDynamic(AppStoreTarget.MY_HARLUND);
  }

  private async askForFeedback(): Promise<void> {
    // Stored ahead of the question, so the long wait applies however the question is answered or
    // closed.
    await this.store(appRatePromptExpiryKey, longExpiry);
    if ((await this.answerTo(feedbackQuestion)) !== AlertButtonRole.CONFIRM) return;
    await this.navigation.navigateForward('/support/submit-feedback');
  }

  /** The role of the pressed button. An alert that is closed without one is neither confirmed nor cancelled. */
  private async answerTo(question: Dialog): Promise<string | undefined> {
    const alert = await this.dialogs.tell(question);
    return (await alert.onDidDismiss()).role;
  }

  private async getCurrentExpiry(): Promise<number> {
    // String() lets stored numbers and texts take the same path. "abc" parses to NaN, which
    // becomes 0 and thus no wait, the same as an absent counter.
    return parseInt(String(await this.storage.getItemOrDefault(appRatePromptExpiryKey, 0)), 10) || 0;
  }

  private async reduceExpiry(): Promise<void> {
    // Stops at 0, so starts without a pending wait do not push the counter below it.
    await this.store(appRatePromptExpiryKey, Math.max(0, (await this.getCurrentExpiry()) - 1));
  }

  /** Waits for the phone, which may end the app once the store is in front. Where it fails, this run still knows. */
  private async store(key: string, value: number | boolean): Promise<void> {
    this.storage.setCached(key, value);
    // A failed write ends as a log line and not as an error, so askForRating() still goes on to
    // open the store.
    await this.storage.driver.setNative(key, value).catch((error) => logger.error(`could not store "${key}"`, error));
  }
}
