/*
 * Checks which badges, values and buttons a cell shows for different inputs. Each case adds its
 * inputs to a common base, renders once and compares the visible texts.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { LoadCenterBreakerGridCellComponent } from './load-center-breaker-grid-cell.component';

describe('a cell of the panel', () => {
  // Each entry holds a name, the inputs that differ from the base, and the expected texts.
  it.each<[string, object, string[]]>([
    ['shows no current of 0', { secondaryPosition: -1 }, ['7', 'Normal']],
    [
      'shows both poles',
      { secondaryPosition: 9, currentOne: 12.5, currentTwo: 0.25 },
      ['7', '9', 'Normal', '12.5A', '0.25A'],
    ],
    ['of the secondary type has no status', { displayType: 'secondary' }, ['7']],
    [
      'of the secondary type has one beside a current',
      { displayType: 'secondary', currentOne: 3.2 },
      ['7', 'Normal', '3.2A'],
    ],
    ['offers to expand when it can', { expandable: true }, ['7', 'Normal', 'EXPAND']],
  ])('%s', (_, inputs, texts) => {
    TestBed.configureTestingModule({ providers: [provideTranslateService()] });
    const fixture = TestBed.createComponent(LoadCenterBreakerGridCellComponent);
    // The case's inputs are spread last, so they win over position 7 and the status Normal.
    for (const [name, value] of Object.entries({ primaryPosition: 7, status: 'Normal', ...inputs })) {
      fixture.componentRef.setInput(name, value);
    }
    fixture.detectChanges();
    // One query for all three kinds returns them in document order, so the order on the card is
    // tested too.
    const shown: Element[] = [...fixture.nativeElement.querySelectorAll('.badge, .value, ion-button')];
    expect(shown.map(({ textContent }) => textContent?.trim())).toEqual(texts);
  });
});
