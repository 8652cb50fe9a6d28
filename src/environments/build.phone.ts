/*
 * Joins the phone's constants with the maker's own addresses, for production.
 */
import { BuildEnvironment, phoneBuild } from './build-environment';
import { BuildSettings, makerSettings } from './build-settings';

export const buildEnvironment: BuildEnvironment = { ...phoneBuild, production: true, webapp: false };
export const buildSettings: BuildSettings = makerSettings;
