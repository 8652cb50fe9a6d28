/*
 * Runs the watcher inside a small host page against the real `HardbRealTime`, with an empty object
 * as `CloudAuth`. Setting an id and detecting changes makes the watcher open or close
 * subscriptions, which the tests read back through `isActive()`. Notifications are handed straight
 * to `consumeNotification`, and the results are read from the page's record and event list.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { CloudAuth } from '../../cloud/cloud-auth';
import { HardbRealTime } from './hardb-real-time';
import { NgHardbRealTimeWatcherDirective, RealTimeWatcherEvent } from './ng-hardb-real-time-watcher.directive';

@Component({
  imports: [NgHardbRealTimeWatcherDirective],
  template: `@if (isShown()) {
    <hardb-real-time-watcher
      [modelName]="name()"
      [modelId]="id()"
      [dynamicTarget]="isDynamic"
      [mergeUpdates]="isMerging"
      [(hardbModel)]="record"
      (modelUpdated)="events.push($event)"
      (modelDeleted)="events.push($event)"
    />
  }`,
})
class TestPage {
  readonly isShown = signal(true);
  readonly name = signal('IotSwitch');
  readonly id = signal<number | string | undefined>(undefined);
  readonly record = signal<Record<string, any> | undefined>(undefined);
  readonly events: RealTimeWatcherEvent[] = [];
  /**
   * Plain fields, not signals: `show` assigns them before the first `detectChanges()`.
   */
  isDynamic = false;
  isMerging = false;
}

function show(options: Partial<TestPage> = {}) {
  TestBed.configureTestingModule({ providers: [{ provide: CloudAuth, useValue: {} }] });
  const fixture = TestBed.createComponent(TestPage);
  const page = Object.assign(fixture.componentInstance, options);
  const realTime = TestBed.inject(HardbRealTime);
  const switches = realTime.forModelName('IotSwitch');
  // Looking an id up creates its subscription but does not open it, so the probe itself activates
  // nothing.
  const watched = () => [1, 2, 12].filter((id) => switches.forId(id).isActive());
  const setId = (id: number | string | undefined) => {
    page.id.set(id);
    fixture.detectChanges();
  };
  const notify = (event: string, data: unknown) =>
    realTime.consumeNotification({ event, modelName: 'IotSwitch', modelId: 12, data } as any);
  return { fixture, page, watched, setId, notify };
}

it.each([
  ['keeps the first valid id', false, [12]],
  ['follows the id when told to', true, [2]],
])('%s, and lets go when it leaves the page', async (_, isDynamic, expected) => {
  const { fixture, page, watched, setId } = show({ isDynamic });
  // None of these may settle the target, or the fixed watcher would not take 12 afterwards.
  for (const invalid of [undefined, -1, 0, '']) {
    setId(invalid);
    expect(watched()).toEqual([]);
  }
  // The text id ends up at the numeric subscription 12, since `IotSwitch` is not among the models
  // with text ids.
  setId('12');
  expect(watched()).toEqual([12]);
  setId(2);
  expect(watched()).toEqual(expected);
  page.isShown.set(false);
  fixture.detectChanges();
  expect(watched()).toEqual([]);
});

it('watches no unknown model', () => {
  const { page, setId, watched } = show();
  page.name.set('Nonsense');
  setId(12);
  expect(watched()).toEqual([]);
});

// The save carries only `position.x`. Replacing leaves the id and that value; merging keeps `name`
// and `y: 1` too.
it.each([
  ['replaces the record', false, { id: 12, position: { x: 2 } }],
  ['merges into the record', true, { id: 12, name: 'Lamp', position: { x: 2, y: 1 } }],
])('%s on a live change and reports it', (_, isMerging, expected) => {
  const { page, setId, notify } = show({ isMerging });
  page.record.set({ id: 12, name: 'Lamp', position: { x: 1, y: 1 } });
  setId(12);
  notify('saved', { position: { x: 2 } });
  expect(page.record()).toEqual(expected);
  notify('deleted', {});
  // A deletion leaves the record as it was, so both events carry the same model.
  expect(page.events.map(({ modelId, model }) => [modelId, model])).toEqual([
    [12, expected],
    [12, expected],
  ]);
});
