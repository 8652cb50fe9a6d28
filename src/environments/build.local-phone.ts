/*
 * Joins the phone's constants with the local cloud's addresses, with production switched off.
 */
import { BuildEnvironment, phoneBuild } from './build-environment';
import { BuildSettings, localSettings } from './build-settings';

export const buildEnvironment: BuildEnvironment = { ...phoneBuild, production: false, webapp: false };
export const buildSettings: BuildSettings = localSettings;
