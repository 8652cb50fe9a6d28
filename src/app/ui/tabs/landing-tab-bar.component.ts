import { ChangeDetectionStrategy, Component, inject, input, output } from '@angular/core';
import { IonTabBar } from '@ionic/angular/ion-tab-bar';
import { IonTabButton } from '@ionic/angular/ion-tab-button';
import { MenuController } from '@ionic/angular/menu-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { getLoggerForName } from '../../core/util/logging';
import { IconComponent } from '../components/icon.component';

const logger = getLoggerForName('LandingTabBarComponent');

/** The three tabs and the button of the menu, for the bottom of an `ion-tabs`. A tab's type is its place in the bar. */
@Component({
  selector: 'app-landing-tab-bar',
  template: `
    <ion-tab-bar [selectedTab]="tabs[selectedType()].name">
      @for (tab of tabs; track tab.name) {
        <!-- The address makes the button reachable by keyboard. -->
        <ion-tab-button
          [tab]="tab.name"
          [href]="route() + '/' + tab.name"
          [attr.aria-label]="tab.textKey | translate"
          (click)="tabSelect.emit($index)"
        >
          <app-icon [name]="'bottom-nav/glyph-24px-' + tab.icon + ($index === selectedType() ? '-selected' : '')" />
        </ion-tab-button>
      }
    </ion-tab-bar>
    <button
      type="button"
      class="menu"
      [attr.aria-label]="'LANDING_TABS_TOUR_MENU_TITLE' | translate"
      (click)="toggleMenu()"
    >
      <app-icon name="bottom-nav/glyph-24px-menu" />
    </button>
  `,
  styleUrl: './landing-tab-bar.component.scss',
  host: { role: 'navigation', 'aria-label': 'My Harlund' },
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IconComponent, IonTabBar, IonTabButton, TranslatePipe],
})
export class LandingTabBarComponent {
  private readonly menu = inject(MenuController);

  /** The address of the page that holds the tabs. */
  readonly route = input.required<string>();
  readonly selectedType = input.required<number>();
  readonly tabSelect = output<number>();

  protected readonly tabs = [
    { name: 'devices', textKey: 'HOME_TAB', icon: 'home' },
    { name: 'activities', textKey: 'ACTIVITIES', icon: 'scenes' },
    { name: 'schedules', textKey: 'SCHEDULES', icon: 'schedule' },
  ];

  protected toggleMenu(): void {
    this.menu.toggle().catch((error) => logger.warn('could not toggle the menu: ', error));
  }
}
