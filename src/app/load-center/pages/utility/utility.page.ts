/*
 * Leads in up to three steps to a printed panel directory: choosing a panel, describing its shape,
 * then naming its breakers. One live record, options, carries the data through the steps, and a
 * stack of visited steps decides what is shown and where back leads. Both start afresh on each
 * entry to the page. Choosing a panel fills options.panel, confirming its shape generates
 * options.breakers, and printing hands a copy of the whole to the PDF service.
 */
import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { AlertButtonRole } from '../../../core/util/alert-button-role';
import { liveRecord } from '../../../core/util/live-record';
import { emailPattern, phonePattern } from '../../../core/util/text';
import { AppSessionService } from '../../../session/app-session.service';
import { InputStackedLabelComponent } from '../../../ui/components/input-stacked-label.component';
import { ListSpinnerComponent } from '../../../ui/components/list-spinner.component';
import { LoadFailureComponent } from '../../../ui/components/load-failure.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { injectTranslate } from '../../../ui/language/inject-translate';
import { ModalManagerService } from '../../../ui/modals/modal-manager.service';
import { ModalModulesBundle } from '../../../ui/modals/modal-modules-bundle';
import { pageAction } from '../../../ui/pages/page-action';
import { pageLoad } from '../../../ui/pages/page-load';
import { waitingOverlay } from '../../../ui/pages/waiting-overlay';
import { ChoiceFieldComponent } from '../../components/choice-field.component';
import { LoadCenterPanelViewComponent } from '../../components/load-center-panel-view.component';
import { PanelShapeFieldsComponent } from '../../components/panel-shape-fields.component';
import { BreakerModelType } from '../../models/breaker';
import { sanitizePanelSize } from '../../models/panel';
import {
  DirectoryPanel,
  generateBreakersForPanelSize,
  generateDefaultOptions,
  isSecondPole,
} from '../../models/panel-directory';
import { BreakerPanelSlot } from '../../models/panel-layout';
import { LoadCenterManagerService } from '../../services/load-center-manager.service';
import { LoadCenterPdfGeneratorUtilityService } from '../../services/load-center-pdf-generator-utility.service';
import type { BreakerNameResult } from '../breaker-name-modal/breaker-name-modal.component';

type Step = 'CHOOSE_PANEL' | 'PANEL_INFO' | 'PANEL';

/** An entry that doesn't fit its pattern is marked, and printed all the same. */
const companyFields = [
  { member: 'companyName', label: 'COMPANY_NAME', type: 'text', pattern: /./ },
  { member: 'companyEmail', label: 'COMPANY_EMAIL', type: 'email', pattern: emailPattern() },
  { member: 'companyPhone', label: 'COMPANY_PHONE', type: 'tel', pattern: phonePattern() },
] as const;

