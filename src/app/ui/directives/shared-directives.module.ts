/*
 * Bundles ten standalone directives, so that whatever imports this one module can use all their
 * selectors in its templates.
 */
import { NgModule } from '@angular/core';
import { IotSwitchModalTriggerDirective } from '../modals/iot-switch-modal-trigger.directive';
import { CustomBackListenerDirective } from '../navigation/custom-back-listener.directive';
import { CustomBackTriggerDirective } from '../navigation/custom-back-trigger.directive';
import { LandingTabsAddButtonDirective } from '../navigation/landing-tabs-add-button.directive';
import { SecretButtonDirective } from '../navigation/secret-button.directive';
import { BlurOnEnterKeyDirective } from './blur-on-enter-key.directive';
import { FooterStateChangeTriggerDirective } from './footer-state-change-trigger.directive';
import { HrefDirective } from './href.directive';
import { ModelDebounceDirective } from './model-debounce.directive';
import { TouchEventListenerDirective } from './touch-event-listener.directive';

/**
 * Serves as both imports and exports, and a new directive needs adding only here. Importing alone
 * would not make a directive usable for those who import the module, and Angular refuses to export
 * one that the module neither imports nor declares.
 */
const directives = [
  BlurOnEnterKeyDirective,
  CustomBackListenerDirective,
  CustomBackTriggerDirective,
  FooterStateChangeTriggerDirective,
  HrefDirective,
  IotSwitchModalTriggerDirective,
  LandingTabsAddButtonDirective,
  ModelDebounceDirective,
  SecretButtonDirective,
  TouchEventListenerDirective,
];

/** All attributes that several features put on their elements. */
@NgModule({ imports: directives, exports: directives })
export class SharedDirectivesModule {}
