/*
 * Tests moving, naming, pairing, unpairing and conflict resolution through the real setup and
 * wizard services, on top of a cloud that is only a table in memory. A helper fills the table,
 * replaces the manager and the session, and returns handles to act and to look at the result.
 * Calls to the cloud are spies, so a test can make one fail, hang or lose its answer and then
 * compare the table with what the services believe. Position 0 stands for no position throughout.
 */
import { TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslateService } from '@ngx-translate/core';
import { describe, expect, it, vi } from 'vitest';
import type { ResidentialBreaker } from '../../cloud/models/residential-breaker';
import { ResidentialBreakerPanelApi } from '../../cloud/services';
import { DialogService } from '../../core/overlays/dialog.service';
import { sleep } from '../../core/util/async';
import { fake } from '../../core/util/fake.testing';
import { StringPivotMap } from '../../core/util/pivot-map';
import { EnrollmentStartupFlowRouterService } from '../../enrollment/services/enrollment-startup-flow-router.service';
import { getDisplayableBreakersFromList } from '../../load-center/models/breaker-groups';
import { createVirtualBreakerTemplate } from '../../load-center/models/virtual-breakers';
import { LoadCenterManagerService } from '../../load-center/services/load-center-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { AlertDialogManagerService } from '../../ui/dialogs/alert-dialog-manager.service';
import { englishTexts, toEnglish } from '../../ui/language/english.testing';
import { BreakerPositionAssignmentWizardUtilityService } from './breaker-position-assignment-wizard-utility.service';
import { BreakerPositionConflictWizardUtilityService } from './breaker-position-conflict-wizard-utility.service';
import { LoadCenterBreakerSetupWizardUtilityService } from './load-center-breaker-setup-wizard-utility.service';
import { LoadCenterEnrollmentUtilityService } from './load-center-enrollment-utility.service';

type Breaker = ResidentialBreaker;

/**
 * The extra fields are spread last, so they can replace even the id or the name made from it.
 */
const at = (id: string, position: number, more: Partial<Breaker> = {}): Breaker => ({
  id,
  residentialBreakerPanelId: 'P',
  name: id,
  position,
  poles: 1,
  model: 'QBR120',
  ...more,
});
const half = (id: string, position: number) => at(id, position, { model: 'HSBMA' });
/**
 * A two-pole breaker takes its position and the one two further on, and each half sits on one of
 * them. For 1 that gives the pair and "low" at 1 and "high" at 3.
 */
const composite = (position: number) => [
  at('pair', position, { poles: 2, model: 'NONE-2', hsbmaId: 'low', hsbmaId2: 'high' }),
  half('low', position),
  half('high', position + 2),
];

