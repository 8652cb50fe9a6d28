import { BuildEnvironment, phoneBuild } from './build-environment';
import { BuildSettings } from './build-settings';
import { localClouds } from './clouds';

export const buildEnvironment: BuildEnvironment = { ...phoneBuild, production: false, webapp: true };
export const buildSettings: BuildSettings = { cloudBaseUrls: localClouds };
