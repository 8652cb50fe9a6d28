/*
 * Answers panel requests from two records in memory, the panel's status and its breakers. The
 * response engine hands each request to generateResponse, which cuts the URL down to its route,
 * reads or merges the records and returns a reply. Writes last until resetCachedAttributes
 * replaces both records, and every user of the service shares them.
 */
import { Injectable } from '@angular/core';
import type { ResidentialBreaker } from '../../cloud/models/residential-breaker';
import type { ResidentialBreakerPanel } from '../../cloud/models/residential-breaker-panel';
import { getLoggerForName } from '../../core/util/logging';
import { JsonSocketResponseEngine } from '../../developer/services/json-socket-response-engine';
import { WireReply, WireRequest } from '../../device-link/json-socket/http-transport';
import { BreakerModelType } from '../../load-center/models/breaker';
import { BreakerBranchType } from '../../load-center/models/breaker-types';

const logger = getLoggerForName('MockLoadCenterBleServerService');

/**
 * Splits "/api/residentialBreakerPanels/00000-1/certificate" into the id "00000-1" and the path
 * "/certificate"; without a further path the second group is "", not undefined.
 */
const PANEL_ROUTE = /^\/api\/residentialBreakerPanels\/([a-z\d-]+)(.*)$/i;
const BREAKER_ROUTE = /^\/api\/residentialBreakers\/([^/]+)$/;
const ACK = { messageType: 'ACK' };

const networks = [-75, -50, -25].map((signalStrength, n) => ({ ssid: `Test Network ${n + 1}`, signalStrength }));

/**
 * The id counts from 0 and the name from 1: n = 2 gives "test-breaker-2" named "Mock Breaker 3".
 * The spread comes last so that it can replace the model; n from 5 to 7 gives HSBMA.
 */
function generateMockBreakerForId(n: number): Partial<ResidentialBreaker> {
  return {
    id: `test-breaker-${n}`,
    name: `Mock Breaker ${n + 1}`,
    position: -1,
    poles: 1,
    branchType: BreakerBranchType.NONE,
    model: n >= 5 ? BreakerModelType.HSBMA : 'QBR120',
    ...(n === 2 && { updateStatus: 'UPDATING', model: 'ABC123' }),
  };
}

/** A hub in memory, for a set-up in a developer's browser. Its list of breakers neither grows nor shrinks. */
@Injectable({ providedIn: 'root' })
export class MockLoadCenterBleServerService {
  readonly responseEngine = new JsonSocketResponseEngine('MockLoadCenterBleServerService', (request) =>
    this.generateResponse(request as Partial<WireRequest>),
  );

  private cachedStatus: Partial<ResidentialBreakerPanel> = {};
  private cachedBreakers: Partial<ResidentialBreaker>[] = [];

  constructor() {
    this.resetCachedAttributes();
  }

  /**
   * Puts new objects in place of the old ones, which also undoes an id taken over from a request.
   */
  resetCachedAttributes(): void {
    this.cachedStatus = { id: '00000-00000-00000-MOCKS', name: 'Mock Breaker Panel', versionBSMRadio: 'KXB7553000102' };
    this.cachedBreakers = Array.from({ length: 8 }, (_, n) => generateMockBreakerForId(n));
  }

  /** What a scan hears of three hubs. */
  getAdvertisements() {
    // Gives the strengths -75, -50 and -25, so the hubs differ in signal.
    return [0, 1, 2].map((n) => ({
      id: `mock-load-center-${n}`,
      name: `HDATA_000${n}_1.0.${n}`,
      rssi: 25 * n - 75,
      advertising: new Uint8Array([0, n]).buffer,
    }));
  }

  /** It takes on whatever id it is addressed by. */
  generateResponse({ method = '', url = '', body = {} }: Partial<WireRequest>): WireReply {
    // Drops the scheme and host. Without "/api", indexOf gives -1, which Math.max raises to 0, so
    // the URL stays whole instead of shrinking to its last character.
    const route = url.slice(Math.max(url.indexOf('/api'), 0));
    const [, panelId, panelPath] = PANEL_ROUTE.exec(route) ?? [];
    if (panelId) this.cachedStatus.id = panelId;
    // An undefined body falls back to the request's own through the default parameter; the echoes
    // rely on this.
    const reply = (code: number, replyBody: unknown = body) => ({ method, url, code, body: replyBody });

    switch (method) {
      case 'GET': {
        // The "/" keeps an empty URL from matching the "" key, which stands for the panel's
        // status; it finds nothing and gets 400.
        const found = this.read(panelId ? panelPath : route || '/');
        return reply(found ? 200 : 400, found);
      }
      case 'PUT':
      case 'POST': {
        const breakerId = BREAKER_ROUTE.exec(route)?.[1];
        // Only an exact "" means the panel itself. For "/AddBreaker" there is neither a panel nor
        // a breaker record, so the reply is 200 with the request echoed.
        const record = panelPath === '' ? this.cachedStatus : this.cachedBreakers.find(({ id }) => id === breakerId);
        // Object.assign changes the stored record, so later reads see the new values; the reply is
        // a copy with the acknowledgement added.
        return reply(200, record && { ...ACK, ...Object.assign(record, body) });
      }
      case 'DELETE':
        return reply(200, { removed: true });
      default:
        logger.warn('generateResponse() fell into default case, echoing request');
        return reply(400);
    }
  }

  private read(path: string): unknown {
    // Built on each call, because a reset replaces the records and a stored map would keep the old
    // ones.
    return new Map<string, unknown>([
      ['/api', { message: 'hello from Mocked Load Center API! (See MockLoadCenterBleServerService)' }],
      ['', this.cachedStatus],
      ['/wifiSSIDsWithRSSI', { ssids: networks }],
      ['/residentialBreakers', this.cachedBreakers],
      ['/discoverBreakersStop', this.cachedBreakers],
      ['/discoverBreakersStart', { discoveryStarted: true }],
    ]).get(path);
  }
}
