/*
 * Joins the local constants with the local cloud's addresses, as a web app.
 */
import { BuildEnvironment, localBuild } from './build-environment';
import { BuildSettings, localSettings } from './build-settings';

export const buildEnvironment: BuildEnvironment = { ...localBuild, webapp: true };
export const buildSettings: BuildSettings = localSettings;
