/*
 * Renders the standard menu with chosen inputs and compares the texts of its entries, in order,
 * with an expected list. No translations are provided, so the translate pipe returns the keys and
 * the expectations can name them.
 */
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { provideIonicAngular } from '@ionic/angular';
import { provideTranslateService } from '@ngx-translate/core';
import { HarlundDomainType } from '../../../core/util/domains';
import { SideMenuStandardComponent } from './side-menu-standard.component';

describe('SideMenuStandardComponent', () => {
  // Runs of white space shrink to one blank, so a row with a badge reads 'SYSTEM_UPDATES 3'
  // however the template breaks its lines.
  const rowsOf = (menu: HTMLElement) =>
    [...menu.querySelectorAll('ion-content ion-item, ion-content ion-button')].map((row) =>
      row.textContent!.replace(/\s+/g, ' ').trim(),
    );
  const always = [
    'INTEGRATIONS',
    'SYSTEM_UPDATES',
    'RESIDENCES',
    'USERS',
    'SUPPORT',
    'LOAD_CENTER_UTILITY',
    'SETTINGS',
    'LOGOUT',
  ];
  const show = async (inputs: Record<string, unknown>) => {
    TestBed.configureTestingModule({
      providers: [provideIonicAngular({ animated: false }), provideTranslateService(), provideRouter([])],
    });
    const fixture = TestBed.createComponent(SideMenuStandardComponent);
    // Signal inputs can't be assigned from outside; setInput sets them by name and marks the view
    // for checking, which whenStable then waits for.
    for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
    await fixture.whenStable();
    return fixture;
  };

  // A count of 3 alone leaves the list unchanged; only together with hasUpdatableDevices does it
  // appear behind SYSTEM_UPDATES.
  it.each([
    ['with nothing set', {}, always],
    ['a count that is not to be shown', { updatableDeviceCount: 3 }, always],
    [
      'updates',
      { hasUpdatableDevices: true, updatableDeviceCount: 3 },
      always.map((row) => (row === 'SYSTEM_UPDATES' ? 'SYSTEM_UPDATES 3' : row)),
    ],
    [
      'an installer at a job',
      { currentOrganizationExists: true, targetTotalPoints: 250, orgName: 'Bright Electric', isInstall: true },
      ['250', 'Bright Electric', ...always, 'FINISH_JOB'],
    ],
    ['a developer', { isDevelopment: true, showLogSendButton: true }, [...always, 'SEND_LOG_FILES', 'Development']],
  ])('rows for %s', async (_, inputs, rows) => {
    expect(rowsOf((await show(inputs)).nativeElement)).toEqual(rows);
  });

  it('names the cloud only when it is not the usual one', async () => {
    const fixture = await show({ selectedCloud: HarlundDomainType.QA });
    expect(fixture.nativeElement.textContent).not.toContain('Selected Cloud');
    // Nothing else changes between the two checks: the cloud was QA from the start, but
    // hasProdSelected is true by default and kept its name hidden.
    fixture.componentRef.setInput('hasProdSelected', false);
    await fixture.whenStable();
    expect(fixture.nativeElement.textContent).toContain('Selected Cloud: QA');
  });
});
