/*
 * Carries out what a set-up needs from the hub: reading its record, writing settings and breakers,
 * discovery, joining a network and the factory reset. An `initialize...` method starts a flow by
 * clearing the shared state and choosing a transport, to which `sendRequest` then passes the
 * requests of the inner direct-connection API. Panel records come back through `takePanel` into
 * the set-up service, which also holds the breakers and the abort signal of the flow. Long methods
 * take that signal at their start, so work left over from an ended flow fails instead of acting on
 * the next one.
 */
import { inject, Injectable } from '@angular/core';
import { Observable } from 'rxjs';
import { buildEnvironment } from '../../../environments/build';
import type { ResidentialBreaker } from '../../cloud/models/residential-breaker';
import type { ResidentialBreakerPanel } from '../../cloud/models/residential-breaker-panel';
import { injectLater } from '../../core/inject-later';
import { AppPlatform } from '../../core/platform/app-platform';
import { mapAsync, regardless, sleep } from '../../core/util/async';
import { runProfiledWithTimeout } from '../../core/util/async-action-profiler';
import { assert } from '../../core/util/errors';
import { assertAckResponse, isHttpSuccessEntry } from '../../core/util/http-like';
import { getLoggerForName } from '../../core/util/logging';
import { isPopulatedString, optJsonStringifySafe, optString } from '../../core/util/values';
import { VantraSmartBleDevice } from '../../device-link/ble/vantra-smart-ble-device';
import {
  LoadCenterDirectConnectionApi,
  PanelRequest,
} from '../../device-link/panel-api/load-center-direct-connection-api';
import { WifiDirectConnectionStateMachineService } from '../../device-link/wifi/wifi-direct-connection-state-machine.service';
import { WiFiNetworkInfo } from '../../device-link/wifi/wifi-network-info';
import { WifiNetworkSelectionService } from '../../device-link/wifi/wifi-network-selection.service';
import { getDisplayableBreakersFromList } from '../../load-center/models/breaker-groups';
import { BreakerDiscoveryProgress } from '../../load-center/models/breaker-setup';
import { BaseUrlManagerService } from '../../session/connection/base-url-manager.service';
import { LoadCenterEnrollmentFlowType } from '../models/enrollment-flow';
import { BreakerSetupApi } from './breaker-setup-api';
import { DiscoveringHub, runHubBreakerDiscovery } from './hub-breaker-discovery';
import { LoadCenterEnrollmentUtilityService } from './load-center-enrollment-utility.service';
import { PanelSetupTarget, PanelSetupTargetService } from './panel-setup-target.service';
import { LoadCenterEnrollmentTransport } from './transports/load-center-enrollment-transport';

const logger = getLoggerForName('LoadCenterCompositeEnrollmentApiService');

const REQUEST_TIMEOUT_MS = 10_000;
/**
 * Stands in only for null or undefined, so a strength that the hub reports as 0 is kept.
 */
const UNREPORTED_STRENGTH = -1000;
/** How a hub writes a name that is no text. */
const ESCAPED_BYTES = /(\\x[\da-f]{2}){2}/i;

type Panel = ResidentialBreakerPanel;

/** All that a set-up asks of the hub itself, over the transport that its flow has chosen. */
@Injectable({ providedIn: 'root' })
export class LoadCenterCompositeEnrollmentApiService implements BreakerSetupApi {
  static allowBluetoothTransportUsage = true;
  static allowFullEnrollmentViaBluetooth = false;

  private readonly setup = inject(LoadCenterEnrollmentUtilityService);
  private readonly directConnection = inject(WifiDirectConnectionStateMachineService);
  private readonly networks = inject(WifiNetworkSelectionService);
  private readonly baseUrls = inject(BaseUrlManagerService);
  private readonly mockTarget = injectLater(() =>
    import('../mocks/mock-panel-setup-target.service').then((m) => m.MockPanelSetupTargetService),
  );

