/*
 * Shows three paragraphs about the biometric login, either as a plain explanation or as a
 * question. As a question it is opened in a modal by the login page, which waits for the modal to
 * close. The answer doesn't travel through the modal's result: it is written into the shared
 * BiometricLoginService before the modal is dismissed.
 */
import { ChangeDetectionStrategy, Component, computed, ElementRef, inject, input } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';
import { CustomBackButtonDisplayComponent } from '../../../ui/back/custom-back-button-display.component';
import { CustomBackListenerDirective } from '../../../ui/back/custom-back-listener.directive';
import { CommonSquareButtonComponent } from '../../../ui/components/common-square-button.component';
import { injectTranslate } from '../../../ui/language/inject-translate';
import { BiometricType, biometricTypeDisplayName } from '../../models/biometrics';
import { BiometricLoginService } from '../../services/biometric-login.service';

const explanation = [
  'BIOMETRICS_DESCRIPTION_CONTENT.DESCRIPTION_1',
  'BIOMETRICS_DESCRIPTION_CONTENT.DESCRIPTION_2',
  'BIOMETRICS_DESCRIPTION_CONTENT.DESCRIPTION_3',
];
/**
 * Has the same shape as the explanation, so the template can take either list through
 * paragraphs().
 */
const question = [
  'BIOMETRICS_DESCRIPTION_CONTENT.CONFIRMATION_DESCRIPTION_1',
  'BIOMETRICS_DESCRIPTION_CONTENT.CONFIRMATION_DESCRIPTION_2',
  'BIOMETRICS_DESCRIPTION_CONTENT.CONFIRMATION_DESCRIPTION_3',
];

/** Explains the login by fingerprint or face. Before a first login it also asks whether to use it. */
@Component({
  selector: 'app-easy-login-info-note',
  templateUrl: './easy-login-info-note.page.html',
  styleUrls: ['../../account-form.scss', '../../account-result.scss'],
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    CommonSquareButtonComponent,
    CustomBackButtonDisplayComponent,
    CustomBackListenerDirective,
    IonButtons,
    IonContent,
    IonHeader,
    IonIcon,
    IonTitle,
    IonToolbar,
    TranslatePipe,
  ],
})
export class EasyLoginInfoNotePage {
  private readonly biometrics = inject(BiometricLoginService);
  private readonly translate = injectTranslate();
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /**
   * False gives the explanation, true the question.
   */
  readonly isConfirmationModal = input(false);
  readonly type = input(BiometricType.GENERIC);

  /**
   * The paragraphs' translations get this object as their parameters, so the key biometricType has
   * to match the placeholder in the language files.
   */
  protected readonly name = computed(() => ({ biometricType: biometricTypeDisplayName(this.type(), this.translate) }));
  protected readonly paragraphs = computed(() => (this.isConfirmationModal() ? question : explanation));

  /**
   * Both answers end in closeWith() and differ only in the flag they leave behind.
   */
  protected closeModalAndDoBiometrics(): Promise<void> {
    return this.closeWith(true);
  }

  protected closeModalAndDoNormalLogin(): Promise<void> {
    return this.closeWith(false);
  }

  /**
   * The answer must be stored before the modal goes: the login continues as soon as the dismissal
   * is reported, and would otherwise run with the old value.
   */
  private async closeWith(isWanted: boolean): Promise<void> {
    this.biometrics.userWantsBiometrics = isWanted;
    // Looks for the modal among the ancestors of the page's own element. Outside a modal closest()
    // gives null, and then only the answer is stored.
    await this.element.closest('ion-modal')?.dismiss();
  }
}
