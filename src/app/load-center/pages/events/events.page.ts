/*
 * Shows the event log grouped by day, for one panel or, with an empty panelId, for all. Two loads
 * run side by side: the events, whose state drives the spinner, the failure card and the empty
 * text, and the panel, which the heading needs for its name. Pulling down repeats just the events,
 * while a retry repeats both.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { TranslatePipe } from '@ngx-translate/core';
import { regardless } from '../../../core/util/async';
import { pageLanguage } from '../../../core/util/language';
import { ListSpinnerComponent } from '../../../ui/components/list-spinner.component';
import { LoadFailureComponent } from '../../../ui/components/load-failure.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { LoadCenterFeedItemComponent } from '../../components/load-center-feed-item.component';
import { LoadCenterFeedGrouping } from '../../models/feed';
import { LoadCenterBreakerPositionTextPipe } from '../../pipes/load-center-breaker-position-text.pipe';
import { LoadCenterEventActionPipe } from '../../pipes/load-center-event-action.pipe';
import { LoadCenterManagerService } from '../../services/load-center-manager.service';
import { PanelPage } from '../panel-page';

/** What happened to one panel and its breakers, or to all panels of the home when the address names none. */
@Component({
  selector: 'app-load-center-events',
  template: `
    <ion-header
      [backRoute]="panelId() ? '/load-center/panel-dashboard/' + panelId() : '/load-center'"
      [heading]="'EVENT_LOG' | translate"
      [subheading]="panelId() ? panel()?.name || ('LOAD_CENTER' | translate) : ('LOAD_CENTER_EVENTS' | translate)"
    />

    <ion-content>
      <ion-refresher #refresher slot="fixed" (ionRefresh)="onFeedRefresh(refresher)">
        <ion-refresher-content />
      </ion-refresher>
      <div class="app-web">
        @if (load.didFail) {
          <app-load-failure text="EVENTS_NOT_LOADED" [compact]="!!days().length" (retry)="initialize()" />
        }
        @for (day of days(); track day.groupingDate.getTime()) {
          <h2>{{ dayFormat.format(day.groupingDate) }}</h2>
          @for (item of day.items; track item.id) {
            <app-load-center-feed-item
              [title]="item.instanceName"
              [subTitle]="item | loadCenterBreakerPositionText"
              [statusText]="item | loadCenterEventAction"
              [triggerTime]="timeOf(item.created)"
            />
          }
        } @empty {
          @if (load.isLoading) {
            <app-list-spinner />
          } @else if (load.isLoaded && panelId()) {
            <h2 class="none">{{ 'NO_EVENTS' | translate }}</h2>
          }
        }
      </div>
    </ion-content>
  `,
  styles: `
    .app-web {
      padding-bottom: var(--app-space-6);
    }
    h2 {
      margin: var(--app-space-5) 0 var(--app-space-1);
      font: var(--app-type-title);
    }
    .none {
      margin-top: 20vh;
      font: var(--app-type-heading);
      text-align: center;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    IonContent,
    IonRefresher,
    IonRefresherContent,
    ListSpinnerComponent,
    LoadCenterBreakerPositionTextPipe,
    LoadCenterEventActionPipe,
    LoadCenterFeedItemComponent,
    LoadFailureComponent,
    PageHeaderComponent,
    TranslatePipe,
  ],
})
export class LoadCenterEventsPage extends PanelPage {
  private readonly manager = inject(LoadCenterManagerService);

  /**
   * Starts empty and is replaced as a whole by each successful load. The template tracks days by
   * their time value, since a new load can bring new Date objects for the same days, which would
   * not match by identity.
   */
  protected readonly days = signal<LoadCenterFeedGrouping[]>([]);
  /**
   * Both formats are built once per page and reused for every row, so they keep the language that
   * was set when the page was created.
   */
  private readonly timeFormat = new Intl.DateTimeFormat(pageLanguage(), { timeStyle: 'short' });
  protected readonly dayFormat = new Intl.DateTimeFormat(pageLanguage(), { dateStyle: 'long' });
  /**
   * Turns an event's creation string into a local time of day, without the date, which the heading
   * of the day already gives.
   */
  protected readonly timeOf = (created: string) => this.timeFormat.format(new Date(created));

  protected initialize(): void {
    // Not run through load, so a panel that fails to come does not appear as a failure of the
    // events. The heading then falls back to a general name. Without a panel id there is no panel
    // to fetch.
    if (this.panelId()) void regardless(this.loadPanel({ focus: false }));
    void this.loadEvents();
  }

  /**
   * Waits for the events before it closes the refresher, so the pull indicator stays for as long
   * as the request runs.
   */
  protected async onFeedRefresh(refresher: IonRefresher): Promise<void> {
    await this.loadEvents();
    // Ionic leaves the refresher open until complete is called.
    await refresher.complete();
  }

  /** A failure keeps what is shown. */
  private loadEvents(): Promise<void> {
    // The days are not cleared beforehand and are set by the success callback alone. After a
    // failed refresh the old list therefore remains, and the template shows the failure card in
    // its compact form above it.
    return this.load.run(
      () => this.manager.loadGroupedFeedItemsForPanel(this.panelId()),
      (days) => this.days.set(days),
    );
  }
}
