/*
 * Lets the user type a breaker's name or pick a preset one, choose the number of poles, and hands
 * both back to whoever opened the modal. Name and poles each live in a signal that starts from an
 * input. The text field and the radio list share the name signal, so a pick replaces the typed
 * text and typing a preset's exact text selects its radio. OK stays disabled while the name is
 * empty. The OK, cancel and back events all leave through the same close method and differ only in
 * the role they pass.
 */
import { ChangeDetectionStrategy, Component, inject, input, linkedSignal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonItem } from '@ionic/angular/ion-item';
import { IonList } from '@ionic/angular/ion-list';
import { IonRadio } from '@ionic/angular/ion-radio';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';
import { TranslatePipe } from '@ngx-translate/core';
import { AlertButtonRole } from '../../../core/util/alert-button-role';
import { CustomBackListenerDirective } from '../../../ui/back/custom-back-listener.directive';
import { FooterFixedButtonsComponent } from '../../../ui/components/footer-fixed-buttons.component';
import { InputStackedLabelComponent } from '../../../ui/components/input-stacked-label.component';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { BlurOnEnterKeyDirective } from '../../../ui/directives/blur-on-enter-key.directive';
import { injectTranslate } from '../../../ui/language/inject-translate';
import { ModalController } from '../../../ui/modals/modal-controller';
import { ChoiceFieldComponent, plainChoices } from '../../components/choice-field.component';
import {
  BREAKER_POLE_OPTIONS,
  getBreakerBranchTypeLabel,
  getBreakerBranchTypeOptions,
  MAX_BREAKER_NAME_LENGTH,
} from '../../models/breaker-types';

/**
 * What the modal is dismissed with, whatever the role.
 */
export interface BreakerNameResult {
  name: string;
  /**
   * Absent when the opener gave no count and the user chose none.
   */
  poles?: number;
}

/** Asks for a breaker's name, typed or picked, and its poles. It changes no record. */
@Component({
  selector: 'app-breaker-name-modal',
  template: `
    <ion-header withoutBack [heading]="'ENTER_BREAKER_NAME' | translate" />

    <ion-content appCustomBackListener (back)="close(Role.CANCEL)">
      <div class="app-web form">
        <app-input-stacked-label
          appBlurOnEnterKey
          autocapitalize="words"
          [label]="'NAME' | translate"
          [placeHolder]="'NAME' | translate"
          [(value)]="name"
        />
        <app-choice-field
          [label]="'POLES' | translate"
          [placeholder]="'POLES' | translate"
          [choices]="poleCounts"
          [value]="poles()"
          (valueChange)="poles.set($event)"
        />
        <p>{{ 'OR' | translate }}</p>
      </div>
      <ion-radio-group
        [attr.aria-label]="'NAME' | translate"
        [value]="name()"
        (ionChange)="name.set($event.detail.value)"
      >
        <ion-list class="app-rows" role="none">
          @for (preset of presets; track preset) {
            <ion-item>
              <ion-radio mode="md" [value]="preset">{{ preset }}</ion-radio>
            </ion-item>
          }
        </ion-list>
      </ion-radio-group>
    </ion-content>

    <app-footer-fixed-buttons
      [confirmText]="'OK' | translate"
      [cancelText]="'CANCEL' | translate"
      [isConfirmDisabled]="!name()"
      (confirm)="close(Role.CONFIRM)"
      (cancel)="close(Role.CANCEL)"
    />
  `,
  styleUrl: '../settings-form.scss',
  styles: `
    ion-content {
      --padding-bottom: 160px;
    }
    .app-web.form {
      padding-bottom: 0;
    }
    p {
      text-align: center;
    }
    ion-radio {
      font: var(--app-type-row);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    BlurOnEnterKeyDirective,
    ChoiceFieldComponent,
    CustomBackListenerDirective,
    FooterFixedButtonsComponent,
    InputStackedLabelComponent,
    IonContent,
    IonItem,
    IonList,
    IonRadio,
    IonRadioGroup,
    PageHeaderComponent,
    TranslatePipe,
  ],
})
export class BreakerNameModalComponent {
  private readonly modals = inject(ModalController);
  private readonly translate = injectTranslate();

  /**
   * Null or a missing name opens the form with an empty field.
   */
  readonly initialName = input<string | null>();
  readonly initialPoles = input<number>();

  protected readonly Role = AlertButtonRole;
  /**
   * Labels are translated once, when the modal is created. A picked label becomes the name itself,
   * so the result holds the translated text and not the branch type.
   */
  protected readonly presets = getBreakerBranchTypeOptions().map((type) =>
    getBreakerBranchTypeLabel(type, this.translate),
  );
  protected readonly poleCounts = plainChoices(BREAKER_POLE_OPTIONS);
  /**
   * A linked signal can be overwritten by the user, yet starts again from the input if that
   * changes. A longer initial name is cut to the maximum length before it is shown.
   */
  protected readonly name = linkedSignal(() => (this.initialName() ?? '').slice(0, MAX_BREAKER_NAME_LENGTH));
  protected readonly poles = linkedSignal(() => this.initialPoles());

  /**
   * Cancelling also delivers the current name and poles, so the opener must check the role before
   * it uses them.
   */
  protected close(role: AlertButtonRole): Promise<boolean> {
    return this.modals.dismiss({ name: this.name(), poles: this.poles() } satisfies BreakerNameResult, role);
  }
}
