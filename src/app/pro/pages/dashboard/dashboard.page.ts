/*
 * Loads the pro's organization on each visit and opens a job or another pro page from there.
 * `load` covers the loading of the page, while `action` covers the opening of a single job. A job
 * is checked with the cloud before the session switches to it, and a job that is gone leads to a
 * fresh load instead.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import type { Residence } from '../../../cloud/models/residence';
import { AppSessionService } from '../../../session/app-session.service';
import { CommonSquareButtonComponent } from '../../../ui/components/common-square-button.component';
import { ListSpinnerComponent } from '../../../ui/components/list-spinner.component';
import { LoadFailureComponent } from '../../../ui/components/load-failure.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { SectionHeaderComponent } from '../../../ui/components/section-header.component';
import { pageAction } from '../../../ui/pages/page-action';
import { pageLoad } from '../../../ui/pages/page-load';
import { AssetPathPipe } from '../../../ui/pipes/asset-path.pipe';
import { FactComponent } from '../../components/fact.component';
import { ProDatePipe } from '../../pipes/pro-date.pipe';
import { ProService } from '../../services/pro.service';

/** Where a pro starts: the company's points and its open and pending jobs. */
@Component({
  selector: 'app-dashboard',
  templateUrl: './dashboard.page.html',
  styleUrl: './dashboard.page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AssetPathPipe,
    CommonSquareButtonComponent,
    FactComponent,
    IonButton,
    IonButtons,
    IonContent,
    IonIcon,
    IonItem,
    ListSpinnerComponent,
    LoadFailureComponent,
    PageHeaderComponent,
    ProDatePipe,
    SectionHeaderComponent,
    TranslatePipe,
  ],
})
export class DashboardPage {
  private readonly session = inject(AppSessionService);
  private readonly navigation = inject(NavController);
  private readonly action = pageAction({ endsWithPage: true });
  protected readonly pro = inject(ProService);

  protected readonly load = pageLoad();
  /** The jobs are known. They stay on screen while a later visit loads them again. */
  protected readonly loaded = signal(false);

  ionViewWillEnter(): void {
    // Nothing waits for this promise; the template follows the loading through `load` and
    // `loaded`.
    void this.initialize();
  }

  protected initialize(): Promise<void> {
    // The steps run one after another, and the order matters: the session's base models come
    // first, then those of the organization, and its remaining data last.
    return this.load.run(async () => {
      await this.session.ensureBaseModels();
      await this.session.loadOrganizationBaseModels();
      // Set before the last request, so the jobs needn't wait for it and stay marked as known even
      // if it fails. It is never set back to false.
      this.loaded.set(true);
      await this.pro.loadOrganizationData();
    });
  }

  /** A job that its customer has taken meanwhile would lead into the home of another. */
  protected setActiveJob({ id }: Residence): Promise<void> {
    // Only the id is taken from the row, because the row may be older than what the cloud knows;
    // `reloadJob` decides whether the job can still be opened.
    return this.action.runCovered(() => this.pro.reloadJob(id), {
      done: async (job) => {
        // An empty answer ends here: the focus stays where it was, and the list is loaded again.
        if (!job) return this.initialize();
        // The focus must be settled before navigating, or `/landing` could open on the residence
        // chosen before.
        await this.session.setResidenceFocus(id);
        await this.navigation.navigateForward('/landing');
      },
    });
  }

  /**
   * Takes the path below `/pro-user/` without a leading slash.
   */
  protected open(page: string): Promise<boolean> {
    return this.navigation.navigateForward(`/pro-user/${page}`);
  }

  protected back(): Promise<boolean> {
    return this.navigation.navigateBack('/landing-tabs/devices');
  }
}
