/*
 * Guides the person to the phone's Wi-Fi settings and waits for a direct connection to the device.
 * The state machine service holds the progress, and the texts and buttons are derived from it, so
 * the same three buttons change their meaning between start, missing permission and failure. A
 * connected device is checked against the running flow before the wizard goes to
 * 'select-wifi-network'. The state machine is reset on entry and cancelled on leaving, so no visit
 * inherits the state of an earlier one.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { PermissionsPrimingService } from '../../../../core/permissions/permissions-priming.service';
import { openExternal } from '../../../../core/platform/open-external';
import { assertPromise, getErrorCode } from '../../../../core/util/errors';
import { WifiDirectConnectionStateMachineService } from '../../../../device-link/wifi/wifi-direct-connection-state-machine.service';
import { WizardPageComponent } from '../../../../ui/components/wizard-page.component';
import { AppTranslationManagerService } from '../../../../ui/language/app-translation-manager.service';
import { pageAction } from '../../../../ui/pages/page-action';
import { LeaveSetupButtonComponent } from '../../../components/leave-setup-button.component';
import { OpenWifiSettingsViewComponent } from '../../../components/open-wifi-settings-view.component';
import {
  OTHER_DEVICE,
  VantraSmartCompositeEnrollmentApiService,
} from '../../../services/composite-enrollment-api.service';
import { VantraSmartEnrollmentWizardUtilityService } from '../../../services/enrollment-wizard-utility.service';
import { VantraSmartEnrollmentContextService } from '../../../services/vantra-smart-enrollment-context.service';

/**
 * Travels through the state machine as an error: connect passes it to cancelWithError, and
 * explainsPermission finds it again in progressError. Both ends have to use the same value.
 */
const LOCAL_NETWORK_SERVICES_PERMISSION = 'LOCAL_NETWORK_SERVICES_PERMISSION';

/** Sends the person to the phone's settings to join the device's access point, and waits until the device answers. */
@Component({
  selector: 'app-vantra-smart-enrollment-open-wifi-settings',
  template: `
    <app-wizard-page
      backRoute="/enrollment/vantra-smart/preflight-check"
      [heading]="'CONNECT_TO_YOUR_DEVICE_TITLE' | translate"
      [confirmText]="confirmKey() | translate"
      [alternativeText]="
        explainsPermission() && connection.showCancelOptions ? ('GO_TO_MY_WIFI_SETTINGS' | translate) : ''
      "
      [cancelText]="(explainsPermission() ? 'LEARN_MORE' : 'CONTACT_SUPPORT_SHORT') | translate"
      [withoutCancel]="!connection.isErrorStateActive"
      (confirm)="didFail() ? wizard.navigateBackToStartOfFlow() : onTriggerDirectConnectionProcess()"
      (alternative)="onTriggerDirectConnectionProcess()"
      (cancel)="didFail() ? wizard.navigateToSupportContactInfo() : onLearnMore()"
    >
      <ion-buttons appLeaveSetup />
      <app-open-wifi-settings-view
        [state]="connection.state"
        [showCancelOptions]="connection.showCancelOptions"
        [explainsPermission]="explainsPermission()"
        [productType]="context.targetModelTypeFriendlyName | translate"
      />
    </app-wizard-page>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [LeaveSetupButtonComponent, OpenWifiSettingsViewComponent, TranslatePipe, WizardPageComponent],
})
export class VantraSmartEnrollmentOpenWifiSettingsPage {
  protected readonly wizard = inject(VantraSmartEnrollmentWizardUtilityService);
  protected readonly context = inject(VantraSmartEnrollmentContextService);
  protected readonly connection = inject(WifiDirectConnectionStateMachineService);
  private readonly api = inject(VantraSmartCompositeEnrollmentApiService);
  private readonly permissions = inject(PermissionsPrimingService);
  private readonly translations = inject(AppTranslationManagerService);
  private readonly wait = pageAction({ endsWithPage: true });

  protected readonly explainsPermission = computed(
    () => this.connection.progressError === LOCAL_NETWORK_SERVICES_PERMISSION,
  );
  /**
   * A missing permission also counts as an error for the state machine, but it calls for an
   * explanation and not for a restart, so it is taken out here.
   */
  protected readonly didFail = computed(() => this.connection.isErrorStateActive && !this.explainsPermission());
  /**
   * The permission is tested first, for the same reason. While the wait is running and the cancel
   * options are not yet shown, the text is empty.
   */
  protected readonly confirmKey = computed(() => {
    if (this.explainsPermission()) return 'GOT_IT_GOTO_WIFI_SETTINGS';
    if (this.didFail()) return 'RESTART_SETUP';
    return this.connection.isInitialStateActive || this.connection.showCancelOptions ? 'GO_TO_MY_WIFI_SETTINGS' : '';
  });

  ionViewWillEnter(): void {
    this.connection.reset();
  }

  ionViewDidLeave(): void {
    // Ends a wait that is still going on, which would otherwise outlive the page in the shared
    // service.
    this.connection.resetAndCancelProcess();
  }

  protected onTriggerDirectConnectionProcess(): Promise<unknown> {
    // A tap during the wait opens the settings again and leaves the running wait alone, so there
    // are never two waits from repeated taps.
    if (this.connection.isWaitingForDirectConnection) return this.connection.openWifiSettingsDynamic();
    return this.wait.run((left) => this.connect(left), {
      failed: (error) => {
        // Most failures are shown on this page through the state machine's error state. Being
        // connected to a different device is handled by the wizard instead.
        if (getErrorCode(error) !== OTHER_DEVICE) return this.connection.cancelWithError(error);
        // Clears the waiting state before the wizard takes over, so that the page is ready for a
        // new attempt if the person remains on it.
        this.connection.reset();
        return this.wizard.handleConnectionError(error);
      },
    });
  }

  protected onLearnMore(): Promise<unknown> {
    return openExternal(this.translations.dynamicZenDeskDictionary.enrollmentWifiSettingsInfo);
  }

  private async connect(left: AbortSignal): Promise<unknown> {
    // The first tap without the permission stops here and shows the explanation. The second finds
    // explainsPermission true, skips the question and opens the settings, so a permission that
    // stays missing cannot trap the person in the explanation.
    if (!this.explainsPermission() && (await this.permissions.needsLocalNetworkServicesPermission())) {
      return this.connection.cancelWithError(LOCAL_NETWORK_SERVICES_PERMISSION);
    }
    // Not waited for: a phone may answer only when the person is back, and the wait has to see that return.
    void this.connection.openWifiSettingsDynamic();
    // The optional call gives undefined for a target that has no such method. The inner await gets
    // the answer, and assertPromise judges it before anything else is asked of the device.
    await assertPromise(await this.api.target.waitForDirectConnection?.(), false);
    // Comes after the wait, as there has to be a connection to check, and before the navigation,
    // so that a rejection keeps the person from choosing a network for the wrong device.
    await this.api.expectDeviceOfFlow();
    // A connection that arrives after the person has left yields false and does not move the
    // wizard.
    return !left.aborted && this.wizard.navigateTo('select-wifi-network');
  }
}
