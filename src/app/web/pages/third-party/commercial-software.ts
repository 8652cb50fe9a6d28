/** The outside services that the app calls, and the closed components that the phone apps link. English throughout. */
export const commercialSoftware = [
  {
    name: 'Apple HomeKit and Apple Push Notification service',
    notice: '© Apple Inc. Used under the Apple Developer Program License Agreement.',
    url: 'https://developer.apple.com/support/terms/',
  },
  {
    name: 'Login with Amazon',
    notice: '© Amazon.com, Inc. or its affiliates.',
    url: 'https://developer.amazon.com/support/legal/da',
  },
  { name: 'Firebase Cloud Messaging', notice: '© Google LLC.', url: 'https://firebase.google.com/terms' },
  {
    name: 'Google Maps Platform (Maps and Places)',
    notice: '© Google LLC.',
    url: 'https://cloud.google.com/maps-platform/terms',
  },
  { name: 'Google reCAPTCHA', notice: '© Google LLC.', url: 'https://cloud.google.com/terms' },
  { name: 'Google Docs Viewer', notice: '© Google LLC.', url: 'https://policies.google.com/terms' },
  {
    name: 'Google ML Kit (barcode scanning and code scanner)',
    notice: '© Google LLC.',
    url: 'https://developers.google.com/ml-kit/terms',
  },
  {
    name: 'Google Play services (location)',
    notice: '© Google LLC. Used under the Android Software Development Kit License.',
    url: 'https://developer.android.com/studio/terms',
  },
];
