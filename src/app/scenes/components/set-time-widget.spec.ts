/*
 * Checks which number, type and text result when a type is chosen or the slider is moved. The
 * widget is rendered with the English texts, while two signals play the holder: they feed its
 * inputs and take back what its outputs report. Ionic's controls are not operated; their events
 * are dispatched by hand with the value in `detail`.
 */
import { inputBinding, outputBinding, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideIonicAngular } from '@ionic/angular';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import english from '../../../assets/i18n/en-us.json';
import { clockTime } from '../models/schedule-time';
import { SetTimeWidgetComponent } from './set-time-widget.component';

const morning = clockTime(6, 30).getTime();
/**
 * Made before the clock is faked, so the comparison relies on `clockTime` giving the same moment
 * for 12:00 whatever the day.
 */
const noon = clockTime(12, 0).getTime();
/**
 * Shared by the tests; `edit` sets both anew before it creates a widget.
 */
const time = signal(0);
const timeType = signal('');

/** A widget whose page keeps what it reports, as the pages with editors do. */
async function edit(startTime: number, startType: string) {
  time.set(startTime);
  timeType.set(startType);
  TestBed.configureTestingModule({ providers: [provideIonicAngular({ animated: false }), provideTranslateService()] });
  TestBed.inject(TranslateService).setTranslation('en', english);
  TestBed.inject(TranslateService).use('en');
  const fixture = TestBed.createComponent(SetTimeWidgetComponent, {
    bindings: [
      inputBinding('time', time),
      inputBinding('timeType', timeType),
      outputBinding<number>('timeChange', (value) => time.set(value)),
      outputBinding<string>('timeTypeChange', (value) => timeType.set(value)),
    ],
  });
  // The widget must have remembered its first values before an event changes them.
  await fixture.whenStable();
  // Waits after each event, so that the next one meets a widget already rendered with the values
  // written back.
  const tell = async (selector: string, event: string, value: unknown) => {
    fixture.nativeElement.querySelector(selector).dispatchEvent(new CustomEvent(event, { detail: { value } }));
    await fixture.whenStable();
  };
  return { text: () => fixture.nativeElement.textContent, tell };
}

// Only `Date` is faked, so real timers go on running while a test waits for the fixture.
beforeEach(() => vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 5, 1, 12, 0) }));
afterEach(() => vi.useRealTimers());

it.each([
  ['a clock time becomes the event itself', morning, 'ABSOLUTE', ['SUNRISE'], 0, 'At Sunrise'],
  ['the first clock time comes back', morning, 'ABSOLUTE', ['SUNRISE', 'ABSOLUTE'], morning, '6:30 AM'],
  ['an offset holds for the other event', -30, 'SUNSET', ['SUNRISE'], -30, '30 minutes before Sunrise'],
  ['an offset becomes the present time', -30, 'SUNSET', ['ABSOLUTE'], noon, '12:00 PM'],
])('%s', async (_, startTime, startType, choices, result, text) => {
  const widget = await edit(startTime, startType);
  for (const type of choices) await widget.tell('ion-segment', 'ionChange', type);
  expect([time(), timeType()]).toEqual([result, choices.at(-1)]);
  expect(widget.text()).toContain(text);
});

it('reports the offset that the slider is moved to', async () => {
  const widget = await edit(0, 'SUNSET');
  await widget.tell('ion-range', 'ionInput', 45);
  expect(time()).toBe(45);
  expect(widget.text()).toContain('45 minutes after Sunset');
});
