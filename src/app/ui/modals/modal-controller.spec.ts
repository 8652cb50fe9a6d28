/*
 * Checks when the controller hands out a modal it has already been asked for and when it makes a
 * new one. Ionic's own `create` is replaced by a stub that gives a fresh element per call, so
 * identity tells the two cases apart. The last test restores the real one.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideIonicAngular } from '@ionic/angular';
import { ModalController as IonicModalController } from '@ionic/angular/modal-controller';
import { answeredOverlay } from '../../core/overlays/overlay.testing';
import { ModalController } from './modal-controller';

@Component({ template: '', changeDetection: ChangeDetectionStrategy.OnPush })
class EmptyComponent {}

let modals: ModalController;
const create = (component = 'room', id = 1) => modals.create({ component, componentProps: { id } });

beforeEach(() => {
  // The stub sits on the parent's prototype, where `super.create` finds it, while the override
  // under test runs unchanged.
  vi.spyOn(IonicModalController.prototype, 'create').mockImplementation(
    async () => Object.assign(document.createElement('div'), answeredOverlay()) as unknown as HTMLIonModalElement,
  );
  modals = TestBed.configureTestingModule({ providers: [provideIonicAngular({ animated: false })] }).inject(
    ModalController,
  );
});

afterEach(() => vi.restoreAllMocks());

it('a second press gets the same modal until that appears', async () => {
  const [first, second] = await Promise.all([create(), create()]);
  expect(second).toBe(first);
  // Creation has finished by now, yet the modal is still shared: the event below is what ends
  // that.
  expect(await create()).toBe(first);
  first.dispatchEvent(new Event('ionModalWillPresent'));
  expect(await create()).not.toBe(first);
});

it.each([
  ['another page', 'icon', 1],
  ['the same page for another record', 'room', 2],
])('%s gets its own', async (_, component, id) => {
  const [first, second] = await Promise.all([create(), create(component, id)]);
  expect(second).not.toBe(first);
});

it('a modal that could not be made is tried again', async () => {
  // Fails once only, so the second attempt reaches the stub from `beforeEach`.
  vi.mocked(IonicModalController.prototype.create).mockRejectedValueOnce(new Error('no'));
  await expect(create()).rejects.toThrow('no');
  await expect(create()).resolves.toBeDefined();
});

it('an answer that is given while the modal opens is heard', async () => {
  vi.restoreAllMocks();
  const modal = await modals.create({ component: EmptyComponent });
  modal.addEventListener('ionModalWillPresent', () => void modal.dismiss(1, 'confirm'));
  await modal.present();
  // The answer is asked for only after the element has left the document, so it must have been
  // kept.
  await vi.waitFor(() => expect(modal.isConnected).toBe(false));
  expect(await modal.onWillDismiss()).toEqual({ data: 1, role: 'confirm' });
});
