import type { ResidentialBreaker } from '../../cloud/models/residential-breaker';
import type { ResidentialBreakerPanel } from '../../cloud/models/residential-breaker-panel';
import { assert } from '../../core/util/errors';
import { assertAckResponse, NgHttpClientLikeMethod } from '../../core/util/http-like';
import { getLoggerForName } from '../../core/util/logging';
import { isPopulatedString, jsonStringifySafe, optInteger, optObject } from '../../core/util/values';

const logger = getLoggerForName('LoadCenterDirectConnectionApi');

export interface PanelRequest {
  method: NgHttpClientLikeMethod;
  url: string;
  options: { body?: unknown };
}

export interface PanelNetworkList {
  ssids?: { id: number; ssid: string; signalStrength: number }[];
}

/** `messageType` is "ACK" when the hub carried the write out. */
export interface PanelAck {
  messageType?: string;
}

type Id = string | number | null | undefined;

/** Ids come from the hub. Escaped, and neither empty nor dots, they cannot lead to another route. */
function segment(id: string): string {
  assert(!/^\.{0,2}$/.test(id), 'invalid_id');
  return encodeURIComponent(id);
}

/** The local interface of a panel's hub. It only builds requests; `onRequest` decides how they travel. */
export class LoadCenterDirectConnectionApi {
  /** A hub answers to it before it has an id of its own. */
  static readonly defaultPanelId = '00000-00000-00000-00000';
  /** seconds */
  static readonly defaultBreakerDiscoveryTimeout = 120;
  static readonly assertAckResponse = assertAckResponse;

  static readonly toPanelId = (id: Id) => (isPopulatedString(id) ? id : this.defaultPanelId);
  static readonly toBreakerId = (id: Id) => String(id ?? '');

  static readonly routeApi = () => '/api';
  static readonly routeResidentialBreakerPanels = () => `${this.routeApi()}/residentialBreakerPanels`;
  static readonly routeResidentialBreakers = () => `${this.routeApi()}/residentialBreakers`;
  static readonly routePanelModel = (id: Id) =>
    `${this.routeResidentialBreakerPanels()}/${segment(this.toPanelId(id))}`;
  static readonly routePanelCertificate = (id: Id) => `${this.routePanelModel(id)}/certificate`;
  static readonly routePanelBreakers = (id: Id) => `${this.routePanelModel(id)}/residentialBreakers`;
  static readonly routeWifiNetworksWithRSSI = (id: Id) => `${this.routePanelModel(id)}/wifiSSIDsWithRSSI`;
  static readonly routeAddBreaker = (id: Id) => `${this.routePanelModel(id)}/AddBreaker`;
  static readonly routeStartBreakerDiscovery = (id: Id) => `${this.routePanelModel(id)}/discoverBreakersStart`;
  static readonly routeStopBreakerDiscovery = (id: Id) => `${this.routePanelModel(id)}/discoverBreakersStop`;
  static readonly routeWifiConnect = (id: Id) => `${this.routePanelModel(id)}/wifiConnect`;
  static readonly routeWifiDisable = (id: Id) => `${this.routePanelModel(id)}/wifiDisable`;
  static readonly routeBreakerModel = (id: Id) => `${this.routeResidentialBreakers()}/${segment(this.toBreakerId(id))}`;
  static readonly routeDeleteBreakerModel = (id: Id) => `${this.routeBreakerModel(id)}/delete`;
  static readonly routeTripBreaker = (id: Id) => `${this.routeBreakerModel(id)}/trip`;

  panelId = '';
  breakerId: Id;
  /** Sends the request and gives the reply's body, or a promise of it. */
  onRequest: (request: PanelRequest) => unknown = (request) => request;

  setTargetPanel(panelId: string): this {
    this.panelId = panelId;
    return this;
  }

  setTargetBreaker(breakerId: Id): this {
    this.breakerId = breakerId;
    return this;
  }

  // By id

  getApi(): Promise<unknown> {
    return this.get(Api.routeApi());
  }

  async getPanelInfoById(panelId: Id): Promise<ResidentialBreakerPanel> {
    return this.get(Api.routePanelModel(panelId));
  }

  async updatePanelInfoById(panelId: Id, attributes: object): Promise<PanelAck> {
    return this.post(Api.routePanelModel(panelId), attributes);
  }

