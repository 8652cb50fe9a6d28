import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { CloudAuth } from '../../cloud/cloud-auth';
import { fake } from '../../core/util/fake.testing';
import { StartDialogsService } from '../dialogs/start-dialogs.service';
import { pageAction } from './page-action';

@Component({ template: '' })
class SavingPage {
  readonly save = pageAction();
  readonly scan = pageAction({ endsWithPage: true });
}

function start(kind: 'save' | 'scan' = 'save') {
  const [showGenericErrorAlert, showChangeNotSavedAlert] = [vi.fn(), vi.fn()];
  const getCurrentUserId = vi.fn(() => 1);
  const dialogs = fake<StartDialogsService>({ showGenericErrorAlert, showChangeNotSavedAlert });
  TestBed.configureTestingModule({
    providers: [
      { provide: StartDialogsService, useValue: dialogs },
      { provide: CloudAuth, useValue: fake<CloudAuth>({ getCurrentUserId }) },
    ],
  });
  const fixture = TestBed.createComponent(SavingPage);
  const save = fixture.componentInstance[kind];
  const reply = { give: (_: string) => {}, refuse: (_: Error) => {} };
  const work = vi.fn(() => new Promise<string>((give, refuse) => Object.assign(reply, { give, refuse })));
  const done = vi.fn();
  const tap = () => save.run(work, { done });
  const told = { showGenericErrorAlert, showChangeNotSavedAlert, getCurrentUserId };
  return { fixture, save, reply, work, done, tap, ...told, ended: tap() };
}

it('ignores a second tap while the first runs, and takes one after a failure that it told', async () => {
  const { save, reply, work, done, tap, showGenericErrorAlert, ended } = start();
  await tap();
  expect([work.mock.calls.length, save.isBusy()]).toEqual([1, true]);

  reply.refuse(new Error('refused'));
  await ended;
  expect([showGenericErrorAlert.mock.calls.length, save.isBusy()]).toEqual([1, false]);

  const again = tap();
  reply.give('saved');
  await again;
  expect(done.mock.calls).toEqual([['saved']]);
});

it.each([
  ['the success of a save is no longer followed', 'save', 'left', 'success', 0],
  ['a failed save is told', 'save', 'left', 'failure', 1],
  ['a failed save is told', 'save', 'destroyed', 'failure', 1],
  ['a failed save is not told to the next person', 'save', 'signed out', 'failure', 0],
  ['a failed scan is nobody’s concern', 'scan', 'left', 'failure', 0],
] as const)('%s (%s) once the page was %s', async (_, kind, way, outcome, notices) => {
  const { fixture, reply, done, ended, ...told } = start(kind);
  if (way === 'destroyed') fixture.destroy();
  else fixture.nativeElement.dispatchEvent(new Event('ionViewWillLeave'));
  if (way === 'signed out') told.getCurrentUserId.mockReturnValue(2);
  if (outcome === 'success') reply.give('saved');
  else reply.refuse(new Error('refused'));
  await ended;
  expect([done, told.showGenericErrorAlert].map(({ mock }) => mock.calls.length)).toEqual([0, 0]);
  expect(told.showChangeNotSavedAlert).toHaveBeenCalledTimes(notices);
});