/** The services on a panel of 20 positions whose cloud is a table. */
function panelWith(...breakers: Breaker[]) {
  const stored = new StringPivotMap<Breaker>();
  // Copies, because the rows of a table of cases serve more than one test and must not carry
  // changes from one to the next.
  stored.upsertMany(breakers.map((breaker) => ({ ...breaker })));
  const panels = new StringPivotMap();
  // In focus from the start, so services that go by the focus work on "P".
  panels.upsertFocus({ id: 'P', name: 'Garage', panelSize: 20 });
  // Has no size on purpose; a test below depends on that.
  panels.upsert({ id: 'Q' });
  const manager = {
    loadBreakerPanelInfoById: vi.fn(async () => {}),
    // Takes no notice of the panel id: the whole table is returned for "P" and "Q" alike.
    getBreakersByPanelId: async () => stored.values(),
    getCachedBreakersByPanelId: () => stored.values(),
    // Uses the app's own rule for which breakers are shown, so that the conflict and assignment
    // wizards see what they would see in the app.
    getCachedDisplayableBreakersByPanelId: () => getDisplayableBreakersFromList(stored.values()),
    patchBreakerById: vi.fn(async (id: string, changes: object) => stored.upsertByKey(id, changes)),
    createBreakerById: vi.fn(async (_: string, breaker: Breaker) => stored.upsert({ ...breaker })),
    removeBreakerById: vi.fn(async (id: string) => stored.delete(id)),
    setBreakerIdentifyStateById: vi.fn(async () => {}),
  };
  // Needed only so that injection succeeds. They are provided as empty objects, so a test that
  // called one of their methods would fail.
  const unused = [
    ResidentialBreakerPanelApi,
    DialogService,
    AlertDialogManagerService,
    NavController,
    EnrollmentStartupFlowRouterService,
  ];
  TestBed.configureTestingModule({
    providers: [
      { provide: LoadCenterManagerService, useValue: manager },
      { provide: AppSessionService, useValue: fake<AppSessionService>({ residentialBreakerPanels: panels }) },
      englishTexts,
      ...unused.map((provide) => ({ provide, useValue: {} })),
    ],
  });
  const setup = TestBed.inject(LoadCenterEnrollmentUtilityService);
  // Gives the setup service the panel before a test opens a breaker on it.
  setup.syncToSessionPanelState('P');
  const wizard = TestBed.inject(LoadCenterBreakerSetupWizardUtilityService);
  // Returns the same wizard each time, now turned to the given breaker. Opening a second one
  // therefore also changes what an earlier reference works on.
  const open = (id: string) => (wizard.initializeBreakerSetupContextFromBreakerId(id), wizard);
  // Reads the table and not the services, so it shows what was really written.
  const positions = () => Object.fromEntries(stored.map(({ id, position }) => [id, position]));
  return { setup, open, manager, stored, panels, positions };
}

describe('moving a breaker', () => {
  // Each row holds a title, the breakers, who moves, where to, and the positions afterwards. In
  // the first, "a" has two poles and goes to 5, so it needs 5 and 7 and both "b" and "c" drop to
  // 0. In the last, "a" lands on 3 where only "high" sits, yet the pair and both halves lose their
  // place.
  const moves: [string, Breaker[], string, number, Record<string, number>][] = [
    [
      'onto two others takes both places',
      [at('a', 2, { poles: 2 }), at('b', 5), at('c', 7)],
      'a',
      5,
      { a: 5, b: 0, c: 0 },
    ],
    ['a row down finds who is under its second pole', [at('a', 3, { poles: 2 }), at('b', 7)], 'a', 5, { a: 5, b: 0 }],
    ['that is a composite takes its halves along', composite(1), 'pair', 3, { pair: 3, low: 3, high: 5 }],
    [
      'onto one half un-positions the whole composite',
      [at('a', 2), ...composite(1)],
      'a',
      3,
      { a: 3, pair: 0, low: 0, high: 0 },
    ],
  ];

  // Goes straight to the setup service, without a form or a warning.
  it.each(moves)('%s, by the rule', async (_, breakers, id, position, result) => {
    const { setup, positions } = panelWith(...breakers);
    await setup.updateBreakerPosition(id, position);
    expect(positions()).toEqual(result);
  });

  it.each(moves)('%s, by the form, which warns exactly then', async (_, breakers, id, position, result) => {
    const { open, positions } = panelWith(...breakers);
    const wizard = open(id);
    // A breaker is no obstacle to itself: the position it already holds doesn't count as taken.
    expect(wizard.selectedPositionIsAlreadyTaken).toBe(false);
    wizard.breakerPosition = position;
    // A 0 in the expected result means that somebody is displaced, and just then the form must
    // warn. The moved composite displaces nobody, so it expects no warning.
    expect(wizard.selectedPositionIsAlreadyTaken).toBe(Object.values(result).includes(0));
    await wizard.performBreakerSetupApplyActions();
    expect(positions()).toEqual(result);
  });

  // The panel has 20 positions, so 21 is just outside, and 2.5 is no whole place. The two rows for
  // "gone" show the order of the checks: position 0 is refused before anyone notices that the
  // breaker doesn't exist.
  it.each([
    ['a', 2.5, 'invalid_breaker_position'],
    ['a', 21, 'invalid_breaker_position'],
    ['gone', 0, 'invalid_breaker_position'],
    ['gone', 1, 'invalid_breaker_id'],
  ])('"%s" to %d is refused with %s', async (id, position, reason) => {
    const { setup, manager } = panelWith(at('a', 3));
    await expect(setup.updateBreakerPosition(id, position)).rejects.toThrow(reason);
    // Refusing must come before the first write, or a bad call would leave the panel half changed.
    expect(manager.patchBreakerById).not.toHaveBeenCalled();
  });
});