  async getCertificateByPanelId(panelId: Id): Promise<string> {
    return this.get(Api.routePanelCertificate(panelId));
  }

  async getBreakersByPanelId(panelId: Id): Promise<ResidentialBreaker[]> {
    return this.get(Api.routePanelBreakers(panelId));
  }

  async getScannedWifiNetworksByPanelId(panelId: Id): Promise<PanelNetworkList> {
    return this.get(Api.routeWifiNetworksWithRSSI(panelId));
  }

  async addBreakerByPanelId(panelId: Id, breaker: object): Promise<ResidentialBreaker> {
    return this.post(Api.routeAddBreaker(panelId), breaker);
  }

  async startBreakerDiscoveryByPanelId(panelId: Id, seconds?: number): Promise<unknown> {
    const timeout = optInteger(seconds, Api.defaultBreakerDiscoveryTimeout);
    return this.post(Api.routeStartBreakerDiscovery(panelId), { timeout });
  }

  /** Gives the breakers that were found. */
  async stopBreakerDiscoveryByPanelId(panelId: Id): Promise<ResidentialBreaker[]> {
    return this.get(Api.routeStopBreakerDiscovery(panelId));
  }

  async setWifiCredentialsByPanelId(panelId: Id, ssid: string, passphrase: string): Promise<PanelAck> {
    return this.post(Api.routeWifiConnect(panelId), { ssid, passphrase });
  }

  async disableWifiByPanelId(panelId: Id): Promise<unknown> {
    return this.post(Api.routeWifiDisable(panelId), {});
  }

  async updateBreakerInfoById(breakerId: Id, attributes?: object): Promise<PanelAck> {
    return this.post(Api.routeBreakerModel(breakerId), optObject(attributes));
  }

  async deleteBreakerById(breakerId: Id): Promise<unknown> {
    return this.delete(Api.routeDeleteBreakerModel(breakerId));
  }

  async tripBreakerById(breakerId: Id): Promise<unknown> {
    return this.get(Api.routeTripBreaker(breakerId));
  }

  // On the target panel and breaker

  getDefaultPanelInfo = () => this.getPanelInfoById(Api.defaultPanelId);
  getPanelInfo = () => this.getPanelInfoById(this.panelId);
  updatePanelInfo = (attributes: object) => this.updatePanelInfoById(this.panelId, attributes);
  getCertificate = () => this.getCertificateByPanelId(this.panelId);
  getBreakers = () => this.getBreakersByPanelId(this.panelId);
  getScannedWifiNetworks = () => this.getScannedWifiNetworksByPanelId(this.panelId);
  addBreaker = (breaker: object) => this.addBreakerByPanelId(this.panelId, breaker);
  startBreakerDiscovery = (seconds?: number) => this.startBreakerDiscoveryByPanelId(this.panelId, seconds);
  stopBreakerDiscovery = () => this.stopBreakerDiscoveryByPanelId(this.panelId);
  setWifiCredentials = (ssid: string, passphrase: string) =>
    this.setWifiCredentialsByPanelId(this.panelId, ssid, passphrase);
  disableWifi = () => this.disableWifiByPanelId(this.panelId);
  updateBreaker = (attributes?: object) => this.updateBreakerInfoById(this.breakerId, attributes);
  deleteBreaker = () => this.deleteBreakerById(this.breakerId);
  tripBreaker = () => this.tripBreakerById(this.breakerId);

  // Sending

  get<Reply>(url: string, body: unknown = {}): Promise<Reply> {
    return this.sendRequest({ method: NgHttpClientLikeMethod.GET, url, options: { body } });
  }

  post<Reply>(url: string, body?: unknown): Promise<Reply> {
    return this.sendRequest({ method: NgHttpClientLikeMethod.POST, url, options: { body } });
  }

  delete<Reply>(url: string, body: unknown = {}): Promise<Reply> {
    return this.sendRequest({ method: NgHttpClientLikeMethod.DELETE, url, options: { body } });
  }

  async sendRequest<Reply>(request: PanelRequest): Promise<Reply> {
    logger.trace(`sendRequest(): ${jsonStringifySafe(request, null, '\t')}`);
    const reply = await this.onRequest(request);
    logger.trace(`sendRequest() got response: ${jsonStringifySafe(reply, null, '\t')}`);
    return reply as Reply;
  }
}

const Api = LoadCenterDirectConnectionApi;
