/*
 * Edits one panel's name, orientation and size together with the person's target cost and billing
 * day. A ChoiceEdit pairs a function that reads the present value with one that saves a new one,
 * and its saves run through the page's orReport(), which alerts on failure. Panel values go to the
 * load center manager, cost and billing day to the preferences service. The name edit and the
 * preferences load belong to the parent page, which also carries out the retry and the deletion
 * that this tab merely requests.
 */
import { ChangeDetectionStrategy, Component, inject, input, output, signal } from '@angular/core';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { IonButton } from '@ionic/angular/ion-button';
import { IonInput } from '@ionic/angular/ion-input';
import { NavController } from '@ionic/angular/nav-controller';
import { ToastController } from '@ionic/angular/toast-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { injectLater } from '../../../core/inject-later';
import { AlertButtonRole } from '../../../core/util/alert-button-role';
import { ChoiceEdit } from '../../../core/util/choice-edit';
import { NameEdit } from '../../../core/util/name-edit';
import { parseIntSafe } from '../../../core/util/values';
import { IconComponent } from '../../../ui/components/icon.component';
import { InputStackedLabelComponent } from '../../../ui/components/input-stacked-label.component';
import { LoadFailureComponent } from '../../../ui/components/load-failure.component';
import { presentToast } from '../../../ui/dialogs/present-toast';
import { BlurOnEnterKeyDirective } from '../../../ui/directives/blur-on-enter-key.directive';
import { injectTranslate } from '../../../ui/language/inject-translate';
import { pageAction } from '../../../ui/pages/page-action';
import { PageLoad } from '../../../ui/pages/page-load';
import { RssiIconAssetPathPipe } from '../../../ui/pipes/rssi-icon-asset-path.pipe';
import { ChoiceFieldComponent, plainChoices } from '../../components/choice-field.component';
import { PanelShapeFieldsComponent } from '../../components/panel-shape-fields.component';
import { getBillingDayOptionsList } from '../../models/billing-day';
import { sanitizePanelOrientation } from '../../models/panel';
import { LoadCenterManagerService } from '../../services/load-center-manager.service';
import { LoadCenterPreferencesService } from '../../services/load-center-preferences.service';
import { PanelSettings } from './panel-settings';

