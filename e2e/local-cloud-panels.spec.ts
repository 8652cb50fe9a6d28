/*
 * Drives the breaker panels and the printed directory of the local cloud through HTTP calls and
 * test controls. The first test writes records with `cloud.change` and polls until the simulated
 * hub has reacted, so its steps build on each other: the update is offered, then started, and the
 * hub is taken offline only after that. The second test calls the PDF route first without and then
 * with a token.
 */
import { demo, expect, test } from './support/app.ts';

const model = 'ResidentialBreakerPanel';

test('a hub finds and installs its firmware, and orders wait while it is offline', async ({ cloud }) => {
  const panel = () => cloud.named(model, 'Cabin Panel');
  const kitchen = () => cloud.named('ResidentialBreaker', 'Kitchen');
  const { id, online } = await panel();
  await cloud.change(model, id, { diagnosticData: { CHECK_FOR_FIRMWARE: true }, versionBSMRadio: 'KXB7553000000' });
  await expect.poll(panel).toMatchObject({ updateAvailability: 'UPDATE_AVAILABLE', updateVersion: '1.9.2.44' });
  await cloud.change(model, id, { updateStatus: 'STARTED' });
  const updated = { packageVer: '1.9.2.44', updateAvailability: 'UP_TO_DATE', updateStatus: '' };
  await expect.poll(panel).toMatchObject({ ...updated, versionBSMRadio: 'KXB7553000121' });

  // The `online` value read at the start is kept, because writing it back below is what lets the
  // waiting trip order through.
  await cloud.change(model, id, { online: null });
  await cloud.change('ResidentialBreaker', (await kitchen()).id, { remoteTrip: true });
  await new Promise((resolve) => setTimeout(resolve, 1000)); // an online hub would have acted by now
  expect(await kitchen()).toMatchObject({ currentState: 'ManualON' });
  await cloud.change(model, id, { online });
  await expect.poll(kitchen).toMatchObject({ currentState: 'SoftwareTrip', remoteTrip: false, rmsCurrent: 0 });
});

test('a directory is printed upside down on request, and never without a token', async ({ request }) => {
  const params = { panelName: 'Barn', breakerNames: '["Saw","Fan"]', reverse: true };
  expect((await request.get('/api/Residences/generatePdf', { params })).status()).toBe(401);
  const { id } = await (await request.post('/api/Person/login', { data: demo })).json();
  const reply = await request.get('/api/Residences/generatePdf', { params: { ...params, access_token: id } });
  // `[^]*` also spans line breaks, so the pattern matches only if breaker 2, Fan, is printed
  // before breaker 1, Saw.
  expect(await reply.text()).toMatch(/\(2 {2}Fan\)[^]*\(1 {2}Saw\)/);
});