  private readonly api = new LoadCenterDirectConnectionApi();
  private target: PanelSetupTarget = inject(PanelSetupTargetService);
  private transport?: LoadCenterEnrollmentTransport;
  private discovery?: AbortController;
  /** The hub has confirmed its reset and can't be asked again; the cloud may still hold its panel. */
  private resetPanelId?: string;

  constructor() {
    // The inner API builds the requests and knows no transport. Through this hook a change of
    // transport takes effect without a new API object.
    this.api.onRequest = (request) => this.sendRequest(request);
  }

  // Flows

  initializeForFullBleEnrollmentFlow(): Promise<void> {
    this.reset();
    return this.redirectEnrollmentFlowToBle();
  }

  initializeForFullWifiEnrollmentFlow(): Promise<void> {
    this.reset();
    return this.redirectEnrollmentFlowToWifi();
  }

  async initializeForBleFactoryResetFlow(): Promise<void> {
    await this.initializeForFullBleEnrollmentFlow();
    // Has to follow the start of the flow, whose `reset` puts the type back to STANDARD. The two
    // methods below set their type and panel last for the same reason.
    this.setup.flowType = LoadCenterEnrollmentFlowType.BLE_FACTORY_RESET;
  }

  async initializeReconfigurationFlowForPanel(panel: Panel): Promise<void> {
    await this.initializeForFullWifiEnrollmentFlow();
    this.setup.cachedPanelInfo = panel;
    this.setup.flowType = LoadCenterEnrollmentFlowType.RECONFIGURATION;
  }

  async initializeReplacementFlowForPanel(panel: Panel): Promise<void> {
    await this.initializeForFullWifiEnrollmentFlow();
    this.setup.cachedPanelInfo = panel;
    // Kept apart from the cached panel, whose id is overwritten as soon as the new hub answers.
    // With 'OLD' cached and a hub that says 'NEW', this is the only place that still knows 'OLD'.
    this.setup.breakerPanelPreviousId = panel.id;
    this.setup.flowType = LoadCenterEnrollmentFlowType.REPLACEMENT;
  }

  redirectEnrollmentFlowToBle(): Promise<void> {
    return this.useTransport('bluetooth');
  }

  redirectEnrollmentFlowToWifi(): Promise<void> {
    // A hub that answers gives true. Silence or a record without an id makes the promise reject
    // rather than give false.
    this.directConnection.onTestForWifiDirectConnection = async () => !!(await this.ping());
    return this.useTransport('wifi');
  }

  /** What leaving a flow does: work under way stops, and the link closes. */
  endFlow(): Promise<void> {
    // Comes before the closing of the link, so that running work is stopped even if the link is
    // slow to close or fails to.
    this.setup.endFlow();
    return this.disconnectCurrentTransport();
  }

  // The connection

  get bluetooth(): PanelSetupTarget['bluetooth'] {
    return this.target.bluetooth;
  }

  /**
   * With the flags as they stand, a standard flow gets false without the phone's Bluetooth being
   * asked, while a replacement or reconfiguration depends on what the phone reports. Turning the
   * first flag off rules out Bluetooth for them all.
   */
  async determineSilentP2pConnectionAvailability(): Promise<boolean> {
    const { allowBluetoothTransportUsage, allowFullEnrollmentViaBluetooth } = LoadCenterCompositeEnrollmentApiService;
    const isAllowed =
      allowBluetoothTransportUsage && (allowFullEnrollmentViaBluetooth || !this.setup.isFullEnrollmentFlow);
    return isAllowed && this.bluetooth.determineBluetoothAvailability();
  }

  async establishBluetoothTransport(device: VantraSmartBleDevice): Promise<void> {
    // The device may be another hub. A reset remembered from the last one would make
    // `factoryResetPanel` skip the request to this one.
    this.resetPanelId = undefined;
    await this.bluetooth.openSocketConnection(device);
    await this.initializeDirectConnection();
  }

  disconnectCurrentTransport(): Promise<void> {
    return this.bluetooth.closeActiveSocketConnection();
  }

