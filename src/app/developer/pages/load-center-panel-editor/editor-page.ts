import { Directive, inject, input } from '@angular/core';
import { LoadCenterManagerService } from '../../../load-center/services/load-center-manager.service';
import { AppSessionService } from '../../../session/app-session.service';
import { pageLoad } from '../../../ui/pages/page-load';

export const editorPath = '/development/load-center-panel-editor';

/** A page of the editor whose address names a panel. It loads the panel and its breakers at each entry. */
@Directive()
export abstract class EditorPage {
  protected readonly session = inject(AppSessionService);
  protected readonly loadCenter = inject(LoadCenterManagerService);
  protected readonly load = pageLoad();

  readonly panelId = input('');

  protected readonly getPanel = () => this.session.residentialBreakerPanels.get(this.panelId());

  protected get panelPath(): string {
    return `${editorPath}/panels/${encodeURIComponent(this.panelId())}`;
  }

  ionViewWillEnter(): Promise<void> {
    return this.load.run(() => this.loadCenter.loadBreakerPanelInfoById(this.panelId()));
  }
}
