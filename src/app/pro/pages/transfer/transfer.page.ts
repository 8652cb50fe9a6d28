/*
 * Collects a customer's name and e-mail address and transfers the job named in the route to that
 * customer. One signal selects the view: the form, an information view or the message after
 * sending. A successful transfer moves it to the last of these, and the back button either closes
 * the information view or returns to the dashboard. Each entry begins with an empty form and turns
 * away when the route has no usable residence id.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { emailPattern } from '../../../core/util/text';
import { parseIntSafe } from '../../../core/util/values';
import { IllustratedTaskComponent } from '../../../residences/components/illustrated-task.component';
import { SupportContactCardComponent } from '../../../support/components/support-contact-card.component';
import { CommonSquareButtonComponent } from '../../../ui/components/common-square-button.component';
import { EnrollmentCloseButtonComponent } from '../../../ui/components/enrollment-close-button.component';
import { FlexImageComponent } from '../../../ui/components/flex-image.component';
import { InputStackedLabelComponent } from '../../../ui/components/input-stacked-label.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { pageAction } from '../../../ui/pages/page-action';
import { AssetPathPipe } from '../../../ui/pipes/asset-path.pipe';
import { ProService } from '../../services/pro.service';
import { ProNavigationService } from '../../services/pro-navigation.service';

/** Hands a job over to its customer, for the first time or again. */
@Component({
  selector: 'app-transfer',
  templateUrl: './transfer.page.html',
  styles: `
    p {
      margin: 0;
      color: var(--app-text-soft);
      text-align: center;
    }
    .note {
      font: var(--app-type-note);
    }
    strong {
      font: var(--app-type-title);
      color: var(--app-text);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AssetPathPipe,
    CommonSquareButtonComponent,
    EnrollmentCloseButtonComponent,
    FlexImageComponent,
    IllustratedTaskComponent,
    InputStackedLabelComponent,
    IonButton,
    IonButtons,
    IonContent,
    PageHeaderComponent,
    SupportContactCardComponent,
    TranslatePipe,
  ],
})
export class TransferPage {
  private readonly pro = inject(ProService);
  /**
   * The id and the heading below are both read from this snapshot, so it has to be initialised
   * before them.
   */
  private readonly route = inject(ActivatedRoute).snapshot;
  private readonly residenceId = parseIntSafe(this.route.paramMap.get('residenceId')) ?? 0;
  private readonly action = pageAction();
  protected readonly proNavigation = inject(ProNavigationService);

  /**
   * Comes from the data of the route definition, so each route to this page has to supply a
   * heading, and several routes can share the page under different titles.
   */
  protected readonly heading = this.route.data['heading'] as string;
  protected readonly view = signal<'form' | 'noInfo' | 'submitted'>('form');
  protected readonly name = signal('');
  protected readonly email = signal('');
  protected readonly emailVerification = signal('');
  /**
   * The two addresses must match exactly: a difference in case or one trailing space keeps the
   * button disabled. The name plays no part in the check.
   */
  protected readonly shouldDisableSubmit = computed(
    () => !emailPattern().test(this.email()) || this.email() !== this.emailVerification(),
  );

  ionViewWillEnter(): void {
    this.view.set('form');
    // Ionic may show a kept instance again, which would otherwise still hold the previous
    // customer's details.
    for (const field of [this.name, this.email, this.emailVerification]) field.set('');
    // 0 is the fallback for an unusable route parameter and is treated as no job at all.
    if (!this.residenceId) void this.proNavigation.turnAway();
  }

  protected finishJob(): Promise<void> {
    // The address goes before the name here, unlike the order of the fields above. Both are
    // strings, so the compiler would not notice a swap.
    const send = () => this.pro.transferToOwner(this.residenceId, this.email(), this.name());
    return this.action.runCovered(send, {
      done: () => this.view.set('submitted'),
    });
  }

  /**
   * Only the information view has a step to go back to within the page; the form and the sent
   * message both lead to the dashboard.
   */
  protected onPageBack(): void {
    if (this.view() === 'noInfo') this.view.set('form');
    else void this.proNavigation.backToDashboard();
  }
}
