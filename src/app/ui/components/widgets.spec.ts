/*
 * Tests widgets from the outside: they are bound as a page would bind them, then clicked or sent
 * an Ionic event, and what they emit is compared with a list. Two pieces of state serve all tests:
 * `told` gathers the emitted values in their order, and `value` is a signal that plays the
 * holder's changing data. Each test draws first, waits until the widget is stable and then acts.
 */
import { inputBinding, outputBinding, signal, Type } from '@angular/core';
import { ComponentFixture, TestBed } from '@angular/core/testing';
import { provideIonicAngular } from '@ionic/angular';
import { provideTranslateService } from '@ngx-translate/core';
import { AdvancedSettingsDeviceOptionsSelectComponent } from '../../devices/components/advanced-settings-device-options-select.component';
import { FanSpeedControlsComponent } from '../../devices/components/fan-speed-controls.component';
import { IotDeviceCardComponent } from '../../devices/components/iot-device-card.component';
import { IotRoomCardComponent } from '../../devices/components/iot-room-card.component';
import { IotSwitchBrightnessSliderComponent } from '../../devices/components/iot-switch-brightness-slider.component';
import { HomeAwayComponent } from '../../residences/components/home-away.component';
import { ResidenceOccupancyStatus } from '../../residences/models/residence-occupancy-status';
import { IconPickerGridComponent } from './icon-picker-grid.component';
import { InputStackedLabelComponent } from './input-stacked-label.component';
import { OnOffToggleComponent } from './on-off-toggle.component';

const told: unknown[] = [];
const value = signal<any>(undefined);

beforeEach(() => {
  // Emptied in place, as the array is shared by all tests and the output bindings push into it.
  told.length = 0;
  // No translations are provided, so a translated text comes out as its key, such as `CONNECTED`.
  TestBed.configureTestingModule({ providers: [provideIonicAngular({ animated: false }), provideTranslateService()] });
});

type Inputs = Record<string, unknown>;

/** Draws a widget as a page binds it; what it emits is kept in `told`. */
async function show(type: Type<unknown>, inputs: Inputs, outputs: string[]): Promise<ComponentFixture<unknown>> {
  // A function among the inputs, such as the signal `value`, is called inside the binding, so a
  // later `value.set` reaches the widget; other inputs stay constant. An output without a value is
  // kept under its own name, which is how 'more' gets into `told`, while a false would stay false.
  const fixture = TestBed.createComponent(type, {
    bindings: [
      ...Object.entries(inputs).map(([name, bound]) =>
        inputBinding(name, () => (typeof bound === 'function' ? bound() : bound)),
      ),
      ...outputs.map((name) => outputBinding(name, (event) => told.push(event ?? name))),
    ],
  });
  await fixture.whenStable();
  return fixture;
}

const find = (fixture: ComponentFixture<unknown>, selector: string): HTMLElement =>
  fixture.nativeElement.querySelector(selector);
/**
 * Sends the event straight to the Ionic element, with the `detail` that the widget's handler
 * reads, so no real gesture is needed.
 */
const fire = (selector: string, type: string, detail: unknown) => (fixture: ComponentFixture<unknown>) =>
  find(fixture, selector).dispatchEvent(new CustomEvent(type, { detail }));

