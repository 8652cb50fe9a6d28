import { BuildEnvironment, phoneBuild } from './build-environment';
import { BuildSettings } from './build-settings';
import { makerClouds } from './clouds';

export const buildEnvironment: BuildEnvironment = { ...phoneBuild, production: true, webapp: false };
export const buildSettings: BuildSettings = { cloudBaseUrls: makerClouds };
