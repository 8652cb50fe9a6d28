import { ChangeDetectionStrategy, Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { ProjectAppId } from '../../../account/models/project-app-id';
import { PageHeaderComponent } from '../../../ui/components/page-header.component';
import { SectionHeaderComponent } from '../../../ui/components/section-header.component';
import { DevPageLink, DevPageLinksComponent } from '../../components/dev-page-links.component';

function forEveryApp(title: string, path: string): DevPageLink[] {
  return Object.values(ProjectAppId).map((id) => ({ title: `${title} - ${id}`, routerLink: `${path}?appId=${id}` }));
}

/** Shortcuts to pages that people otherwise reach from a mail or in the middle of a wizard. */
@Component({
  selector: 'app-dev-pages',
  template: `
    <ion-header heading="Development Pages" backRoute="/development/dashboard" />
    <ion-content>
      <div class="page">
        <app-section-header label="You Can Bring a Dev To Pages, But You Can't Make 'Em Code" />
        <app-dev-page-links [links]="devPages" />
      </div>
    </ion-content>
  `,
  styleUrl: '../../developer-page.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DevPageLinksComponent, IonContent, PageHeaderComponent, SectionHeaderComponent],
})
export class DevPagesPage {
  protected readonly devPages: DevPageLink[] = [
    { title: 'Password Reset', routerLink: '/reset' },
    { title: 'Registration Successful', routerLink: '/registration-successful' },
    { title: 'Open Source', routerLink: '/opensource' },
    { title: 'Third Party', routerLink: '/thirdparty' },
    { title: 'Works With My Harlund (WWMH) - Contact Form', routerLink: '/wwmh' },
    { title: 'Enrollment - Vantra Smart - Choose an Icon', routerLink: '/enrollment/vantra-smart/select-device-icon' },
    { title: 'Load Center Wi-fi Fork', routerLink: '/enrollment/load-center/wifi-ethernet-fork' },
    ...forEveryApp('Registration', '/registration'),
    ...forEveryApp('Accept Invitation', '/accept-invitation'),
  ];
}
