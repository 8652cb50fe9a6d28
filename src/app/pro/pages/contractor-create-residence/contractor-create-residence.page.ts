/*
 * Walks a pro through naming a residence, finding or typing its address and creating it in the
 * cloud. `viewMode` holds the current step, while the steps write into one editing record that
 * belongs to the residence manager. The parts of a confirmed or picked address wait in
 * `knownAddress` and count only while the field still shows their line. Entering starts afresh,
 * except on return from adding a device; leaving the page and a successful creation both clear the
 * record.
 */
import { ChangeDetectionStrategy, Component, ElementRef, inject, signal, viewChild } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { DialogService, plainButton } from '../../../core/overlays/dialog.service';
import { getLoggerForName } from '../../../core/util/logging';
import { AddressSuggestionsDirective } from '../../../residences/components/address-suggestions.directive';
import { IllustratedTaskComponent } from '../../../residences/components/illustrated-task.component';
import type { Address } from '../../../residences/models/places';
import { LocationService } from '../../../residences/services/location.service';
import { ResidenceManagerService } from '../../../residences/services/residence-manager.service';
import { AppSessionService } from '../../../session/app-session.service';
import { CommonSquareButtonComponent } from '../../../ui/components/common-square-button.component';
import { EnrollmentCloseButtonComponent } from '../../../ui/components/enrollment-close-button.component';
import { InputStackedLabelComponent } from '../../../ui/components/input-stacked-label.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { pageAction } from '../../../ui/pages/page-action';
import { jobAddress, KnownAddress } from '../../models/jobs';
import { ProService } from '../../services/pro.service';

const logger = getLoggerForName('ResidenceSetupWizardPage');

type ResidenceWizardState = 'residenceName' | 'getLocation' | 'enterAddress' | 'allDone';

/** Starts a job: the customer's residence with its name and, if wanted, its address. */
@Component({
  selector: 'app-contractor-create-residence',
  templateUrl: './contractor-create-residence.page.html',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    AddressSuggestionsDirective,
    CommonSquareButtonComponent,
    EnrollmentCloseButtonComponent,
    IllustratedTaskComponent,
    InputStackedLabelComponent,
    IonButton,
    IonButtons,
    IonContent,
    PageHeaderComponent,
    TranslatePipe,
  ],
})
export class ResidenceSetupWizardPage {
  private readonly session = inject(AppSessionService);
  private readonly location = inject(LocationService);
  private readonly navigation = inject(NavController);
  private readonly dialogs = inject(DialogService);
  /**
   * Reads the host element instead of the component, because `usePickedAddress` looks for the
   * `input` inside it.
   */
  private readonly addressField = viewChild<unknown, ElementRef<HTMLElement>>('addressField', { read: ElementRef });
  /**
   * Goes stale as soon as the field is edited. It isn't cleared then; `jobAddress` compares the
   * lines when the address is used.
   */
  private knownAddress?: KnownAddress;
  /**
   * Tells a return from enrollment, which should find the last step still showing, from a new job.
   */
  private isAddingDevice = false;
  protected readonly residences = inject(ResidenceManagerService);
  protected readonly pro = inject(ProService);

  protected readonly action = pageAction();
  protected readonly viewMode = signal<ResidenceWizardState>('residenceName');
  protected readonly unit = signal('');

  /**
   * Name and record are one: reading and writing go straight to the shared record, and a missing
   * name reads as empty text.
   */
  protected get name(): string {
    return this.residences.editingResidence.name ?? '';
  }

  protected set name(name: string) {
    this.residences.editingResidence.name = name;
  }

  ionViewWillEnter(): void {
    if (!this.isAddingDevice) this.start().catch((error) => logger.fatal('initialize() FATAL: ', error));
    // Holds for one return only; the next entry starts a new job again.
    this.isAddingDevice = false;
  }

  ionViewWillLeave(): void {
    // Ionic can keep a page alive after it is left, so the clearing is tied to leaving and not to
    // destruction.
    this.forgetCustomer();
  }

