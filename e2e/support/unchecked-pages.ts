/*
 * Fails an otherwise passed full run when a page file under src/app appears in no test's
 * annotations. The suite kept at the start is read at the end, once its tests carry results and
 * annotations. Their descriptions are compared as text with paths such as src/app/…/x.page.ts.
 */
import { readdirSync } from 'node:fs';
import { resolve } from 'node:path';
import type { FullConfig, FullResult, Reporter, Suite } from '@playwright/test/reporter';

const filesBelow = (folder: string, ending: string) =>
  readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter((name) => name.endsWith(ending))
    .map((name) => `${folder}/${name}`);

const excused = [
  // Shows components without their inputs, and so without their names.
  'src/app/developer/pages/component-roster/component-roster.page.ts',
  // A spinner that leaves by itself.
  'src/app/shell/pages/splash-screen/splash-screen.page.ts',
];

/** Fails a run of all journeys in which some page never came under `expectAccessible`. */
export default class UncheckedPages implements Reporter {
  private journeys!: Suite;

  onBegin(_: FullConfig, journeys: Suite): void {
    this.journeys = journeys;
  }

  async onEnd({ status }: FullResult): Promise<{ status: 'failed' } | undefined> {
    const tests = this.journeys.allTests();
    const ran = new Set(tests.filter(({ results }) => results.length).map(({ location }) => location.file));
    // A run that failed, or that left out some spec file, proves nothing about missing checks, so
    // it keeps its own status. Test locations are absolute, hence the resolve.
    if (status !== 'passed' || filesBelow('e2e', '.spec.ts').some((file) => !ran.has(resolve(file)))) return;
    const checked = new Set(tests.flatMap(({ annotations }) => annotations.map(({ description }) => description)));
    const unchecked = filesBelow('src/app', '.page.ts').filter((file) => !checked.has(file) && !excused.includes(file));
    if (!unchecked.length) return;
    console.error(`No journey checks these pages; add them to e2e/accessibility.spec.ts:\n${unchecked.join('\n')}`);
    return { status: 'failed' };
  }

  /**
   * With false, Playwright may add a terminal reporter of its own.
   */
  printsToStdio = () => false;
}
