/*
 * Checks how device summaries, the picker row and the room-by-room choice render and report. The
 * two tables feed inputs through `show` and compare what ends up in the DOM. The last test drives
 * the room check box and looks at the shared selection objects as well as the emitted events.
 */
import { inputBinding, outputBinding, Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideIonicAngular } from '@ionic/angular';
import { provideTranslateService } from '@ngx-translate/core';
import { RoomStructureContext } from '../../residences/models/rooms';
import { PendingDeviceSelection } from '../models/pending-device-selection';
import { DeviceChoiceComponent } from './device-choice.component';
import { IotSwitchActionSelectComponent } from './iot-switch-action-select.component';
import { ReviewDeviceListComponent } from './review-device-list.component';

beforeEach(() => {
  TestBed.configureTestingModule({ providers: [provideIonicAngular({ animated: false }), provideTranslateService()] });
});

/**
 * Creates a component with its inputs and outputs bound by name, and waits until it has settled,
 * so tests can query the DOM straight away. Each input is bound to a fixed value; a test cannot
 * change it afterwards through the object it passed.
 */
async function show(type: Type<unknown>, inputs: object, outputs: Record<string, (event: any) => void> = {}) {
  const fixture = TestBed.createComponent(type, {
    bindings: [
      ...Object.entries(inputs).map(([name, value]) => inputBinding(name, () => value)),
      ...Object.entries(outputs).map(([name, handler]) => outputBinding(name, handler)),
    ],
  });
  await fixture.whenStable();
  return fixture;
}

const dimmer = { model: 'QDM02', canSetLevel: true };
const fan = { model: 'QFN02', canSetLevel: true };
const plain = { model: 'QSW02', canSetLevel: false };

// The rows for 0 and for a missing level belong together: 0 is a real level and gives "0 %", while
// no level at all gives "On". Brightness counts for nothing when the power is off or the device
// cannot set a level. No translations are loaded, so the fan's speed appears as its key.
it.each([
  ['a dimmer that is on tells its level', { ...dimmer, power: 'ON', brightness: 75 }, ['75 %']],
  ['level 0 is not "Off"', { ...dimmer, power: 'ON', brightness: 0 }, ['0 %']],
  ['on without a level', { ...dimmer, power: 'ON' }, ['On']],
  ['a dimmer that is off', { ...dimmer, power: 'OFF', brightness: 75 }, ['Off']],
  ['a fan tells its speed', { ...fan, power: 'ON', brightness: 50 }, ['FAN_SPEED_CONTROLLER_BUTTONS.MEDIUM']],
  ['a plain switch', { ...plain, power: 'ON', brightness: 50 }, ['On']],
  ['a button that toggles', { isToggleActivity: true, activityAction: 'TOGGLE', power: 'ON' }, ['Toggle']],
  ['an activity has no state', { type: 'activities', model: 'movie' }, ['']],
])('summary: %s', async (_, inputs, texts) => {
  const { nativeElement } = await show(ReviewDeviceListComponent, inputs);
  const states = [...nativeElement.querySelectorAll('.state')].map((state) => state.textContent.trim());
  expect(states).toEqual(texts);
});

// The slider is expected even where `isOpen` is false, because a closed expandable keeps its
// content in the DOM and just has no height. Looking for the slider alone would therefore not show
// whether a person can see it.
it.each([
  ['not chosen: neither toggle nor level', { ...dimmer, power: 'ON' }, { toggle: false, isOpen: false, slider: true }],
  ['chosen and off: no level', { ...dimmer, isChecked: true }, { toggle: true, isOpen: false, slider: true }],
  ['chosen and on', { ...dimmer, isChecked: true, power: 'ON' }, { toggle: true, isOpen: true, slider: true }],
  ['a fan has speeds', { ...fan, isChecked: true, power: 'ON' }, { toggle: true, isOpen: true, speeds: true }],
  ['a plain switch has no level', { ...plain, isChecked: true, power: 'ON' }, { toggle: true, isOpen: true }],
])('picker: %s', async (_, inputs, expected) => {
  const { nativeElement } = await show(IotSwitchActionSelectComponent, inputs);
  const has = (selector: string) => !!nativeElement.querySelector(selector);
  // `slider` and `speeds` count as false unless a row says otherwise, so a fan's row also proves
  // that it has no slider.
  expect({
    toggle: has('ion-toggle'),
    isOpen: nativeElement.querySelector('app-expandable > div').style.maxHeight !== '0px',
    slider: has('ion-range'),
    speeds: has('ion-segment'),
  }).toEqual({ slider: false, speeds: false, ...expected });
});

it('the check box of a room chooses all its devices and tells of each', async () => {
  const selections = [1, 2].map((id) => {
    const selection = new PendingDeviceSelection({ ...dimmer, id, name: `Lamp ${id}`, power: 'OFF' } as any);
    // Starts mixed, with device 1 chosen and device 2 not, to show that the room's check box sets
    // a state and does not flip each device.
    selection.isSelected = id === 1;
    return selection;
  });
  const rooms = [new RoomStructureContext({ key: 'Den', value: selections })];
  const told: PendingDeviceSelection[] = [];
  const { nativeElement } = await show(
    DeviceChoiceComponent,
    { rooms, switchesOn: true },
    { selectionChange: (selection) => told.push(selection) },
  );
  // Finds the room's check box because it is the first in the template, ahead of the device rows.
  // The handler changes the selections synchronously, so nothing has to be awaited after a tick.
  const tick = (checked: boolean) =>
    nativeElement.querySelector('ion-checkbox').dispatchEvent(new CustomEvent('ionChange', { detail: { checked } }));
  const states = () => selections.map(({ isSelected, isOn }) => [isSelected, isOn]);

  tick(true);
  expect(states()).toEqual([
    [true, true],
    [true, true],
  ]);
  // `DeviceChoiceComponent` clears `isSelected` alone, so the expected `isOn` of false has to come
  // from `PendingDeviceSelection` itself.
  tick(false);
  expect(states()).toEqual([
    [false, false],
    [false, false],
  ]);
  // Two ticks over two devices make four events, in the order 1, 2, 1, 2. Device 1 is told at the
  // first tick too, although it was already chosen.
  expect(told).toEqual([...selections, ...selections]);
});
