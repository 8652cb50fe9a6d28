/*
 * Decides whether the welcome carousel opens, and keeps in native storage that it is over. The
 * stored status has to be loaded first, because `tryShowWelcomeCarousel` reads the entry without
 * loading it. The mark is set when the modal begins to close, or when somebody without it turns
 * out to be signed in.
 */
import { inject, Injectable, Injector } from '@angular/core';
import { AppPlatform } from '../../core/platform/app-platform';
import { NativeStorageService } from '../../core/storage/native-storage.service';
import { regardless } from '../../core/util/async';
import { getLoggerForName } from '../../core/util/logging';
import { AccountManagerService } from '../../session/account/account-manager.service';
import { ModalManagerService } from '../../ui/modals/modal-manager.service';

const logger = getLoggerForName('IntroductoryFeaturesCarouselService');

/** Welcomes people who open the phone app for the first time. */
@Injectable({ providedIn: 'root' })
export class IntroductoryFeaturesCarouselService {
  static readonly featuresCarouselCompletedKey = 'introductoryFeaturesCarouselCompleted';

  private readonly account = inject(AccountManagerService);
  private readonly injector = inject(Injector);
  private readonly completedEntry = inject(NativeStorageService)
    .serializationContext.createEntry(IntroductoryFeaturesCarouselService.featuresCarouselCompletedKey)
    .createTransform();

  get hasSeenFeaturesCarousel(): boolean {
    // Anything but a stored `true` counts as not seen.
    return this.completedEntry.value === true;
  }

  async loadFeaturesCarouselStatus(): Promise<void> {
    await this.completedEntry.load();
  }

  /** When this can't be stored, the carousel comes again at the next start. */
  completeFeaturesCarousel(): void {
    void regardless(this.completedEntry.save(true));
  }

  /**
   * Resolves to the open modal, or to undefined when nothing is shown. The order of the checks
   * matters: the platform comes first, so that nothing is marked outside the phone app, and the
   * mark comes before the sign-in, so that it isn't saved again at each start.
   */
  async tryShowWelcomeCarousel(): Promise<HTMLIonModalElement | undefined> {
    logger.info('tryShowWelcomeCarousel()');
    if (!AppPlatform.isMobile) {
      logger.info('ignoring carousel for non-mobile');
      return undefined;
    }
    if (this.hasSeenFeaturesCarousel) {
      logger.info('ignoring carousel for mobile (already shown)');
      return undefined;
    }
    if (this.account.isLoggedIn) {
      logger.warn('user has not seen carousel but is already logged in! auto-completing carousel...');
      this.completeFeaturesCarousel();
      return undefined;
    }
    // Made only now, since it begins to fetch all modal pages at once.
    const modal = await this.injector.get(ModalManagerService).openIntroductoryFeaturesCarouselModal();
    // Not awaited, so the caller gets the modal while it is still open. Any way of closing it
    // counts as completed.
    void modal.onWillDismiss().then(() => this.completeFeaturesCarousel());
    return modal;
  }
}