  async initializeDirectConnection(): Promise<void> {
    // Has to come first: the record supplies the panel id for later requests, and its
    // `commissioned` decides which attributes are published. In the other order, a hub that is set
    // up could lose its own values to the defaults.
    await this.getPanelInfo();
    await this.publishPanelSetupAttributes();
  }

  // The panel

  ping(): Promise<Panel> {
    return this.getPanelInfo();
  }

  async getPanelInfo(): Promise<Panel> {
    return this.takePanel(await this.api.getDefaultPanelInfo());
  }

  async loadBreakerPanelInfoById(panelId: string): Promise<Panel> {
    return this.takePanel(await this.api.getPanelInfoById(panelId));
  }

  async updatePanelInfo(attributes: Partial<Panel> & { hcsHostName?: string }): Promise<void> {
    await assertAckResponse(await this.api.updatePanelInfo(attributes));
    // Reached only after the ACK, so the cache doesn't claim what the hub hasn't taken. All that
    // was sent is merged in: after `finalizeConnectedPanelSetup` the cached panel is commissioned
    // too, and later publishing sends only changed attributes.
    this.setup.cachedPanelInfo = attributes;
  }

  /** False when there is nothing to send. After a failure the attributes are still due. */
  async publishPanelSetupAttributes(): Promise<boolean> {
    if (!this.setup.hasSetupAttributesConfigured) {
      logger.warn('setup attributes not configured, skipping call');
      return false;
    }
    const { hcsHostName } = this.baseUrls;
    await this.updatePanelInfo({ ...this.setup.attributesToPublish, hcsHostName, ...this.residenceReset() });
    // Cleared last, since an error above must leave it true. A timeout followed by a second call
    // thus sends the attributes again, and a third call returns false.
    this.setup.hasSetupAttributesConfigured = false;
    return true;
  }

  finalizeConnectedPanelSetup(): Promise<void> {
    return this.updatePanelInfo({ pollBreakers: true, commissioned: true });
  }

  /** Once the hub has confirmed, another call goes on with the wait for the internet. */
  async factoryResetPanel(pauseMs = 5000): Promise<void> {
    // Read before the first wait, because the getter gives the signal of whichever flow runs at
    // that moment. Read later, it could belong to a flow that this reset has nothing to do with.
    const { flowEnded } = this.setup;
    if (this.resetPanelId === undefined) {
      await this.bluetooth.restoreSocketConnection(); // an earlier try may have broken it
      const { id } = await this.getPanelInfo();
      logger.warn(`resetting ${id}`);
      await this.updatePanelInfo({ factoryReset: true, ...this.residenceReset() });
      // Set right after the ACK and before the steps that can still fail. If the phone then stays
      // offline, the next call skips this block and goes on with the wait.
      this.resetPanelId = id;
      await this.disconnectCurrentTransport().catch((error) => logger.warn('could not close the link: ', error));
      await sleep(pauseMs);
    }
    // A local copy, as the start of another flow clears the field while this one waits.
    const panelId = this.resetPanelId;
    await this.directConnection.waitForOnlineState(undefined, flowEnded);
    // The person has the panel in hand, and the cloud may never have known it.
    await regardless(this.target.cloud.removePanelById(panelId));
    this.resetPanelId = undefined;
    logger.info('factory reset procedure complete!');
  }

  /** As Base64. */
  async encryptPayloadWithCertificate(payload: unknown): Promise<string> {
    const [certificate, { CryptoRSA }] = await Promise.all([
      this.api.getCertificate(),
      import('../../core/util/cipher'),
    ]);
    // `btoa` accepts only characters up to code 255, so the cipher has to return a binary string
    // and not Unicode text.
    return btoa(CryptoRSA.encrypt(certificate, optJsonStringifySafe(payload)));
  }

  // Its breakers. There is one panel at the other end, so no id is needed; the set-up's state applies the writes to its map.

  async getBreakersByPanelId(): Promise<ResidentialBreaker[]> {
    return breakerList(await this.api.getBreakers());
  }