describe('the form of a breaker', () => {
  it('names a breaker by its place until something else names it', async () => {
    // The breaker has no name, so the form shows one made from its place. That alone is no unsaved
    // change.
    const wizard = panelWith(at('', 3, { id: 'a' }), at('b', 1)).open('a');
    expect([wizard.breakerName, wizard.targetBreakerHasUnsavedChanges]).toEqual(['Breaker 3', false]);
    wizard.breakerPosition = 4;
    expect(wizard.breakerName).toBe('Breaker 4');
    wizard.breakerBranchType = 'Dryer';
    // The name comes from the branch type by now, so a move no longer alters it.
    wizard.breakerPosition = 5;
    expect(wizard.breakerName).toBe('Dryer');
    // Without a branch type the name follows the place again, and it is the current place 5, not
    // the one from before.
    wizard.breakerBranchType = 'None';
    expect(wizard.breakerName).toBe('Breaker 5');
  });

  // A stored name such as "Breaker 2" counts as made from the place and follows a move.
  // "displaced" is still called "Breaker 1" though "b" sits there; with 1 and 2 both occupied it
  // is expected to become "Breaker 3".
  it("calls nobody after a place that has become another's", () => {
    const { open } = panelWith(
      at('Breaker 2', 2, { id: 'moved' }),
      at('Breaker 1', 0, { id: 'displaced' }),
      at('b', 1),
    );
    const wizard = open('moved');
    wizard.breakerPosition = 9;
    expect(wizard.breakerName).toBe('Breaker 9');
    expect(open('displaced').breakerName).toBe('Breaker 3');
  });

  it('names a circuit in the language of the person', () => {
    const wizard = panelWith(at('a', 3)).open('a');
    // Answers a single lookup, so it has to be in place right before the branch type is set. Only
    // the name is translated; the branch type is kept as it was given.
    vi.spyOn(TestBed.inject(TranslateService), 'instant').mockReturnValueOnce('Salon');
    wizard.breakerBranchType = 'Living Room';
    expect(wizard.targetBreaker).toMatchObject({ name: 'Salon', branchType: 'Living Room' });
  });

  it('keeps the name and has nothing to save until a branch type renames it', () => {
    const wizard = panelWith(at('Freezer', 3, { branchType: '' })).open('Freezer');
    expect([wizard.breakerName, wizard.targetBreakerHasUnsavedChanges]).toEqual(['Freezer', false]);
    // A branch type replaces even a name that the person chose, and this does count as a change to
    // save.
    wizard.breakerBranchType = 'Dryer';
    expect([wizard.breakerName, wizard.targetBreakerHasUnsavedChanges]).toEqual(['Dryer', true]);
  });

  it.each([
    ['is being updated', 'busy'],
    ['is gone', 'gone'],
  ])('sends nothing for one that %s', async (_, id) => {
    const { open, manager } = panelWith(at('busy', 0, { updateStatus: 'UPDATING' }));
    // Both calls must resolve and not throw: for a breaker that is being updated or is gone, the
    // wizard quietly does nothing.
    await open(id).setBreakerIdentifyActive(true);
    await open(id).performBreakerSetupApplyActions();
    expect(manager.patchBreakerById).not.toHaveBeenCalled();
    expect(manager.setBreakerIdentifyStateById).not.toHaveBeenCalled();
  });

  it('tells a breaker to stop blinking only after it was told to begin, and one that was unpaired stays away', async () => {
    const { open, manager, setup } = panelWith(at('a', 1));
    let confirm!: () => void;
    // The first command to blink hangs until the test calls confirm, which leaves time to look at
    // what happens meanwhile.
    manager.setBreakerIdentifyStateById.mockReturnValueOnce(new Promise((resolve) => (confirm = resolve)));
    // Started together without waiting, so that the removal overlaps with the unfinished command.
    const work = [open('a').setBreakerIdentifyActive(true), open('a').performBreakerDeletionActions()];
    // Lets all work that can go on do so. Only the command to begin may have been sent by then, so
    // the removal has to be waiting for its answer.
    await sleep(0);
    expect(manager.setBreakerIdentifyStateById.mock.calls).toEqual([['a', true]]);
    confirm();
    await Promise.all(work);
    expect(manager.setBreakerIdentifyStateById).toHaveBeenLastCalledWith('a', false);
    expect(setup.breakers.has('a')).toBe(false);
  });

  it('names everybody who would lose their position', () => {
    const wizard = panelWith(at('a', 2, { poles: 2 }), at('b', 5), at('c', 7)).open('a');
    // From 5 the two poles reach to 7, so both neighbours are named, and not just the first one
    // found.
    wizard.breakerPosition = 5;
    expect(wizard.overlappedBreakerName).toBe('b, c');
  });

  it('counts an unpairing whose answer was lost as done, as soon as the panel can be asked', async () => {
    // Timers fire as soon as the code waits for them, so pauses between tries cost no real time.
    vi.useFakeTimers().setTimerTickMode('nextTimerAsync');
    const { open, manager, setup, stored } = panelWith(at('a', 1));
    const wizard = open('a');
    // A plain refusal: the breaker is still on the panel, so the error reaches the caller.
    manager.removeBreakerById.mockRejectedValueOnce('refused');
    await expect(wizard.performBreakerDeletionActions()).rejects.toBe('refused');

    // Here the cloud removes the breaker but the answer is lost. As the panel can't be loaded
    // either, nothing proves the removal, so the error is passed on and the breaker stays known.
    manager.removeBreakerById.mockImplementationOnce((id) => (stored.delete(id), Promise.reject('timeout')));
    for (let look = 0; look < 4; look++) manager.loadBreakerPanelInfoById.mockRejectedValueOnce('offline');
    await expect(wizard.performBreakerDeletionActions()).rejects.toBe('timeout');
    expect(setup.breakers.has('a')).toBe(true);

    // The third try finds the panel reachable. It must succeed although the breaker is gone from
    // the table and even the command about its light is rejected.
    manager.setBreakerIdentifyStateById.mockRejectedValueOnce('unknown breaker');
    await wizard.performBreakerDeletionActions();
    expect(setup.breakers.has('a')).toBe(false);
    vi.useRealTimers();
  });

  it('takes a position for a new virtual breaker only once that is stored, and never makes it blink', async () => {
    const { open, manager, setup, stored } = panelWith(at('a', 1));
    // The new breaker exists only in the setup service at first; the table still holds "a" alone.
    const wizard = open(setup.breakers.insert(createVirtualBreakerTemplate(toEnglish, 'P', 2)).id);
    wizard.breakerPosition = 1;
    await wizard.setBreakerIdentifyActive(true);
    manager.createBreakerById.mockRejectedValueOnce('refused');
    await expect(wizard.saveVirtualBreaker()).rejects.toBe('refused');
    // The refused creation must not have cost "a" its place. The comparison also fails if the
    // table has more than this one row.
    expect(stored.values()).toMatchObject([{ position: 1 }]);
    await wizard.saveVirtualBreaker();
    // Only now is "a" moved to 0, and the new breaker has the name of the place it took.
    expect(stored.values()).toMatchObject([{ position: 0 }, { name: 'Breaker 1', position: 1 }]);
    expect(wizard.isNewBreaker).toBe(false);
    expect(manager.setBreakerIdentifyStateById).not.toHaveBeenCalled();
  });
});

