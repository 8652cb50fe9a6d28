import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { fake } from '../../core/util/fake.testing';
import { StartDialogsService } from '../dialogs/start-dialogs.service';
import { pageAction } from './page-action';

@Component({ template: '' })
class SavingPage {
  readonly save = pageAction();
}

function start() {
  const showGenericErrorAlert = vi.fn();
  TestBed.configureTestingModule({
    providers: [{ provide: StartDialogsService, useValue: fake<StartDialogsService>({ showGenericErrorAlert }) }],
  });
  const fixture = TestBed.createComponent(SavingPage);
  const { save } = fixture.componentInstance;
  const reply = { give: (_: string) => {}, refuse: (_: Error) => {} };
  const work = vi.fn(() => new Promise<string>((give, refuse) => Object.assign(reply, { give, refuse })));
  const done = vi.fn();
  const tap = () => save.run(work, { done });
  return { fixture, save, reply, work, done, tap, showGenericErrorAlert, ended: tap() };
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
  ['a success', 'left'],
  ['a failure', 'left'],
  ['a success', 'destroyed'],
])('drops %s that comes after the page was %s', async (outcome, way) => {
  const { fixture, reply, done, showGenericErrorAlert, ended } = start();
  if (way === 'left') fixture.nativeElement.dispatchEvent(new Event('ionViewWillLeave'));
  else fixture.destroy();
  if (outcome === 'a success') reply.give('saved');
  else reply.refuse(new Error('refused'));
  await ended;
  expect(done).not.toHaveBeenCalled();
  expect(showGenericErrorAlert).not.toHaveBeenCalled();
});
