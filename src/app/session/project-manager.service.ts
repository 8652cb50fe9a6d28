import { inject, Injectable, signal } from '@angular/core';
import { Subject } from 'rxjs';
import { buildSettings } from '../../environments/build';
import { ProjectAppId } from '../account/models/project-app-id';
import { HarlundDomainType } from '../core/util/domains';
import { getLoggerForName } from '../core/util/logging';
import { sanitizeEnumValue } from '../core/util/values';
import { BaseUrlManagerService } from './connection/base-url-manager.service';

const logger = getLoggerForName('ProjectManagerService');

export interface ProjectInfo {
  title: string;
  /** Key of the text on the button that follows an accepted invitation. */
  invitationAcceptedBtnTitle?: string;
  url?: string;
}

/** Knows for which of the maker's apps the person is signing up or was invited; this one unless a flow says otherwise. */
@Injectable({ providedIn: 'root' })
export class ProjectManagerService {
  private readonly baseUrlManager = inject(BaseUrlManagerService);
  private readonly appId = signal(ProjectAppId.VANTRA_SMART);
  private readonly changes = new Subject<ProjectAppId>();

  /** The addresses are those of the cloud that was selected when the app started. */
  private readonly projects: Record<ProjectAppId, ProjectInfo> = {
    [ProjectAppId.VANTRA_SMART]: { title: 'My Harlund' },
    [ProjectAppId.ZELMORIN]: {
      title: 'Zelmorin QPX',
      invitationAcceptedBtnTitle: 'LEARN_MORE',
      url: buildSettings.projects.roomControlUrl,
    },
    [ProjectAppId.NEXARA]: {
      title: 'Nexara',
      invitationAcceptedBtnTitle: 'GET_STARTED',
      url: this.returnPrefixedProjectUrl('', buildSettings.projects.nexaraHost, false),
    },
    [ProjectAppId.HCS]: {
      title: 'HCS',
      invitationAcceptedBtnTitle: 'GET_STARTED',
      url: this.returnPrefixedProjectUrl('hcs', buildSettings.projects.makerDomain),
    },
  };

  readonly appIdChanged = this.changes.asObservable();

  get currentAppId(): ProjectAppId {
    return this.appId();
  }

  /** Whatever is no app id stands for this app. */
  set currentAppId(value: unknown) {
    const appId = sanitizeEnumValue(ProjectAppId, value, ProjectAppId.VANTRA_SMART);
    if (appId === this.appId()) return;
    logger.info('set currentAppId = ', appId);
    this.appId.set(appId);
    this.changes.next(appId);
  }

  get projectInfo(): ProjectInfo {
    return this.projects[this.currentAppId];
  }

  get isMyHarlund(): boolean {
    return this.currentAppId === ProjectAppId.VANTRA_SMART;
  }

  defaultProject(): void {
    this.currentAppId = ProjectAppId.VANTRA_SMART;
  }

  /** The host's address for the selected cloud: "https://hcsqa.host" for the prefix "hcs", "https://hcs.host" in production. */
  returnPrefixedProjectUrl(prefix: string, host: string, dotAlways = true): string {
    const cloud = this.baseUrlManager.selectedCloudType;
    const isProduction = cloud === HarlundDomainType.PROD;
    const label = prefix + (isProduction ? '' : cloud.toLowerCase());
    const url = `https://${label}${dotAlways || !isProduction ? '.' : ''}${host}`;
    logger.debug('project address: ', url);
    return url;
  }
}