describe('pairing metering halves', () => {
  // The command for the pair goes to "low" and "high" and never to the pair's own id, while the
  // form still reports the pair as blinking.
  it('leaves a pair without a light of its own, so both halves blink', async () => {
    const { open, manager } = panelWith(...composite(1));
    const wizard = open('pair');
    await wizard.setBreakerIdentifyActive(true);
    expect(manager.setBreakerIdentifyStateById.mock.calls).toEqual([
      ['low', true],
      ['high', true],
    ]);
    expect(wizard.isBreakerIdentifyActive).toBe(true);
  });

  it('is undone with either half, and the other one can be paired again', async () => {
    const { open, setup, stored } = panelWith(...composite(1));
    // Removing one half also removes the pair, because a pair can't stand on one half. The other
    // half stays in the table, free for a new partner.
    await open('high').performBreakerDeletionActions();
    expect(stored.map(({ id }) => id)).toEqual(['low']);
    expect(setup.canPairBreakerIdAsMeteringAccessory('low')).toBe(true);
  });

  it('happens once after a failed try, and a third half beside them stays alone', async () => {
    // The three sit two apart, so "b" is next to both "a" and "c". Once it is paired with "a",
    // saving "c" or "b" again must not create another pair.
    const { open, manager, stored } = panelWith(half('a', 1), half('b', 3), half('c', 5));
    const wizard = open('b');
    manager.createBreakerById.mockRejectedValueOnce('refused');
    await expect(wizard.performBreakerSetupApplyActions()).rejects.toBe('refused');
    await wizard.performBreakerSetupApplyActions();
    await open('c').performBreakerSetupApplyActions();
    await open('b').performBreakerSetupApplyActions();

    // Takes the ids of the first two creations and gathers any further ones. The second try must
    // use the id of the first, and nothing may follow. The pair sits at 1, the lower place of its
    // halves.
    const [[firstId], [secondId], ...more] = manager.createBreakerById.mock.calls;
    expect([secondId, more]).toEqual([firstId, []]);
    expect(stored.get(firstId)).toMatchObject({ name: 'a - b', position: 1, hsbmaId: 'a', hsbmaId2: 'b' });
  });

  it('whose answer was lost is found on the panel, and its halves are no longer free', async () => {
    const { open, manager, stored, setup } = panelWith(half('a', 1), half('b', 3));
    // The pair is stored and the answer is an error all the same. Saving must still succeed,
    // because the pair is on the panel.
    manager.createBreakerById.mockImplementationOnce(
      (_, made) => (stored.upsert({ ...made }), Promise.reject('timeout')),
    );
    await open('b').performBreakerSetupApplyActions();
    expect(setup.canPairBreakerIdAsMeteringAccessory('a')).toBe(false);
  });

  // The pair starts at 1 and 3. Moving "low" to 9 puts "high" at 11, where "a" loses its place.
  // Moving "high" to 9 puts the pair at 7, so "a" stays. "high" can't go to 2 with "low" two
  // places before it, so there the pair itself begins at 2.
  it.each([
    ['low', 9, { pair: 9, low: 9, high: 11, a: 0 }],
    ['high', 9, { pair: 7, low: 7, high: 9, a: 11 }],
    ['high', 2, { pair: 2, low: 2, high: 4, a: 11 }],
  ])('holds when the half "%s" is moved to %d afterwards', async (id, position, result) => {
    const { open, positions } = panelWith(...composite(1), at('a', 11));
    const wizard = open(id);
    wizard.breakerPosition = position;
    await wizard.performBreakerSetupApplyActions();
    expect(positions()).toEqual(result);
  });

  // The table still has "a" at 1, which is next to the chosen 3. Without leaving out the breaker
  // itself, it would be offered as its own partner.
  it('never offers a half itself, at the position that it is leaving', () => {
    const wizard = panelWith(half('a', 1)).open('a');
    wizard.breakerPosition = 3;
    expect(wizard.adjacentMeteringAccessories).toEqual([]);
  });

  it.each([
    ['a smart breaker', at('b', 3)],
    ['a half without a position', half('b', 0)],
  ])('with %s sends nothing', async (_, other) => {
    const { setup, manager } = panelWith(half('a', 1), other);
    // Both cases must be refused before any write, or one half might be moved for a pair that
    // never comes about.
    await expect(setup.combineHsbmaPhysicalAssetsUsingSetupApi(half('a', 1), other)).rejects.toThrow();
    expect(manager.patchBreakerById).not.toHaveBeenCalled();
  });
});

