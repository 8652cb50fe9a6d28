import { expect } from '@playwright/test';
import type { DemoSeed } from '../../local-cloud/demo-home.ts';

export interface LoggedRequest {
  method: string;
  path: string;
  query: Record<string, string>;
  body: any;
  status: number;
}

export interface Fault {
  method?: string;
  path: string;
  /** "withhold" carries the request out and keeps the reply back. */
  status?: number | 'hang' | 'withhold';
  delayMs?: number;
  times?: number;
}

/** How many times as fast as real ones the devices of a journey are. */
export const journeySpeed = 20;

/** What a test does to the local cloud behind the app's back. */
export class CloudControls {
  constructor(readonly address: string) {}

  async reset(seed: DemoSeed = 'demo'): Promise<void> {
    await this.post('reset', { seed });
    await this.post('hardware', { speed: journeySpeed });
  }

  /** Changes a record as the device itself or another person would. */
  change = (model: string, id: number | string, changes: object) => this.post(`records/${model}/${id}`, changes);
  fail = (fault: Fault) => this.post('faults', fault);
  reachable = (up: boolean) => this.post('reachable', { up });
  sockets = () => this.get('sockets');
  /** Until so many connections hear of the record, such as "IotSwitch/12". */
  untilSubscribed = (record: string, connections = 1) =>
    expect
      .poll(async () => (await this.sockets()).filter(({ subscriptions }: any) => subscriptions.includes(record)))
      .toHaveLength(connections);
  dropSockets = () => this.post('sockets', { action: 'drop' });
  revokeTokens = (email: string) => this.post('tokens/revoke', { email });
  mails = (): Promise<{ to: string; subject: string; links: string[] }[]> => this.get('mails');
  records = <T = any>(model: string): Promise<T[]> => this.get(`records/${model}`);

  async named<T = any>(model: string, name: string): Promise<T> {
    const found = (await this.records(model)).find((record) => record.name === name);
    expect(found, `${model} "${name}"`).toBeTruthy();
    return found;
  }

  /** The requests since the last call of `forget`, oldest first. */
  requests = (): Promise<LoggedRequest[]> => this.get('requests');
  writes = async () => (await this.requests()).filter((request) => request.method !== 'GET');
  forget = () => this.call('requests', { method: 'DELETE' });

  get = (path: string) => this.call(path);
  post = (path: string, body: object) =>
    this.call(path, { method: 'POST', body: JSON.stringify(body), headers: { 'content-type': 'application/json' } });

  async call(path: string, init?: RequestInit): Promise<any> {
    const reply = await fetch(`${this.address}/test/${path}`, init);
    const text = await reply.text();
    if (!reply.ok) throw new Error(`${path}: ${reply.status} ${text}`);
    return text ? JSON.parse(text) : undefined;
  }
}