  /** They become the set-up's breakers. */
  async getBreakers(): Promise<ResidentialBreaker[]> {
    return this.setup.setPanelBreakers(await this.getBreakersByPanelId());
  }

  async getDisplayableBreakers(): Promise<ResidentialBreaker[]> {
    return getDisplayableBreakersFromList(await this.getBreakers());
  }

  async doesConnectedLoadCenterHaveDiscoveredBreakers(): Promise<boolean> {
    // Asks the hub only if it reports more breakers than are stored. With 12 reported and 0 stored
    // the list is loaded, and the answer is true if 12 are stored afterwards. A panel that reports
    // none gives false without a request.
    if (this.setup.panelBreakerCount > this.setup.mappedBreakerCount) await this.getBreakers();
    return this.setup.hasConfiguredBreakers();
  }

  /**
   * `id` is spread last, so it wins over an id inside the attributes.
   */
  createBreakerById(id: string, attributes: ResidentialBreaker): Promise<ResidentialBreaker> {
    return this.api.addBreaker({ ...attributes, id });
  }

  async patchBreakerById(breakerId: string, changes: Partial<ResidentialBreaker>): Promise<void> {
    await assertAckResponse(await this.api.updateBreakerInfoById(breakerId, changes));
  }

  setBreakerIdentifyStateById(breakerId: string, blinkLED: boolean): Promise<void> {
    return this.patchBreakerById(breakerId, { blinkLED });
  }

  removeBreakerById(breakerId: string): Promise<unknown> {
    return this.api.deleteBreakerById(breakerId);
  }

  tripBreakerById(breakerId: string): Promise<unknown> {
    return this.api.tripBreakerById(breakerId);
  }

  /** Ends an earlier discovery, and ends with the flow. */
  runBreakerDiscoveryProcessByPanelId(): Observable<BreakerDiscoveryProgress> {
    // Two discoveries would store into the same breaker map, so the former is aborted before its
    // controller is replaced.
    this.discovery?.abort('overwritten');
    const discovery = (this.discovery = new AbortController());
    // Ties this discovery to the flow of this moment. The signal can't have fired yet, as
    // `endFlow` puts a new controller in place of the one it aborts.
    this.setup.flowEnded.addEventListener('abort', () => discovery.abort());
    const hub: DiscoveringHub = {
      start: (seconds) => this.api.startBreakerDiscovery(seconds),
      ping: () => this.ping(),
      stop: async () => breakerList(await this.api.stopBreakerDiscovery()),
      store: (breakers) => this.setup.initializeBreakerSetupIterator(breakers),
    };
    return runHubBreakerDiscovery(hub, this.target.discoverySeconds, discovery.signal);
  }

  // The home's network

  async getWifiNetworks(): Promise<WiFiNetworkInfo[]> {
    const reply = await this.api.getScannedWifiNetworks();
    logger.info('getWifiNetworks(): ', reply);
    // Ids are given before the filter below, so a network without its own id is numbered by its
    // place in the hub's full list: if the first of two is dropped, the second keeps id 1. A reply
    // without `ssids` gives an empty list.
    const networks = (reply.ssids ?? []).map(
      (raw, index) =>
        new WiFiNetworkInfo({
          id: raw.id ?? index,
          ssid: optString(raw.ssid),
          signalStrength: raw.signalStrength ?? UNREPORTED_STRENGTH,
          extras: { raw },
        }),
    );
    // Two escaped bytes in a row, as in Caf\xC3\xA9, mark a name that can't be shown. A single
    // one, as in One\x20, passes.
    return mapAsync(
      networks.filter((network) => network.hasDisplayableSsid() && !ESCAPED_BYTES.test(network.displaySsid)),
      (network) => this.networks.upsertNetworkWithLoadedMetadata(network),
    );
  }

