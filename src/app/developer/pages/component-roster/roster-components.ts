/*
 * Gathers the component classes that the roster page draws, from the feature folders, the shared
 * ui folder and this one. The page reads the array once, takes each class's selector for its label
 * and creates the class without inputs. The imports are static, so loading this list loads all of
 * these components with it. A new component needs both its import and its entry in the array to
 * appear.
 */
import { Type } from '@angular/core';
import { ChipRequirementComponent } from '../../../account/components/chip-requirement.component';
import { AdvancedSettingsDeviceOptionsSelectComponent } from '../../../devices/components/advanced-settings-device-options-select.component';
import { BrightnessControlsComponent } from '../../../devices/components/brightness-controls.component';
import { DeviceIconComponent } from '../../../devices/components/device-icon.component';
import { DimBarSliderComponent } from '../../../devices/components/dim-bar-slider.component';
import { DisconnectedWarningComponent } from '../../../devices/components/disconnected-warning.component';
import { FanSpeedControlsComponent } from '../../../devices/components/fan-speed-controls.component';
import { FourButtonControllerControlsComponent } from '../../../devices/components/four-button-controller-controls.component';
import { FourButtonControllerEngravingComponent } from '../../../devices/components/four-button-controller-engraving.component';
import { IconSelectorWidgetComponent } from '../../../devices/components/icon-selector-widget.component';
import { InputSettingHeaderComponent } from '../../../devices/components/input-setting-header.component';
import { IotDeviceCardComponent } from '../../../devices/components/iot-device-card.component';
import { IotRoomCardComponent } from '../../../devices/components/iot-room-card.component';
import { IotSwitchActionSelectComponent } from '../../../devices/components/iot-switch-action-select.component';
import { IotSwitchBrightnessSliderComponent } from '../../../devices/components/iot-switch-brightness-slider.component';
import { IotSwitchSettingsInfoCellComponent } from '../../../devices/components/iot-switch-settings-info-cell.component';
import { ModalMenuOptionsComponent } from '../../../devices/components/modal-menu-options.component';
import { ReviewDeviceListComponent } from '../../../devices/components/review-device-list.component';
import { DeviceEnrollmentHelpContentComponent } from '../../../enrollment/components/device-enrollment-help-content.component';
import { EnrollmentProgressSpinnerComponent } from '../../../enrollment/components/enrollment-progress-spinner.component';
import { EnrollmentWifiSettingsGraphicComponent } from '../../../enrollment/components/enrollment-wifi-settings-graphic.component';
import { IotDeviceWifiJoinProgressDisplayComponent } from '../../../enrollment/components/iot-device-wifi-join-progress-display.component';
import { UpdateDeviceCardComponent } from '../../../firmware/components/update-device-card.component';
import { RestrictedDeviceGenerationNoteComponent } from '../../../homekit/components/restricted-device-generation-note.component';
import { LoginWithAmazonButtonComponent } from '../../../integrations/components/login-with-amazon-button.component';
import { ConflictResolutionCardComponent } from '../../../load-center/components/conflict-resolution-card.component';
import { LoadCenterBreakerConsumptionGraphComponent } from '../../../load-center/components/load-center-breaker-consumption-graph.component';
import { LoadCenterBreakerGridCellComponent } from '../../../load-center/components/load-center-breaker-grid-cell.component';
import { LoadCenterBreakerGridCellSlotComponent } from '../../../load-center/components/load-center-breaker-grid-cell-slot.component';
import { LoadCenterConsumptionGraphComponent } from '../../../load-center/components/load-center-consumption-graph.component';
import { LoadCenterCostGaugeComponent } from '../../../load-center/components/load-center-cost-gauge.component';
import { LoadCenterEnergyStatisticCellComponent } from '../../../load-center/components/load-center-energy-statistic-cell.component';
import { LoadCenterFeedItemComponent } from '../../../load-center/components/load-center-feed-item.component';
import { LoadCenterPanelViewComponent } from '../../../load-center/components/load-center-panel-view.component';
import { LoadCenterVirtualBreakerSettingsComponent } from '../../../load-center/components/load-center-virtual-breaker-settings.component';
import { LoadCenterBreakerSetupComponent } from '../../../load-center-setup/components/load-center-breaker-setup.component';
import { LoadCenterEnrollmentInstallerForkCardComponent } from '../../../load-center-setup/components/load-center-enrollment-installer-fork-card.component';
import { HomeAwayComponent } from '../../../residences/components/home-away.component';
import { ResidenceOverviewComponent } from '../../../residences/components/residence-overview.component';
import { ActivityCardComponent } from '../../../scenes/components/activity-card.component';
import { SceneCardComponent } from '../../../scenes/components/scene-card.component';
import { SetTimeWidgetComponent } from '../../../scenes/components/set-time-widget.component';
import { DisconnectedOverlayComponent } from '../../../shell/components/disconnected-overlay.component';
import { NativeDeeplinkBannerComponent } from '../../../shell/components/native-deeplink-banner.component';
import { RestrictedDisplayComponent } from '../../../shell/components/restricted-display.component';
import { SideMenuHomekitComponent } from '../../../shell/components/side-menu/side-menu-homekit.component';
import { SideMenuStandardComponent } from '../../../shell/components/side-menu/side-menu-standard.component';
import { LandingTabsTourOverlayComponent } from '../../../shell/components/tab-tour/landing-tabs-tour-overlay.component';
import { LandingTabsTourOverlayContentComponent } from '../../../shell/components/tab-tour/landing-tabs-tour-overlay-content.component';
import { LandingTabsTourOverlayFooterComponent } from '../../../shell/components/tab-tour/landing-tabs-tour-overlay-footer.component';
import { LandingTabsTourOverlayFooterGridComponent } from '../../../shell/components/tab-tour/landing-tabs-tour-overlay-footer-grid.component';
import { LandingTabsTourOverlayFooterTabHighlightComponent } from '../../../shell/components/tab-tour/landing-tabs-tour-overlay-footer-tab-highlight.component';
import { SupportContactCardComponent } from '../../../support/components/support-contact-card.component';
import { CustomBackButtonComponent } from '../../../ui/back/custom-back-button.component';
import { CustomBackButtonDisplayComponent } from '../../../ui/back/custom-back-button-display.component';
import { HarlundLogoComponent } from '../../../ui/brand/harlund-logo.component';
import { ButtonProgressBarPlaceholderComponent } from '../../../ui/components/button-progress-bar-placeholder.component';
import { CloseIconComponent } from '../../../ui/components/close-icon.component';
import { CommonSquareButtonComponent } from '../../../ui/components/common-square-button.component';
import { ContentOverflowGradientComponent } from '../../../ui/components/content-overflow-gradient.component';
import { EmptyListCardComponent } from '../../../ui/components/empty-list-card.component';
import { EmptyListCardContentComponent } from '../../../ui/components/empty-list-card-content.component';
import { EnrollmentCloseButtonComponent } from '../../../ui/components/enrollment-close-button.component';
import { ExpandableComponent } from '../../../ui/components/expandable.component';
import { FlexImageComponent } from '../../../ui/components/flex-image.component';
import { FlexOverlayComponent } from '../../../ui/components/flex-overlay.component';
import { FooterFixedButtonsComponent } from '../../../ui/components/footer-fixed-buttons.component';
import { IconComponent } from '../../../ui/components/icon.component';
import { IconPickerGridComponent } from '../../../ui/components/icon-picker-grid.component';
import { IllustrationComponent } from '../../../ui/components/illustration.component';
import { InputStackedLabelComponent } from '../../../ui/components/input-stacked-label.component';
import { OnOffToggleComponent } from '../../../ui/components/on-off-toggle.component';
import { OrBreakComponent } from '../../../ui/components/or-break.component';
import { SectionHeaderComponent } from '../../../ui/components/section-header.component';
import { TransparentOutlineButtonComponent } from '../../../ui/components/transparent-outline-button.component';
import { MarketingMastheadComponent } from '../../../web/components/marketing-masthead.component';
import { MarketingPagesFooterComponent } from '../../../web/components/marketing-pages-footer.component';
import { WebFooterComponent } from '../../../web/components/web-footer.component';
import { WebHeaderComponent } from '../../../web/components/web-header.component';
import { PrivacyPolicyComponent } from '../../../web/pages/privacy/privacy-policy.component';
import { ActivityRadioSelectListComponent } from './activity-radio-select-list.component';
import { AdvancedSettingsRangeSliderComponent } from './advanced-settings-range-slider.component';
import { CommonRoundButtonComponent } from './common-round-button.component';
import { ConnectionsShortcutListComponent } from './connections-shortcut-list.component';

