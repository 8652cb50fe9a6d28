/*
 * Offers a fixed list of slides to its template and tracks which one is in view. The position
 * isn't stored by a carousel library but derived from how far the `track` element is scrolled:
 * `slideChanged()` turns pixels into an index and keeps it in a signal, which `currentIndex`
 * reads. `dismiss()` closes the modal.
 */
import { ChangeDetectionStrategy, Component, ElementRef, inject, signal, viewChild } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';
import { getLoggerForName } from '../../../core/util/logging';
import { HarlundLogoComponent } from '../../../ui/brand/harlund-logo.component';
import { CommonSquareButtonComponent } from '../../../ui/components/common-square-button.component';
import { FlexImageComponent } from '../../../ui/components/flex-image.component';
import { ModalController } from '../../../ui/modals/modal-controller';
import { AssetPathPipe } from '../../../ui/pipes/asset-path.pipe';

const logger = getLoggerForName('IntroductoryFeaturesCarouselPage');

interface Slide {
  /**
   * A translation key, like `titleEnd` and `text`, not the words themselves.
   */
  title: string;
  /** Stands on a line of its own on narrow screens. */
  titleEnd?: string;
  image: string;
  text: string;
}

const slides: readonly Slide[] = [
  {
    title: 'INTRODUCTORY_CAROUSEL.POWER_OF_VOICE',
    image: 'illustrations/intro-carousel/illustration-voice-control.svg',
    text: 'INTRODUCTORY_CAROUSEL.POWER_OF_VOICE_COPY',
  },
  {
    title: 'INTRODUCTORY_CAROUSEL.SCHEDULES_AND_ACTIVITIES',
    titleEnd: 'INTRODUCTORY_CAROUSEL.SCHEDULES_AND_ACTIVITIES_PT2',
    image: 'illustrations/intro-carousel/illustration-schedules-carousel.svg',
    text: 'INTRODUCTORY_CAROUSEL.SCHEDULES_AND_ACTIVITIES_COPY',
  },
  {
    title: 'INTRODUCTORY_CAROUSEL.ADVANCED_LIGHTING_CONTROL',
    image: 'illustrations/intro-carousel/illustration-anywhere-control.svg',
    text: 'INTRODUCTORY_CAROUSEL.ADVANCED_LIGHTING_CONTROL_COPY',
  },
];

/** Three slides that welcome a person to the phone app. */
@Component({
  selector: 'app-introductory-features-carousel',
  templateUrl: './introductory-features-carousel.page.html',
  styleUrl: './introductory-features-carousel.page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AssetPathPipe,
    CommonSquareButtonComponent,
    FlexImageComponent,
    HarlundLogoComponent,
    IonContent,
    IonHeader,
    IonTitle,
    IonToolbar,
    TranslatePipe,
  ],
})
export class IntroductoryFeaturesCarouselPage {
  private readonly modalController = inject(ModalController);
  /**
   * Reading this before the view exists throws, so `slideChanged()` may run only once the template
   * is rendered.
   */
  private readonly track = viewChild.required<ElementRef<HTMLElement>>('track');
  /**
   * A signal, so that the view is refreshed under OnPush when the index changes.
   */
  private readonly index = signal(0);

  protected readonly slides = slides;

  get currentIndex(): number {
    return this.index();
  }

  /**
   * Rounds the scrolled distance to whole widths, which presumes slides as wide as the track. At a
   * width of 390, a `scrollLeft` of 194 still gives 0, 195 gives 1 and 780 gives 2. In
   * right-to-left layouts `scrollLeft` runs from 0 into the negative, so `Math.abs` makes -390
   * slide 1 as well.
   */
  slideChanged(): void {
    const { scrollLeft, clientWidth } = this.track().nativeElement;
    const index = Math.round(Math.abs(scrollLeft) / clientWidth);
    // Scrolling reports many positions within one slide; the log gets a line only when the index
    // differs.
    if (index === this.currentIndex) return;
    this.index.set(index);
    logger.debug('slideChanges(): index after change', index);
  }

  /**
   * Passes no data, so whoever opened the modal gets no result from this way of closing.
   */
  async dismiss(): Promise<void> {
    await this.modalController.dismiss();
  }
}