/** Prints the directory of a panel of the account, or of one that is typed in. Nothing entered here is saved. */
@Component({
  selector: 'app-load-center-utility',
  templateUrl: './utility.page.html',
  styleUrl: '../settings-form.scss',
  styles: `
    .invalid {
      --app-edge: var(--app-stop);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ChoiceFieldComponent,
    InputStackedLabelComponent,
    IonButton,
    IonButtons,
    IonContent,
    IonIcon,
    ListSpinnerComponent,
    LoadCenterPanelViewComponent,
    LoadFailureComponent,
    PageHeaderComponent,
    PanelShapeFieldsComponent,
    TranslatePipe,
  ],
})
export class LoadCenterUtilityPage {
  private readonly session = inject(AppSessionService);
  private readonly translate = injectTranslate();
  private readonly manager = inject(LoadCenterManagerService);
  private readonly pdf = inject(LoadCenterPdfGeneratorUtilityService);
  private readonly modals = inject(ModalManagerService);
  private readonly modalPages = inject(ModalModulesBundle);
  private readonly behindOverlay = waitingOverlay();
  private readonly navigation = inject(NavController);
  private readonly action = pageAction({ endsWithPage: true });

  protected readonly companyFields = companyFields;
  protected readonly load = pageLoad();
  protected readonly options = liveRecord(generateDefaultOptions());
  /**
   * The last element is the step on show. The stack is never empty, because onBack leaves the page
   * when a single step remains.
   */
  private readonly history = signal<Step[]>(['CHOOSE_PANEL']);
  protected readonly step = computed(() => this.history().at(-1));
  protected readonly panels = computed(() =>
    this.session.residentialBreakerPanels.map(({ id, name }) => ({ value: id, label: name })),
  );
  /** A free position under a second pole is no conflict. */
  protected readonly shownBreakers = computed(() => {
    // An entry with a model stays even under a second pole, so that a real conflict remains
    // visible. Only an entry that is both without a model and covered drops out.
    const { breakers } = this.options;
    return breakers.filter((breaker) => breaker.model || !isSecondPole(breakers, breaker));
  });

  ionViewWillEnter(): void {
    // The defaults are written into the existing record, because the template and shownBreakers
    // read from that one object.
    Object.assign(this.options, generateDefaultOptions());
    this.history.set(['CHOOSE_PANEL']);
    this.loadPanels();
  }

  protected loadPanels(): void {
    // An empty result replaces the history and doesn't extend it. Back from PANEL_INFO then leaves
    // the page, where it would otherwise show a choice among no panels.
    void this.load.run(
      async () => {
        // Without a residence there is nothing to load, and the empty list leads straight to
        // typing in a panel.
        return this.session.residence ? this.session.loadResidentialBreakerPanelsAndBreakers() : [];
      },
      (panels) => panels.length || this.history.set(['PANEL_INFO']),
    );
  }

  /** Without an id, a new one. */
  protected choosePanel(id?: string): void {
    // An id whose row isn't found is treated like no id: the panel becomes a fresh default.
    const row = this.session.residentialBreakerPanels.get(id);
    this.options.panel = row
      ? { id, name: row.name, panelSize: sanitizePanelSize(row.panelSize), orientation: row.orientation }
      : generateDefaultOptions().panel;
    this.enter('PANEL_INFO');
  }

  protected changePanel(changes: Partial<DirectoryPanel>): void {
    // Fields missing from changes keep their values. The panel is replaced as a whole, so the
    // change is an assignment to options, as it is everywhere else here.
    this.options.panel = { ...this.options.panel, ...changes };
  }

  protected onPanelInfo(): void {
    const { id, panelSize } = this.options.panel;
    // Names already known come from the manager's cache. Without an id there is nothing to look
    // up, and the breakers are generated from the size alone.
    const known = id ? this.manager.getCachedDisplayableBreakersByPanelId(id) : [];
    this.options.breakers = generateBreakersForPanelSize(panelSize, known, this.translate);
    this.enter('PANEL');
  }

  protected onBreakerSlotSelect({ position }: BreakerPanelSlot): Promise<void> {
    return this.action.run(async () => {
      // Positions count from 1, so position 7 is index 6. The lookup must use options.breakers,
      // since shownBreakers may have left entries out and so shifted the indexes.
      const breaker = this.options.breakers[position - 1];
      const modal = await this.modals.openModalWithOptions({
        component: await this.modalPages.load('BreakerNameModalComponent'),
        cssClass: 'load-center-utility-modal',
        componentProps: { initialName: breaker.name, initialPoles: breaker.poles },
      });
      const { data, role } = await modal.onWillDismiss<BreakerNameResult>();
      // Closing the modal in any other way leaves the breaker as it was.
      if (role !== AlertButtonRole.CONFIRM) return;
      // The model comes last, so nothing in data can override it. It is also the field that
      // shownBreakers tests.
      const renamed = { ...breaker, ...data, model: BreakerModelType.VIRTUAL_1_POLE };
      // The entry is found by identity. If the list was generated anew while the modal was open,
      // nothing matches and the new list keeps its content.
      this.options.breakers = this.options.breakers.map((each) => (each === breaker ? renamed : each));
    });
  }

  protected onPrint(): Promise<void> {
    const print = async () => {
      const templateType = await this.pdf.promptForLoadCenterPrintType();
      // Leaving the prompt without a type ends quietly, before the overlay is put up.
      if (!templateType) return;
      // A shallow copy: assigning to this.options later doesn't reach the PDF being made, and the
      // chosen type isn't kept for the next print.
      const options = { ...this.options, templateType };
      await this.behindOverlay(() => this.pdf.generateAndShowPdfWithOptions(options));
    };
    return this.action.run(print, { failed: () => this.pdf.showPdfGenerateErrorDialog() });
  }

  protected onBack(): void {
    // From PANEL, back skips the earlier steps and leaves the page. From PANEL_INFO, a history of
    // CHOOSE_PANEL and PANEL_INFO shrinks to CHOOSE_PANEL, while PANEL_INFO alone leaves too.
    if (this.step() === 'PANEL' || this.history().length === 1) this.navigation.navigateBack('/landing');
    else this.history.update((steps) => steps.slice(0, -1));
  }

  private enter(step: Step): void {
    this.history.update((steps) => [...steps, step]);
  }
}
