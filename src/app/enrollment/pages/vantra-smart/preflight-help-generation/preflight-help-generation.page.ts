/*
 * Renders help text whose wording follows the preliminary model type from the enrollment context.
 * That one string yields the second-generation counterpart and the plug test, and the template
 * passes the names into the translations as parameters. The packing section has two variants, plug
 * and not plug. The catalogue number section has three, and there the plug test comes before the
 * general text asked for by the address. Nothing is written back to the context, and the way back
 * is a fixed route.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { getGen2ModelType, isPlugModel } from '../../../../devices/models/device-models';
import { DeviceFriendlyNamePipe } from '../../../../devices/pipes/device-friendly-name.pipe';
import { SupportContactCardComponent } from '../../../../support/components/support-contact-card.component';
import { ContentOverflowGradientComponent } from '../../../../ui/components/content-overflow-gradient.component';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { VantraSmartEnrollmentContextService } from '../../../services/vantra-smart-enrollment-context.service';

/** How to tell a first-generation device from a second-generation one. */
@Component({
  selector: 'app-vantra-smart-enrollment-preflight-help-generation',
  template: `
    @let names =
      { deviceType: modelType | deviceFriendlyName, genOneModel: modelType, genTwoModel: generation2ModelType };
    <app-wizard-page
      backRoute="/enrollment/generation-selection"
      [heading]="'VANTRA_SMART_PREFLIGHT_HELP_GENERATION.TITLE' | translate"
    >
      <h2>{{ 'PREFLIGHT_HELP_GENERATION.WHEN_PURCHASE.LABEL' | translate }}</h2>
      <p>{{ 'PREFLIGHT_HELP_GENERATION.WHEN_PURCHASE.DESCRIPTION' | translate }}</p>

      <h2>{{ 'PREFLIGHT_HELP_GENERATION.CHECK_PACKING.LABEL' | translate }}</h2>
      @if (isPlugin) {
        <p [innerHTML]="'PREFLIGHT_HELP_GENERATION.CHECK_PACKING.PLUGIN_DESCRIPTION' | translate: names"></p>
      } @else {
        <p [innerHTML]="'PREFLIGHT_HELP_GENERATION.CHECK_PACKING.IN_WALL_DESCRIPTION' | translate: names"></p>
      }

      <h2>{{ 'PREFLIGHT_HELP_GENERATION.FIND_CATALOG_NUMBER.LABEL' | translate: names }}</h2>
      @if (isPlugin) {
        <p>{{ 'PREFLIGHT_HELP_GENERATION.FIND_CATALOG_NUMBER.PLUGIN.DESCRIPTION' | translate }}</p>
        <p [innerHTML]="'PREFLIGHT_HELP_GENERATION.FIND_CATALOG_NUMBER.PLUGIN.GEN_ONE_DEVICE' | translate: names"></p>
        <p [innerHTML]="'PREFLIGHT_HELP_GENERATION.FIND_CATALOG_NUMBER.PLUGIN.GEN_TWO_DEVICE' | translate: names"></p>
      } @else if (showGeneralCatalogInfo()) {
        <p [innerHTML]="'PREFLIGHT_HELP_GENERATION.FIND_CATALOG_NUMBER.GENERAL.PART_1' | translate"></p>
        <p [innerHTML]="'PREFLIGHT_HELP_GENERATION.FIND_CATALOG_NUMBER.GENERAL.PART_2' | translate"></p>
        <p [innerHTML]="'PREFLIGHT_HELP_GENERATION.FIND_CATALOG_NUMBER.GENERAL.PART_3' | translate"></p>
      } @else {
        <p>{{ 'PREFLIGHT_HELP_GENERATION.FIND_CATALOG_NUMBER.IN_WALL.DESCRIPTION' | translate: names }}</p>
        <ol>
          <li [innerHTML]="'PREFLIGHT_HELP_GENERATION.FIND_CATALOG_NUMBER.IN_WALL.STEP_1' | translate"></li>
          <li>{{ 'PREFLIGHT_HELP_GENERATION.FIND_CATALOG_NUMBER.IN_WALL.STEP_2' | translate }}</li>
          <li [innerHTML]="'PREFLIGHT_HELP_GENERATION.FIND_CATALOG_NUMBER.IN_WALL.STEP_3' | translate: names"></li>
          <li>{{ 'PREFLIGHT_HELP_GENERATION.FIND_CATALOG_NUMBER.IN_WALL.STEP_4' | translate }}</li>
        </ol>
      }
      <app-support-contact-card />
      <app-content-overflow-gradient />
    </app-wizard-page>
  `,
  styleUrl: '../../../components/help-text.scss',
  styles: `
    h2 {
      margin: var(--app-space-5) 0 var(--app-space-2);
      font: var(--app-type-title);
    }
    h2:first-child {
      margin-top: 0;
    }
    p {
      margin: 0 0 var(--app-space-3);
    }
    app-support-contact-card {
      margin-top: var(--app-space-5);
    }
    /* The wizard page leaves that room already. */
    app-content-overflow-gradient {
      height: 0;
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ContentOverflowGradientComponent,
    DeviceFriendlyNamePipe,
    SupportContactCardComponent,
    TranslatePipe,
    WizardPageComponent,
  ],
})
export class VantraSmartEnrollmentPreflightHelpGenerationPage {
  /**
   * Read through the getters below at each check of the template, not copied at creation, so the
   * texts follow the context's current model type.
   */
  private readonly context = inject(VantraSmartEnrollmentContextService);

  /** From the address: where the kind of device isn't known, the page speaks of all kinds. */
  readonly showGeneralCatalogInfo = input(false, { transform: (value?: string) => !!value });

  /**
   * Gives a string even when the context holds null or undefined, because the name pipe, the
   * generation lookup and the plug test all take the result without a check of their own.
   */
  protected get modelType(): string {
    return this.context.preliminaryModelType ?? '';
  }

  /**
   * Derived anew at each read, so genOneModel and genTwoModel in the translated texts go back to
   * the same preliminary choice.
   */
  protected get generation2ModelType(): string {
    return getGen2ModelType(this.modelType);
  }

  /**
   * Takes precedence in the catalogue number section: a plug gets the plug texts even when
   * showGeneralCatalogInfo is true. A model that fails the test gets the in-wall packing text, and
   * then the general or the in-wall catalogue text. That input turns on for any non-empty text in
   * the address, so it is turned off by leaving it out.
   */
  protected get isPlugin(): boolean {
    return isPlugModel(this.modelType);
  }
}
