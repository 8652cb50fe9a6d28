import { BuildEnvironment, phoneBuild } from './build-environment';
import { BuildSettings } from './build-settings';
import { localClouds } from './clouds';

export const buildEnvironment: BuildEnvironment = { ...phoneBuild, production: false, webapp: false };
export const buildSettings: BuildSettings = { cloudBaseUrls: localClouds };