/**
 * The order here is the order on the page. An entry must be a component that can be created with
 * no input set: one with a required input would throw on reading it. Type<unknown> says nothing of
 * inputs, so the compiler will not catch that. A class listed twice gives two entries the same
 * label, which is the key the page tracks them by. Everything listed is created together when the
 * page is drawn, so work done in a component's constructor runs then, with the services it
 * injects. Renaming a selector changes the label and may change the box's height.
 */
export const rosterComponents: Type<unknown>[] = [
  ActivityCardComponent,
  ActivityRadioSelectListComponent,
  AdvancedSettingsDeviceOptionsSelectComponent,
  AdvancedSettingsRangeSliderComponent,
  BrightnessControlsComponent,
  ButtonProgressBarPlaceholderComponent,
  ChipRequirementComponent,
  CloseIconComponent,
  CommonRoundButtonComponent,
  CommonSquareButtonComponent,
  ConflictResolutionCardComponent,
  ConnectionsShortcutListComponent,
  ContentOverflowGradientComponent,
  CustomBackButtonComponent,
  CustomBackButtonDisplayComponent,
  DeviceEnrollmentHelpContentComponent,
  DeviceIconComponent,
  DimBarSliderComponent,
  DisconnectedOverlayComponent,
  DisconnectedWarningComponent,
  EmptyListCardComponent,
  EmptyListCardContentComponent,
  EnrollmentCloseButtonComponent,
  EnrollmentProgressSpinnerComponent,
  EnrollmentWifiSettingsGraphicComponent,
  ExpandableComponent,
  FanSpeedControlsComponent,
  FlexImageComponent,
  FlexOverlayComponent,
  FooterFixedButtonsComponent,
  FourButtonControllerControlsComponent,
  FourButtonControllerEngravingComponent,
  HomeAwayComponent,
  IconComponent,
  IconPickerGridComponent,
  IconSelectorWidgetComponent,
  IllustrationComponent,
  InputSettingHeaderComponent,
  InputStackedLabelComponent,
  IotDeviceCardComponent,
  IotDeviceWifiJoinProgressDisplayComponent,
  IotRoomCardComponent,
  IotSwitchActionSelectComponent,
  IotSwitchBrightnessSliderComponent,
  IotSwitchSettingsInfoCellComponent,
  LandingTabsTourOverlayComponent,
  LandingTabsTourOverlayContentComponent,
  LandingTabsTourOverlayFooterComponent,
  LandingTabsTourOverlayFooterGridComponent,
  LandingTabsTourOverlayFooterTabHighlightComponent,
  HarlundLogoComponent,
  LoadCenterBreakerConsumptionGraphComponent,
  LoadCenterBreakerGridCellComponent,
  LoadCenterBreakerGridCellSlotComponent,
  LoadCenterBreakerSetupComponent,
  LoadCenterConsumptionGraphComponent,
  LoadCenterCostGaugeComponent,
  LoadCenterEnergyStatisticCellComponent,
  LoadCenterEnrollmentInstallerForkCardComponent,
  LoadCenterFeedItemComponent,
  LoadCenterPanelViewComponent,
  LoadCenterVirtualBreakerSettingsComponent,
  LoginWithAmazonButtonComponent,
  MarketingMastheadComponent,
  MarketingPagesFooterComponent,
  ModalMenuOptionsComponent,
  NativeDeeplinkBannerComponent,
  OnOffToggleComponent,
  OrBreakComponent,
  PrivacyPolicyComponent,
  ResidenceOverviewComponent,
  RestrictedDeviceGenerationNoteComponent,
  RestrictedDisplayComponent,
  ReviewDeviceListComponent,
  SceneCardComponent,
  SectionHeaderComponent,
  SetTimeWidgetComponent,
  SideMenuHomekitComponent,
  SideMenuStandardComponent,
  SupportContactCardComponent,
  TransparentOutlineButtonComponent,
  UpdateDeviceCardComponent,
  WebFooterComponent,
  WebHeaderComponent,
];
