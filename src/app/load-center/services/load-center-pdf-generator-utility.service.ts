/*
 * Lets a person pick a print template, downloads the directory as PDF bytes and puts them on
 * screen. The bytes go to a new browser window when the web app is active; otherwise they are
 * written to the data directory and opened from there by path. The public methods don't call one
 * another, so a caller has to join them. A failed download, write or opening rejects the promise
 * of `generateAndShowPdfWithOptions` and shows no dialog by itself.
 */
import { HttpClient } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { CloudAuth } from '../../cloud/cloud-auth';
import { cloudCall } from '../../cloud/cloud-call';
import { cancelButton, DialogService, plainButton } from '../../core/overlays/dialog.service';
import { openFile } from '../../core/platform/plugins/file-opener';
import { NgFilePluginGuard } from '../../core/platform/plugins/files';
import { getLoggerForName } from '../../core/util/logging';
import { toQueryString } from '../../core/util/text';
import { sanitizeEnumValue } from '../../core/util/values';
import { BaseUrlManagerService } from '../../session/connection/base-url-manager.service';
import { WebappViewStateService } from '../../ui/web-view/webapp-view-state.service';
import {
  getDirectoryFileName,
  getDirectoryQuery,
  LoadCenterPdfGeneratorOptions,
  LoadCenterPdfTemplateType,
} from '../models/panel-directory';

const logger = getLoggerForName('LoadCenterPdfGeneratorUtilityService');

const PDF = 'application/pdf';
/** Long enough for the new window to read the document. */
const KEEP_DOCUMENT_MS = 10 * 60_000;

/** Has the cloud print a panel's directory, and shows it. */
@Injectable({ providedIn: 'root' })
export class LoadCenterPdfGeneratorUtilityService {
  private readonly http = inject(HttpClient);
  private readonly baseUrl = inject(BaseUrlManagerService);
  private readonly cloudAuth = inject(CloudAuth);
  private readonly files = inject(NgFilePluginGuard);
  private readonly view = inject(WebappViewStateService);
  private readonly dialogs = inject(DialogService);

  /** Nothing when the person chose no template. */
  async promptForLoadCenterPrintType(): Promise<LoadCenterPdfTemplateType | undefined> {
    const prompt = await this.dialogs.tell({
      header: 'CHOOSE_TEMPLATE_TITLE',
      message: 'CHOOSE_TEMPLATE_INFO',
      buttons: [
        cancelButton(),
        { text: 'STANDARD_EIGHT_BY_ELEVEN', role: LoadCenterPdfTemplateType.STANDARD },
        { text: 'AVERY', role: LoadCenterPdfTemplateType.AVERY },
      ],
    });
    // Each template button has its enum value as its role, so the role at dismissal is the choice
    // itself. The last argument is the fallback for a role that is no template, such as that of
    // the cancel button.
    return sanitizeEnumValue(LoadCenterPdfTemplateType, (await prompt.onDidDismiss()).role, undefined);
  }

  async generateAndShowPdfWithOptions(options: LoadCenterPdfGeneratorOptions): Promise<void> {
    const bytes = await this.generatePdfWithOptions(options);
    const fileName = getDirectoryFileName(options.panel.name);
    // The browser branch returns before the data directory is read; the `!` on the next line
    // relies on a directory being there in the other case.
    if (this.view.isWebappActive) return showInBrowser(bytes, fileName);
    const directory = this.files.dataDirectory!;
    logger.debug(`writing ${bytes.byteLength} bytes to file: ${directory}${fileName}`);
    // The file name depends on the panel's name alone, so a second print of the same panel writes
    // to the same path, and `replace` lets it take the place of the first.
    await this.files.writeFile(directory, fileName, bytes, { replace: true });
    // Opening has to wait for the write to end. Directory and name are joined without a separator,
    // so the directory must bring its own trailing slash.
    await openFile(directory + fileName, PDF);
  }

  showPdfGenerateErrorDialog(): Promise<HTMLIonAlertElement> {
    return this.dialogs.tell({ header: 'ERROR', subHeader: 'GENERIC_ERROR', buttons: [plainButton('OKAY')] });
  }

  private generatePdfWithOptions(options: LoadCenterPdfGeneratorOptions): Promise<ArrayBuffer> {
    const address = `${this.baseUrl.currentBaseUrl}/api/Residences/generatePdf?${toQueryString(getDirectoryQuery(options))}`;
    logger.debug('downloading file from url: ', address);
    // The token is kept apart from `address`, so the line logged above doesn't contain it.
    const token = toQueryString({ access_token: this.cloudAuth.getAccessTokenId() });
    // Without `arraybuffer` Angular would try to parse the PDF as JSON and fail.
    return cloudCall(this.http.get(`${address}&${token}`, { responseType: 'arraybuffer' }), 10000);
  }
}

/** A browser that blocks the new window gets a download. */
function showInBrowser(bytes: ArrayBuffer, fileName: string): void {
  const href = URL.createObjectURL(new Blob([bytes], { type: PDF }));
  // `window.open` returns null when the window is blocked; the same object URL then serves a link
  // that is clicked without being added to the page.
  if (!window.open(href, '_blank')) Object.assign(document.createElement('a'), { href, download: fileName }).click();
  // Revoking at once could cut off a window or download that is still reading. The blob is held
  // for 10 × 60,000 = 600,000 ms, ten minutes, and then let go.
  setTimeout(() => URL.revokeObjectURL(href), KEEP_DOCUMENT_MS);
}
