/*
 * Shows a form in which the maker of another product asks for a partnership, and sends the
 * filled-in values to the cloud. A submit goes through one covered page action, which leads to one
 * of two dialogs: success is confirmed and then leaves for the products page, while failure shows
 * its reason and stays here.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { cloudCall } from '../../../cloud/cloud-call';
import { PartnerRequestApi } from '../../../cloud/services';
import { confirmButton, DialogService, plainButton } from '../../../core/overlays/dialog.service';
import { errorText } from '../../../core/util/errors';
import { TextForm } from '../../../core/util/text-form';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { TextFormComponent } from '../../../ui/components/text-form.component';
import { pageAction } from '../../../ui/pages/page-action';

/** Where the maker of another product asks to have it work with the app. */
@Component({
  selector: 'app-wwmh',
  templateUrl: './wwmh.page.html',
  styleUrls: ['../legal-page.scss', './wwmh.page.scss'],
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonButton, IonContent, PageHeaderComponent, TextFormComponent, TranslatePipe],
})
export class WwmhPage {
  private readonly requests = inject(PartnerRequestApi);
  private readonly dialogs = inject(DialogService);
  private readonly router = inject(Router);
  private readonly action = pageAction();

  /**
   * The names become the keys of the request, since onSubmit spreads the form's values into it
   * unchanged. Renaming a field here therefore changes what the cloud receives.
   */
  protected readonly contactUsForm = new TextForm([
    { name: 'fullName', label: 'FULL_NAME', isRequired: true, autocomplete: 'name' },
    { name: 'email', label: 'EMAIL', kind: 'email', isHalf: true, autocomplete: 'email' },
    { name: 'phone', label: 'PHONE', kind: 'tel', isHalf: true, autocomplete: 'tel' },
    { name: 'title', label: 'TITLE', isRequired: true, isHalf: true, autocomplete: 'organization-title' },
    { name: 'company', label: 'COMPANY', isRequired: true, isHalf: true, autocomplete: 'organization' },
    { name: 'website', label: 'WEBSITE', isRequired: true, autocomplete: 'url' },
    { name: 'productName', label: 'NAME_OF_YOUR_PRODUCT', isRequired: true, isHalf: true },
    { name: 'harlundProductName', label: 'NAME_OF_HARLUNDS_PRODUCT', isRequired: true, isHalf: true },
    { name: 'notes', label: 'ADDITIONAL_INFO', kind: 'multiline' },
  ]);

  /**
   * The promise comes from runCovered, which is given the sending and both outcomes, so nothing
   * here catches an error itself.
   */
  protected onSubmit(): Promise<void> {
    // A function, not a call already under way: the values are read when the action runs it.
    const send = () => cloudCall(this.requests.create({ ...this.contactUsForm.values }), 30_000);
    return this.action.runCovered(send, {
      done: () => this.onSuccess(),
      failed: (failure) => this.onError(failure),
    });
  }

  private async onSuccess(): Promise<void> {
    // Waits for the answer to the dialog. A falsy answer leaves the reader on this page.
    if (await this.dialogs.ask({ message: 'SUBMISSION_SENT', buttons: [confirmButton('DIALOGS_OK')] }))
      await this.router.navigateByUrl('/wa/products');
  }

  private async onError(failure: unknown): Promise<void> {
    console.error('Submission Error : ', failure);
    // The reason fills a parameter of the translated text, so the wording around it stays in the
    // language files.
    const message = { key: 'SUBMISSION_NOT_SENT', params: { reason: errorText(failure) } };
    await this.dialogs.tell({ message, buttons: [plainButton('DIALOGS_OK')] });
  }
}
