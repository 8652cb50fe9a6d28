/*
 * Sends feedback through SupportService with a fake cloud and a fake log upload, and checks the
 * message that arrives. The upload and the reply are handed to setUp(), so a case picks its own
 * way to succeed or fail. A failed upload must not hold the feedback back; a cloud that doesn't
 * reply must end it as false.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { NEVER, Observable, of } from 'rxjs';
import { afterEach, expect, it, vi } from 'vitest';
import { PersonApi } from '../../cloud/services';
import { fake } from '../../core/util/fake.testing';
import { AccountManagerService } from '../../session/account/account-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { LogManagerService } from './log-manager.service';
import { FeedbackCategory, SupportService } from './support.service';

/**
 * By default the cloud answers once with an empty object, which already counts as taken.
 */
function setUp(upload: () => Promise<unknown>, reply: Observable<unknown> = of({})) {
  const createUserFeedbacks = vi.fn(() => reply);
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: AppSessionService, useValue: fake<AppSessionService>({ waitForBootstrap: async () => true }) },
      { provide: AccountManagerService, useValue: fake<AccountManagerService>({ personId: 5 }) },
      { provide: PersonApi, useValue: { createUserFeedbacks } },
      { provide: LogManagerService, useValue: { uploadNativeLogFiles: upload } },
    ],
  });
  return { support: TestBed.inject(SupportService), createUserFeedbacks };
}

afterEach(() => vi.useRealTimers());

// Refusal, no record and a record without dataUrl must look the same to support: the failed status
// line and an empty appLogUrl.
it.each([
  ['is stored', async () => ({ dataUrl: 'https://logs/7' }), 'https://logs/7', 'https://logs/7'],
  ['is refused', () => Promise.reject(new Error('500')), 'Log File Upload Failed', ''],
  ['gets no reply of its own', async () => undefined, 'Log File Upload Failed', ''],
  ['gets no address', async () => ({ id: 7 }), 'Log File Upload Failed', ''],
])('sends the feedback when the log %s', async (_, upload, status, appLogUrl) => {
  const { support, createUserFeedbacks } = setUp(upload);
  expect(await support.sendUserFeedback('It flickers', FeedbackCategory.ProblemReport)).toBe(true);
  expect(createUserFeedbacks).toHaveBeenCalledExactlyOnceWith(5, {
    message: `It flickers\n\nLog Upload Status: ${status}`,
    allowResponse: true,
    category: 'ProblemReport',
    appLogUrl,
  });
});

it('gives up on a cloud that stays silent', async () => {
  // The fake clock moves on to the next timer by itself, so the wait for a reply from NEVER runs
  // out without real time passing.
  vi.useFakeTimers().setTimerTickMode('nextTimerAsync');
  expect(await setUp(async () => undefined, NEVER).support.sendUserFeedback('Hello')).toBe(false);
});
