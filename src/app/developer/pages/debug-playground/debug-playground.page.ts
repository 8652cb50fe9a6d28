/*
 * Lays out a page for trying things by eye and by log, with no state of its own that changes. An
 * input carries the blur and footer directives and logs its focus, blur and click. Below it,
 * Ionic's icons and the app's own sit at the start and the end of rows, followed by filler rows
 * that make the list long. The footer is in the page only while the matchesFooterActiveState pipe
 * gives a truthy result for true, and its buttons have no handlers.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonInput } from '@ionic/angular/ion-input';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { IonNote } from '@ionic/angular/ion-note';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { getLoggerForName } from '../../../core/util/logging';
import { ContentOverflowGradientComponent } from '../../../ui/components/content-overflow-gradient.component';
import { IconComponent } from '../../../ui/components/icon.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { BlurOnEnterKeyDirective } from '../../../ui/directives/blur-on-enter-key.directive';
import { FooterStateChangeTriggerDirective } from '../../../ui/directives/footer-state-change-trigger.directive';
import { MatchesFooterActiveStatePipe } from '../../../ui/pipes/matches-footer-active-state.pipe';

/** Probes of the layout: the footer beside the keyboard, the two kinds of icons, a list that scrolls. */
@Component({
  selector: 'app-debug-playground',
  template: `
    <ion-header heading="Playground" backRoute="/development/dashboard" />
    <ion-content>
      <div class="page">
        <div class="inset">
          <ion-input
            label="Footer input blur testing"
            labelPlacement="stacked"
            placeholder="Test Input"
            appBlurOnEnterKey
            appFooterStateChangeTrigger
            (ionFocus)="logger.debug('input focus')"
            (ionBlur)="logger.debug('input blur')"
            (click)="logger.debug('input click')"
          />
        </div>
        <ion-list class="app-rows">
          <ion-item>
            <ion-icon slot="start" name="add" aria-hidden="true" />
            <ion-label>&lt;- Ionic Icon</ion-label>
          </ion-item>
          <ion-item>
            <app-icon slot="start" name="home-away" />
            <ion-label>&lt;- Custom Icon</ion-label>
          </ion-item>
          <ion-item>
            <ion-label>Ionic Icon -&gt;</ion-label>
            <ion-icon slot="end" name="menu" aria-hidden="true" />
          </ion-item>
          <ion-item>
            <ion-label>Custom Icon -&gt;</ion-label>
            <app-icon slot="end" name="icon-activities" />
          </ion-item>
          @for (number of numbers; track number) {
            <ion-item>
              <ion-label>
                <div>Test Content {{ number }}</div>
                <ion-note
                  >This is a test paragraph to give the item more weight for height testing blah blah blah...</ion-note
                >
              </ion-label>
            </ion-item>
          }
        </ion-list>
      </div>
      <app-content-overflow-gradient />
    </ion-content>
    @if (true | matchesFooterActiveState) {
      <ion-footer>
        <ion-toolbar>
          <div class="page">
            <ion-button expand="block" color="app-devtool">Dummy Button 1</ion-button>
            <ion-button expand="block" color="app-devtool">Dummy Button 2</ion-button>
            <ion-button expand="block" fill="clear"><span class="app-link">Dummy Button 3</span></ion-button>
          </div>
        </ion-toolbar>
      </ion-footer>
    }
  `,
  styles: 'ion-footer .page { padding-bottom: 0; }',
  styleUrl: '../../developer-page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    BlurOnEnterKeyDirective,
    ContentOverflowGradientComponent,
    FooterStateChangeTriggerDirective,
    IconComponent,
    IonButton,
    IonContent,
    IonFooter,
    IonIcon,
    IonInput,
    IonItem,
    IonLabel,
    IonList,
    IonNote,
    IonToolbar,
    MatchesFooterActiveStatePipe,
    PageHeaderComponent,
  ],
})
export class DebugPlaygroundPage {
  /**
   * A field, where the other developer pages keep a constant beside the class, because the
   * template's handlers can reach only members of the component. The logged order of focus, click
   * and blur shows how the input behaves as the keyboard comes and goes.
   */
  protected readonly logger = getLoggerForName('DebugPlaygroundPage');
  /**
   * Eighteen filler rows, which with the four icon rows make a list of 22, meant to outgrow a
   * phone's screen. The template prints each number and also tracks its row by it, so the numbers
   * need not be consecutive (9 is followed by 11) but must not repeat.
   */
  protected readonly numbers = [1, 2, 3, 4, 5, 6, 7, 8, 9, 11, 22, 33, 44, 55, 66, 77, 88, 99];
}
