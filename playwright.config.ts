import { availableParallelism } from 'node:os';
import { defineConfig } from '@playwright/test';
import { findChromium } from './tools/chromium.mjs';

export default defineConfig({
  testDir: 'e2e',
  testIgnore: 'e2e/webkit/**',
  outputDir: 'test-results',
  fullyParallel: true,
  // Each has a browser and a local cloud.
  workers: Math.min(6, Math.ceil(availableParallelism() * 0.75)),
  // At a desk an unsteady journey fails, so that it gets mended. The check before landing tries twice and names it as flaky.
  retries: process.env['CI'] ? 1 : 0,
  // For the slowest machine: what works ends long before.
  timeout: 240_000,
  expect: { timeout: 30_000 },
  reporter: [['list'], ['json', { outputFile: 'reports/journeys.json' }], ['./e2e/support/unchecked-pages.ts']],
  use: {
    launchOptions: { executablePath: findChromium(), args: ['--no-sandbox'] },
    viewport: { width: 390, height: 844 },
    locale: 'en-US',
    timezoneId: 'America/New_York',
    screenshot: 'only-on-failure',
  },
});
