export const makerClouds = {
  DEV: 'https://dev.harlund.example',
  QA: 'https://qa.harlund.example',
  PROD: 'https://cloud.harlund.example',
};

/** The local cloud answers under three names on the port that also serves the app. */
const port = globalThis.location?.port || '8100';
export const localClouds = {
  DEV: `http://dev.localhost:${port}`,
  QA: `http://qa.localhost:${port}`,
  PROD: `http://localhost:${port}`,
};