describe('resolving conflicts', () => {
  // "wide" covers 3 and 5, so it is in two groups: with "a" on 3 and with "b" on 5. The two
  // choices are for those groups in that order. With "a" and then "wide", "a" first pushes "wide"
  // out, and then "wide" is put back at 3 and pushes out both others.
  it.each([
    ['untouched, clears every shared position', 'UNSET', 'UNSET', { wide: 0, a: 0, b: 0 }],
    ['gives each pole to the breaker chosen for it', 'a', 'b', { wide: 0, a: 3, b: 5 }],
    ['puts back a two-pole breaker that wins its later group', 'a', 'wide', { wide: 3, a: 0, b: 0 }],
    ['leaves a two-pole breaker where one group placed it', 'wide', 'UNSET', { wide: 3, a: 0, b: 0 }],
    ['also where the later group placed it', 'UNSET', 'wide', { wide: 3, a: 0, b: 0 }],
  ])('%s', async (_, first, second, result) => {
    const { positions } = panelWith(at('wide', 3, { poles: 2 }), at('a', 3), at('b', 5));
    const conflicts = TestBed.inject(BreakerPositionConflictWizardUtilityService);
    const groups = conflicts.createConflictGroupsForTargetPanel();
    // Sets the choices directly, as the page would do through its radio buttons. The first group
    // is the one of position 3.
    [groups[0].resolutionId, groups[1].resolutionId] = [first, second];
    await conflicts.publishAllConflictResolutions(groups);
    expect(positions()).toEqual(result);
  });

  // No choice is made, so the groups ask for clearing. With "a" gone, "b" alone is no conflict and
  // keeps 5, whereas "b" and "c" still share it and both go to 0.
  it.each([
    ['two', [], { a: 9, b: 5 }],
    ['three', [at('c', 5)], { a: 9, b: 0, c: 0 }],
  ])('takes nothing from a breaker that another person has moved away from %s', async (_, others, result) => {
    const { stored, positions } = panelWith(at('a', 5), at('b', 5), ...others);
    const conflicts = TestBed.inject(BreakerPositionConflictWizardUtilityService);
    const groups = conflicts.createConflictGroupsForTargetPanel();
    // Changes the table after the groups were made, as another person's phone would. Publishing
    // has to notice this by itself.
    stored.upsertByKey('a', { position: 9 });
    await conflicts.publishAllConflictResolutions(groups);
    expect(positions()).toEqual(result);
  });
});

it('a panel of no known size has the positions that its grid shows', () => {
  const { panels } = panelWith(at('a', 5), at('b', 5), at('loose', 0));
  // Before the services are asked, as both go by the focus. "Q" has no size, yet 5 must count as a
  // position and 0 must not.
  panels.setFocusByKey('Q');
  const unPositioned = TestBed.inject(BreakerPositionAssignmentWizardUtilityService).getUnPositionedBreakers();
  const conflicts = TestBed.inject(BreakerPositionConflictWizardUtilityService).createConflictGroupsForTargetPanel();
  expect([unPositioned, conflicts]).toMatchObject([[{ id: 'loose' }], [{ position: 5 }]]);
});

// Changing the cached panel must not reach the session's own. After the change to "Q", neither the
// name nor the size of "P" may be left over.
it('the cached panel is a copy, and keeps nothing of the panel before it', () => {
  const { setup, panels } = panelWith();
  setup.cachedPanelInfo = { name: 'Changed' };
  expect(panels.get('P').name).toBe('Garage');
  setup.syncToSessionPanelState('Q');
  expect(setup.cachedPanelInfo).toEqual({ id: 'Q' });
});