/** Two-way values: the holder's own come back to nobody, a person's exactly once. */
it.each([
  {
    type: OnOffToggleComponent,
    input: 'isOn',
    bound: [false, true, false],
    act: fire('ion-toggle', 'ionChange', { checked: true }),
    result: true,
  },
  {
    type: IotSwitchBrightnessSliderComponent,
    input: 'brightness',
    bound: [undefined, 40, 20],
    act: fire('ion-range', 'ionInput', { value: 35 }),
    result: 35,
  },
  {
    type: FanSpeedControlsComponent,
    input: 'fanLevel',
    bound: [0, 50, 25],
    act: fire('ion-segment', 'ionChange', { value: 75 }),
    result: 75,
  },
  {
    type: HomeAwayComponent,
    input: 'occupancyStatus',
    bound: [undefined, ResidenceOccupancyStatus.AWAY, ResidenceOccupancyStatus.HOME],
    act: fire('ion-segment', 'ionChange', { value: 'AWAY' }),
    result: 'AWAY',
  },
  {
    type: AdvancedSettingsDeviceOptionsSelectComponent,
    input: 'value',
    bound: [undefined, 1, 2],
    act: fire('ion-select', 'ionChange', { value: 3 }),
    result: 3,
  },
  {
    type: InputStackedLabelComponent,
    input: 'value',
    bound: [undefined, 'Den', 'Hall'],
    act: fire('ion-input', 'ionInput', { value: 'Halls' }),
    result: 'Halls',
  },
  {
    type: IconPickerGridComponent,
    input: 'selectedIcon',
    others: { iconSet: 'activities' },
    bound: ['tv', 'home', 'unheard-of'],
    // The first click must stay silent and the second be told, which leaves 'party' as the only
    // entry.
    act: (fixture: ComponentFixture<unknown>) => {
      find(fixture, '[aria-label=Home]').click(); // still chosen: the unknown name changed nothing
      find(fixture, '[aria-label=Party]').click();
    },
    result: 'party',
  },
])('$type.name tells of a choice, not of a binding', async ({ type, input, others, bound, act, result }) => {
  value.set(bound[0]);
  const fixture = await show(type, { ...others, [input]: value }, [`${input}Change`]);
  // Starts with the value already bound, which changes nothing, and goes through the others one at
  // a time. Waiting after each lets the widget take it in; several set in a row would arrive as
  // the last one only.
  for (const next of bound) {
    value.set(next);
    await fixture.whenStable();
  }
  // Checked before the person acts, so an event caused by a mere binding can't hide among the
  // later ones.
  expect(told).toEqual([]);
  act(fixture);
  await fixture.whenStable();
  expect(told).toEqual([result]);
});

const showCard = (inputs: Inputs) => show(IotDeviceCardComponent, inputs, ['powerChange', 'more']);

// Each row gives the inputs, the status text and the answers to taps on name, picture, "more" and
// the card's edge, in that order. Fewer than four answers mean that some tap told nothing: three
// for the offline light, two for the bridge.
it.each([
  ['a switch that is off', { status: 'Off' }, 'Off', ['ON', 'ON', 'more', 'more']],
  ['a light that is on', { power: 'ON', model: 'QDM02', status: 'On, 40%' }, 'On, 40%', ['OFF', 'OFF', 'more', 'more']],
  ['an offline light', { power: 'ON', connected: undefined, status: 'On' }, 'Offline', ['more', 'more', 'more']],
  ['a bridge', { model: 'QBR01', status: 'Online' }, 'CONNECTED', ['more', 'more']],
  ['a controller', { model: 'QBC01', status: 'On' }, '', ['more', 'more']],
])('the card of %s', async (_, inputs, status, answers) => {
  // Each area gets a card of its own, while `told` runs on through the loop. That is why the
  // switch that is off answers ON twice; on one card the second tap would start from the state the
  // first one left.
  for (const area of ['.iot-device-card-name', 'img', '.iot-device-card-more', '.iot-device-card-container']) {
    const fixture = await showCard(inputs);
    expect(find(fixture, '.iot-device-card-status')?.textContent).toBe(status);
    find(fixture, area).click();
  }
  expect(told).toEqual(answers);
});

it('shows a power tap at once and follows the next bound power', async () => {
  value.set('OFF');
  const fixture = await showCard({ customType: 'pendant', power: value });
  // Looks the picture up anew at each call, so it gives the source as it is by then.
  const picture = () => find(fixture, 'img').getAttribute('src');
  find(fixture, '.iot-device-card-name').click();
  await fixture.whenStable();
  expect(picture()).toMatch(/icon-pendant-on\.svg$/);
  // The holder confirms the tap first. `value` still holds 'OFF', so setting 'OFF' right away
  // would be no change and the card would hear nothing.
  value.set('ON');
  await fixture.whenStable();
  value.set('OFF');
  await fixture.whenStable();
  expect(picture()).toMatch(/icon-pendant-off\.svg$/);
});

it('does not open a room when its power is switched', async () => {
  const fixture = await show(IotRoomCardComponent, { name: 'Den' }, ['isOnChange']);
  // Subscribed by hand to record the word 'open' in place of whatever the output carries.
  (fixture.componentInstance as IotRoomCardComponent).select.subscribe(() => told.push('open'));
  find(fixture, 'app-on-off-toggle div').click();
  fire('ion-toggle', 'ionChange', { checked: true })(fixture);
  find(fixture, '.header button').click();
  // A click that got through from the toggle to the room would have put an 'open' before the true.
  expect(told).toEqual([true, 'open']);
});
