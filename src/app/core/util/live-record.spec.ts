/*
 * Checks that a change to a live record reaches just the views and effects that read the changed
 * member. A page, its cards and their level views call `drawn` in their templates, which counts
 * each drawing in the shared `draws`; a test clears the counts, makes one change, waits for the
 * page to settle and compares. Further tests cover writes during drawing and the spreading of a
 * record.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  input,
  provideZonelessChangeDetection,
} from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { liveRecord } from './live-record';
import { PivotMap } from './pivot-map';

interface Light {
  id: number;
  name: string;
  level: number;
  nickname?: string;
}

const draws = new Map<string, number>();
/**
 * Gives an empty text, so that the count leaves no trace in the page's text.
 */
function drawn(view: string): string {
  draws.set(view, (draws.get(view) ?? 0) + 1);
  return '';
}

@Component({
  selector: 'test-level',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: '{{ drawn("level " + light().id) }}{{ light().level }}',
})
class LevelComponent {
  readonly light = input.required<Light>();
  readonly drawn = drawn;
}

@Component({
  selector: 'test-card',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [LevelComponent],
  template: '{{ drawn("card " + light().id) }}{{ same().name }} <test-level [light]="light()" />',
})
class CardComponent {
  readonly light = input.required<Light>();
  /**
   * Hands on the record without reading its members. `name` is read in the template, so a rename
   * has to redraw the card although this value stays the same record.
   */
  readonly same = computed(() => this.light());
  readonly drawn = drawn;
}

@Component({
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CardComponent],
  template: '{{ drawn("page") }}@for (light of lights.values(); track light.id) {<test-card [light]="light" />}',
})
class PageComponent {
  readonly lights = lights;
  readonly drawn = drawn;
}

@Component({ changeDetection: ChangeDetectionStrategy.OnPush, template: '{{ rename() }}' })
class WritingComponent {
  readonly light = liveRecord<Light>({ id: 1, name: 'Lamp', level: 1 });
  rename(): string {
    return (this.light.nickname = 'Sun');
  }
}

/**
 * `PageComponent` reads this when an instance is created, by which time the module has run to its
 * end.
 */
const lights = new PivotMap<Light>();

describe('views of live records', () => {
  // Without zones nothing but a notified change schedules a redraw, so the counts show what the
  // records themselves report.
  beforeEach(() => TestBed.configureTestingModule({ providers: [provideZonelessChangeDetection()] }));

  it('redraws exactly the views that read what changed', async () => {
    lights.resetMany(Array.from({ length: 300 }, (_, i) => ({ id: i + 1, name: `Light ${i + 1}`, level: 0 })));
    const page = TestBed.createComponent(PageComponent);
    await page.whenStable();
    // One page, 300 cards and 300 level views.
    expect(draws.size).toBe(601);

    const drawnBy = async (change: () => unknown) => {
      draws.clear();
      change();
      await page.whenStable();
      return Object.fromEntries(draws);
    };
    // The card passes the record on without reading `level`, so it isn't drawn again.
    expect(await drawnBy(() => (lights.get(7)!.level = 55))).toEqual({ 'level 7': 1 });
    // `level` is 0 as before, so the level view stays; the new name concerns the card alone.
    expect(await drawnBy(() => lights.upsert({ id: 8, name: 'Lamp', level: 0 }))).toEqual({ 'card 8': 1 });
    expect(await drawnBy(() => lights.upsertByKey(9, { level: 0, nickname: 'unread' }))).toEqual({});
    expect(await drawnBy(() => lights.delete(300))).toEqual({ page: 1 });
    expect(page.nativeElement.textContent).toContain('Light 7 55Lamp 0Light 9 0');
  });

  it('refuses a write while a view is drawn, also to a member nobody has read', () => {
    const fixture = TestBed.createComponent(WritingComponent);
    // The template assigns `nickname` while it is drawn, which Angular reports as NG0600; the
    // value must not have been stored by then.
    expect(() => fixture.detectChanges()).toThrow(/NG0600/);
    expect(fixture.componentInstance.light.nickname).toBeUndefined();
  });

  it('follows the set of members through spreading, and tells every holder of the same record', () => {
    const plain: Light = { id: 1, name: 'Lamp', level: 1 };
    const seen: object[] = [];
    // Spreading reads the list of keys as well as the values, so adding or deleting a member runs
    // the effect again. Each tick lets it run before the next change; otherwise two changes would
    // show as one.
    TestBed.runInInjectionContext(() => effect(() => seen.push({ ...liveRecord(plain) })));
    TestBed.tick();
    liveRecord(plain).nickname = 'Sun';
    TestBed.tick();
    delete liveRecord(plain).nickname;
    TestBed.tick();
    expect(seen).toEqual([
      { id: 1, name: 'Lamp', level: 1 },
      { id: 1, name: 'Lamp', level: 1, nickname: 'Sun' },
      { id: 1, name: 'Lamp', level: 1 },
    ]);
  });
});
