/*
 * Sends the mock panel one request per row and compares the reply, then checks that the list of
 * breakers still has its length.
 */
import { describe, expect, it } from 'vitest';
import { MockLoadCenterBleServerService } from './mock-load-center-ble-server.service';

const panel = '/api/residentialBreakerPanels/00000-1';
const breaker = '/api/residentialBreakers/test-breaker-1';

describe('the mock panel', () => {
  // Where the expected body is { name: 'Sent' }, the panel has nothing of its own to say and
  // echoes the request.
  it.each([
    ['GET', `http://10.10.0.1:13107${panel}`, 200, { id: '00000-1' }],
    ['GET', `${panel}/certificate`, 400, { name: 'Sent' }],
    ['GET', '', 400, { name: 'Sent' }],
    ['POST', breaker, 200, { messageType: 'ACK', id: 'test-breaker-1', name: 'Sent' }],
    ['POST', `${panel}/AddBreaker`, 200, { name: 'Sent' }],
    ['DELETE', `${breaker}/delete`, 200, { removed: true }],
    ['PATCH', panel, 400, { name: 'Sent' }],
  ])('answers %s "%s" with %i and keeps its eight breakers', (method, url, code, body) => {
    // A new panel for each row keeps one row's writes out of the next.
    const mock = new MockLoadCenterBleServerService();
    // Matches a subset, so fields that a row does not name may hold anything.
    expect(mock.generateResponse({ method, url, body: { name: 'Sent' } })).toMatchObject({ method, url, code, body });
    expect(mock.generateResponse({ method: 'GET', url: `${panel}/residentialBreakers` }).body).toHaveLength(8);
  });
});