  /**
   * The hub closes its access point, maybe before its answer is through. So only its refusal fails this at once; otherwise
   * it ends when the phone is back on the internet, and the cloud tells whether the hub has joined.
   */
  async joinTargetNetwork(): Promise<void> {
    const { flowEnded } = this.setup;
    const { targetNetwork, wifiPassword } = this.networks;
    // The error becomes a value, so that `finishNetworkJoin` can tell a refusal from a lost or
    // garbled answer.
    const reply = await this.api.setWifiCredentials(targetNetwork?.ssid ?? '', wifiPassword).catch((error) => error);
    // The `catch` above has also swallowed the abort thrown by `sendRequest`. Without this check a
    // join whose flow is over would go on to wait for the internet.
    flowEnded.throwIfAborted();
    await this.target.finishNetworkJoin(reply, flowEnded);
  }

  async joinEthernetNetwork(): Promise<void> {
    const { flowEnded } = this.setup;
    // The hub may drop the connection before it answers.
    await this.api.disableWifi().catch((error) => logger.warn('caught error while disabling wifi: ', error));
    flowEnded.throwIfAborted();
    await this.directConnection.waitForOnlineState(undefined, flowEnded);
  }

  private reset(): void {
    this.setup.reset();
    this.networks.resetNetworkCache();
    // The former hub's id must not end up in requests to the next one; `takePanel` sets the new id
    // with the first record.
    this.api.panelId = '';
    this.resetPanelId = undefined;
  }

  private async useTransport(way: 'wifi' | 'bluetooth'): Promise<void> {
    const transport = await this.chooseTarget(way);
    await transport.initializeForFullEnrollmentFlow();
  }

  /** In a developer's browser the panel is a mock. Nothing else asks whether it is. */
  private async chooseTarget(way: 'wifi' | 'bluetooth'): Promise<LoadCenterEnrollmentTransport> {
    // Comes before the two lines below, which take cloud and transport from the target. The mock
    // then stays the target for later flows as well.
    if (!AppPlatform.isNativeShell && !buildEnvironment.production) this.target = await this.mockTarget();
    // Hub and cloud have to come from the same target, or a mock panel would be claimed in the
    // real cloud.
    this.setup.cloud = this.target.cloud;
    return (this.transport = this.target[way]);
  }

  /** A reply that comes after its flow has ended reaches nobody. */
  private async sendRequest(request: PanelRequest): Promise<unknown> {
    const { flowEnded } = this.setup;
    const transport = this.transport ?? (await this.chooseTarget('wifi')); // a page may be opened without a flow
    const response = await runProfiledWithTimeout(() => transport.sendTransportRequest(request), REQUEST_TIMEOUT_MS);
    // Stands between the reply and its callers, so neither a late record nor a late ACK can change
    // the state of a newer flow.
    flowEnded.throwIfAborted();
    // A missing or null body leaves the whole response as the value. { code: 404 } is then thrown
    // with its code still readable, whereas { code: 500, body: { error } } throws only the body.
    const value = response.body ?? response;
    if (!isHttpSuccessEntry(response)) throw value;
    return value;
  }

  /** Whatever else answers at the hub's address is no hub. */
  private takePanel(panel: Panel): Panel {
    // Checked before anything is stored, so a foreign answer leaves the known panel as it was.
    assert(isPopulatedString(panel.id), 'invalid_panel_record');
    this.api.panelId = panel.id;
    this.setup.cachedPanelInfo = panel;
    return panel;
  }

  /** For developers. */
  private residenceReset(): Partial<Panel> {
    if (buildEnvironment.production || !this.setup.resetPanelResidenceIdOnAttributePublish) return {};
    logger.warn('inserting residence ID reset (developer only option!)');
    // Null and not undefined: JSON drops undefined members, and so does the merge into the cached
    // panel.
    return { residenceId: null };
  }
}

function breakerList(reply: ResidentialBreaker[]): ResidentialBreaker[] {
  // Fails before the list reaches the set-up's map, so a reply of another shape leaves the stored
  // breakers untouched.
  assert(Array.isArray(reply), 'invalid_breaker_list');
  return reply;
}