  protected async nameResidence(): Promise<void> {
    // An empty name keeps the wizard on this step and brings up the dialog instead.
    if (this.name) return this.viewMode.set('getLocation');
    await this.dialogs.tell({
      header: 'ENTER_RESIDENCE_NAME',
      buttons: [plainButton('DIALOGS_OK')],
    });
  }

  protected populateUserLocation(): Promise<void> {
    return this.action.run(() => this.location.locateResidence(this.residences.editingResidence), {
      done: (located) => {
        // Three outcomes: no location leaves the step as it is, an unconfirmed one opens the
        // address step without known parts, and a confirmed one also fills in the address first.
        if (located?.isConfirmed) this.useAddress(located);
        if (located) this.viewMode.set('enterAddress');
      },
    });
  }

  protected usePickedAddress(address: Address): void {
    // The maps service writes the suggestion into the field without an input event.
    this.useAddress({ address, line: this.addressField()?.nativeElement.querySelector('input')?.value ?? '' });
  }

  protected completeWithAddress(): Promise<void> {
    // With the picked line unchanged, its separate parts are used. If one character was edited,
    // the whole text becomes the `locality` and the other parts are empty.
    const address = jobAddress(this.residences.fullAddress, this.knownAddress);
    // `jobAddress` returns all five of its fields, empty ones included, so parts left from an
    // earlier address are overwritten.
    Object.assign(this.residences.editingResidence, address, { subpremise: this.unit() });
    return this.complete();
  }

  protected complete(): Promise<void> {
    const create = async (left: AbortSignal) => {
      // While the organization isn't known, the customer's residence would become a home of the pro.
      await this.session.ensureBaseModels();
      // Leaving the page clears the record, so a job abandoned during the wait above must not be
      // created from what is left.
      return !left.aborted && this.residences.createEditingResidence();
    };
    return this.action.run(create, {
      done: (isCreated) => {
        // Without a creation the step and the entered data stay as they are, ready for another
        // try.
        if (!isCreated) return;
        this.forgetCustomer();
        this.viewMode.set('allDone');
      },
    });
  }

  protected addDevice(): Promise<boolean> {
    // Has to be set before the page is left, since `ionViewWillEnter` reads it on the way back.
    this.isAddingDevice = true;
    return this.navigation.navigateForward('/enrollment');
  }

  /** The browser's back button has nothing to show of a wizard that has ended. */
  protected goHome(): Promise<boolean> {
    return this.navigation.navigateBack('/landing-tabs', { replaceUrl: true });
  }

  protected close(): Promise<boolean> {
    return this.navigation.navigateRoot('/landing-tabs');
  }

  protected async smartBack(): Promise<void> {
    // While an action runs, going back does nothing, so its `done` can't move a step that has
    // changed meanwhile.
    if (this.action.isBusy()) return;
    // The first step leaves the wizard for the dashboard and the last one goes home; between them,
    // `enterAddress` leads to `getLocation` and that to `residenceName`.
    const mode = this.viewMode();
    if (mode === 'residenceName') await this.navigation.navigateBack('/pro-user/dashboard');
    else if (mode === 'allDone') await this.goHome();
    else this.viewMode.set(mode === 'enterAddress' ? 'getLocation' : 'residenceName');
  }

  private async start(): Promise<void> {
    this.forgetCustomer();
    this.viewMode.set('residenceName');
    const residence = this.residences.editingResidence;
    await this.session.waitForBootstrap();
    // Fills in only a null or undefined name, so one typed while the session was starting is kept.
    residence.name ??= this.residences.generateDefaultResidenceName();
  }

  private useAddress(known: KnownAddress): void {
    // Field and known line get the same text here, which is what lets `jobAddress` recognise the
    // parts until the field is edited.
    this.knownAddress = known;
    this.residences.fullAddress = known.line;
    this.residences.populateEditingResidence(jobAddress(known.line, known));
  }

  /** The record is shared with the next job and with the pro's own next home. */
  private forgetCustomer(): void {
    this.residences.clearEditingResidence();
    this.knownAddress = undefined;
    // The unit lives in this page and not in the record until the address is completed, so it
    // needs its own reset.
    this.unit.set('');
  }
}