/** The panel's name and shape, the person's target cost and billing day, and the ways to replace or delete it. */
@Component({
  selector: 'app-panel-general-tab',
  templateUrl: './panel-general-tab.component.html',
  styleUrl: '../settings-form.scss',
  styles: `
    .signal > * {
      display: block;
      width: auto;
      height: 25px;
    }
    .signal > app-icon {
      width: 25px;
    }
    .form > ion-button:first-of-type {
      margin-top: var(--app-space-3);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    BlurOnEnterKeyDirective,
    ChoiceFieldComponent,
    IconComponent,
    InputStackedLabelComponent,
    IonButton,
    IonInput,
    LoadFailureComponent,
    PanelShapeFieldsComponent,
    RssiIconAssetPathPipe,
    TranslatePipe,
  ],
})
export class PanelGeneralTabComponent {
  protected readonly page = inject(PanelSettings);
  protected readonly manager = inject(LoadCenterManagerService);
  protected readonly navigation = inject(NavController);
  private readonly preferences = inject(LoadCenterPreferencesService);
  private readonly toasts = inject(ToastController);
  private readonly sheets = inject(ActionSheetController);
  private readonly translate = injectTranslate();
  /**
   * The dynamic import keeps the enrollment code out of this component's static imports. Callers
   * await enrollment() to get the service instance.
   */
  private readonly enrollment = injectLater(() =>
    import('../../../enrollment/services/enrollment-startup-flow-router.service').then(
      (m) => m.EnrollmentStartupFlowRouterService,
    ),
  );
  private readonly action = pageAction();

  /**
   * The page owns this object and shows its value in the header. It therefore outlives this tab,
   * which is destroyed when another tab is selected.
   */
  readonly name = input.required<NameEdit>();
  /**
   * The page shows this tab as soon as the panel is loaded, so the preferences may still be
   * loading here, or may have failed.
   */
  readonly preferencesLoad = input.required<PageLoad>();
  readonly retryPreferences = output<void>();
  /**
   * Nothing is deleted here: the page asks for confirmation and removes the panel.
   */
  readonly deleteRequest = output<void>();

  protected readonly billingDays = plainChoices(getBillingDayOptionsList());
  /**
   * Text typed but not yet saved; undefined means that there is none.
   */
  protected readonly typedCost = signal<string | undefined>(undefined);

  /**
   * Both functions look up the panel at the time of the call, because a load replaces its row; a
   * row captured here would go stale. Orientation is sanitized when read and has a save method of
   * its own, unlike the size below.
   */
  protected readonly orientation = new ChoiceEdit<number>(
    () => sanitizePanelOrientation(this.page.panel()?.orientation),
    (orientation) => this.manager.setPanelOrientationById(this.page.panelId(), orientation),
  );
  /**
   * The size reads as 0 while there is no row or the row has no size.
   */
  protected readonly panelSize = new ChoiceEdit(
    () => this.page.panel()?.panelSize ?? 0,
    (panelSize) => this.manager.patchPanelById(this.page.panelId(), { panelSize }),
  );
  protected readonly targetCost = new ChoiceEdit(
    () => this.preferences.maxConsumption,
    (dollars) => this.preferences.saveMaxConsumption(dollars),
  );
  protected readonly billingDay = new ChoiceEdit(
    () => this.preferences.billingDay,
    (day) => this.preferences.saveBillingDay(day),
  );

  protected choose(setting: ChoiceEdit<number>, value: number): Promise<void> {
    return this.page.orReport(setting.choose(value));
  }

  protected async saveName(): Promise<void> {
    const name = this.name();
    // A name of nothing but spaces trims to '' and is not saved; the edit goes back instead.
    if (!name.value.trim()) return name.revert();
    // Handed to save() as a callback, because orReport() returns no result from which a later line
    // could tell whether the name was saved.
    const tellSaved = () => presentToast(this.toasts, this.translate('LOAD_CENTER_NAME_SAVED'), { duration: 2000 });
    await this.page.orReport(name.save(tellSaved));
  }

  /**
   * Turns the typed text into whole dollars and saves them if they differ from the present target.
   * With a target of 80, a typed '120' is parsed to 120 and saved, while '80' ends without a
   * request.
   */
  protected async saveTargetCost(): Promise<void> {
    // The present target is passed as the fallback, so that text without a usable number counts as
    // no change.
    const dollars = parseIntSafe(this.typedCost(), 10, this.targetCost.value);
    // Cleared after the text has been read but before the save, so that the typed text no longer
    // stands in for the stored value.
    this.typedCost.set(undefined);
    if (dollars !== this.targetCost.value) await this.choose(this.targetCost, dollars);
  }

  protected onShowLoadCenterOptions(): Promise<void> {
    return this.action.run(async () => {
      // The sheet has no header, so the aria-label gives it a name for screen readers. The roles
      // carry the choice: they come back from onDidDismiss() and must match the comparisons below.
      const sheet = await this.sheets.create({
        htmlAttributes: { 'aria-label': this.translate('LOAD_CENTER_OPTIONS') },
        buttons: [
          { text: this.translate('LOAD_CENTER_REPLACE'), role: 'replaceHub' },
          { text: this.translate('CHANGE_WIFI_NETWORK'), role: 'changeWifi' },
          { text: this.translate('CANCEL'), role: AlertButtonRole.CANCEL },
        ],
      });
      await sheet.present();
      const { role } = await sheet.onDidDismiss();
      // Read after the sheet has closed, since a load may have replaced the row while it was open.
      // Cancelling or tapping the backdrop gives a role that matches neither line below, and
      // nothing starts.
      const panel = this.page.panel()!;
      if (role === 'replaceHub') await (await this.enrollment()).startReplacementWizardForBreakerPanel(panel);
      if (role === 'changeWifi') await (await this.enrollment()).startReconfigurationWizardForBreakerPanel(panel);
    });
  }
}
