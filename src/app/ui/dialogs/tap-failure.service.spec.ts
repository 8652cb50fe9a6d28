/*
 * Lets a request fail while the sign-in stays, ends or changes, and counts the dialogs that
 * follow.
 */
import { TestBed } from '@angular/core/testing';
import { CloudAuth } from '../../cloud/cloud-auth';
import { AlertDialogManagerService } from './alert-dialog-manager.service';
import { TapFailureService } from './tap-failure.service';

it.each([
  ['who tapped', 'first', 1],
  ['nobody once they have signed out', null, 0],
  ['nobody who has signed in since', 'second', 0],
])('a tap that failed is told to %s', async (_, signInThen, dialogs) => {
  let signIn: string | null = 'first';
  const showGenericErrorAlert = vi.fn(async () => undefined);
  TestBed.configureTestingModule({
    providers: [
      { provide: CloudAuth, useValue: { getAccessTokenId: () => signIn } },
      { provide: AlertDialogManagerService, useValue: { showGenericErrorAlert } },
    ],
  });
  const takeBack = vi.fn();
  const watching = TestBed.inject(TapFailureService).watch(Promise.reject(new Error('no answer')), takeBack);
  // `watch` runs up to its first await at once, so it has already remembered "first" when the
  // sign-in changes here.
  signIn = signInThen;
  await watching;
  // The control takes the tap back in all three cases, even when nobody is told.
  expect(takeBack).toHaveBeenCalled();
  expect(showGenericErrorAlert).toHaveBeenCalledTimes(dialogs);
});
