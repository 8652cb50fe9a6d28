/*
 * Lets a lazily loaded page fail twice and follows the service's questions until the page opens.
 * An unknown address is tried first and must bring no question.
 */
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { expect, it, onTestFinished, vi } from 'vitest';
import { DialogService } from '../../core/overlays/dialog.service';
import { AppSessionService } from '../../session/app-session.service';
import { UnreachablePagesService } from './unreachable-pages.service';

it('a page whose code does not come is offered again until it comes; an address without a page is not', async () => {
  const load = vi.fn().mockResolvedValue([]);
  // The tap on `/users` and the first new try use up both failures; the second new try gets the
  // empty route list. That makes two questions.
  for (let failure = 0; failure < 2; failure++) load.mockRejectedValueOnce(new TypeError('Failed to fetch'));
  const ask = vi.fn(async () => true);
  // With the server out of reach the service asks again; an answer would make it load the address
  // anew.
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')));
  onTestFinished(() => void vi.unstubAllGlobals());
  TestBed.configureTestingModule({
    providers: [
      provideRouter([{ path: 'users', loadChildren: load }]),
      { provide: DialogService, useValue: { ask } },
      { provide: AppSessionService, useValue: { didBootstrap: true } },
    ],
  });
  TestBed.inject(UnreachablePagesService);
  const router = TestBed.inject(Router);
  await expect(router.navigateByUrl('/nowhere')).rejects.toThrow();
  expect(ask).not.toHaveBeenCalled();
  await expect(router.navigateByUrl('/users')).rejects.toThrow('Failed to fetch');
  // The service's tries go on after the first navigation has been rejected, so the result has to
  // be waited for.
  await vi.waitFor(() => expect(router.url).toBe('/users'));
  expect(ask).toHaveBeenCalledTimes(2);
});
