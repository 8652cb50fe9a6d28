/*
 * Plays one log upload against Angular's HTTP testing backend, which takes two requests: one
 * creates the record, the next sends the form to the address with that record's id. The two cases
 * differ in the last reply, which decides between the record and undefined.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import { CloudAuth } from '../cloud/cloud-auth';
import { NgLogFileStream } from '../core/logging/log-file-stream';
import { fake } from '../core/util/fake.testing';
import { NgLogTransferManager } from './log-transfer-manager';

it.each([
  ['the record', { id: 7, dataUrl: 'https://cloud/7' }],
  ['nothing when the cloud names another record', { id: 8 }],
])('uploads the log files and gives %s', async (_, reply) => {
  const form = new FormData();
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      { provide: NgLogFileStream, useValue: fake<NgLogFileStream>({ createUploadForm: async () => form }) },
    ],
  });
  TestBed.inject(CloudAuth).setToken({ id: 'token', userId: 5 });
  const http = TestBed.inject(HttpTestingController);
  const upload = TestBed.inject(NgLogTransferManager).uploadNativeLogFiles('APP', '1.0');
  // The first request leaves within the call itself, so no wait is needed here.
  const create = http.expectOne(({ url }) => url.endsWith('/api/AppLogs'));
  expect(JSON.parse(create.request.body)).toMatchObject({
    appId: 'APP',
    appVersion: '1.0',
    comment: '',
    personId: 5,
    osVersion: '',
  });
  create.flush({ id: 7 });
  // The service awaits both the record and the form before it posts; this lets those promises
  // settle, else the second request wouldn't exist yet.
  await new Promise((resolve) => setTimeout(resolve));
  const transfer = http.expectOne(({ url }) => url.endsWith('/api/AppLogs/uploadLog?id=7'));
  expect([transfer.request.body, transfer.request.headers.get('Authorization')]).toEqual([form, 'token']);
  transfer.flush(reply);
  expect(await upload).toEqual(reply.id === 7 ? reply : undefined);
});
