/*
 * Plays the cloud for one save: it answers the first look-up, leaves the changing request open,
 * and checks that a later look-up of the record settles the save.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import { buildEnvironment } from '../../../environments/build';
import { CloudAuth } from '../../cloud/cloud-auth';
import { AppPreferencesManagerService } from './app-preferences-manager.service';

it('a change without an answer is looked up, and has succeeded when the cloud has it', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting()] });
  TestBed.inject(CloudAuth).setToken({ id: 'token', userId: 7 });
  const cloud = TestBed.inject(HttpTestingController);
  const entry = TestBed.inject(AppPreferencesManagerService).manager.serializationContext.createEntry('order');
  const answer = async (method: string, path: RegExp, reply: object) => {
    // Advancing the clock by zero lets queued promise steps run, so the request is out before
    // expectOne looks for it.
    await vi.advanceTimersByTimeAsync(0);
    cloud.expectOne((request) => request.method === method && path.test(request.url)).flush(reply);
  };
  const record = { id: 3, appId: buildEnvironment.app_id, name: 'order', value: '1,2' };
  const save = entry.save('2,1');
  await answer('GET', /preferences$/, [record]);
  // The changing request stays unanswered. Five seconds later record 3 is read again, and because
  // it holds '2,1' already, save resolves instead of failing.
  await vi.advanceTimersByTimeAsync(5000);
  await answer('GET', /preferences\/3$/, { ...record, value: '2,1' });
  await expect(save).resolves.toBeUndefined();
});
