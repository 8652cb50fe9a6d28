import { defineConfig } from '@playwright/test';
import journeys from '../../playwright.config.ts';

/** A few journeys in the engine that every iPhone has. `npm run e2e -- --config e2e/webkit` runs them alone. */
export default defineConfig({
  ...journeys,
  testDir: '.',
  testIgnore: [],
  outputDir: '../../test-results/webkit',
  workers: 1,
  reporter: [['list'], ['json', { outputFile: '../../reports/webkit.json' }]],
});
