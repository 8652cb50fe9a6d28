import { filter, fromEvent, interval, Observable, takeUntil } from 'rxjs';
import { AsyncQueue, sleep, untilAborted } from '../../core/util/async';
import { ByteArrayContext } from '../../core/util/bytes';
import { codedError } from '../../core/util/errors';
import { getLoggerForName } from '../../core/util/logging';
import { optObject } from '../../core/util/values';
import {
  DeviceOtaBlockRequest,
  DeviceOtaJsonApi,
  DeviceOtaStatus,
  DeviceOtaStatusRecord,
} from '../../device-link/device-api/device-ota-json-api';
import { WireReply, WireRequest } from '../../device-link/json-socket/http-transport';
import { BleOtaProcessError } from '../models/ble-ota';

const logger = getLoggerForName('BleOtaServer');

const SILENCE_LIMIT_MS = 60_000;
/** A frame begins with its offset, the highest byte first. */
const OFFSET_BYTES = 4;
const reportedFields = ['status', 'version', 'hash', 'size', 'offset'];

export interface BleOtaLink {
  messages: Observable<unknown>;
  /** Bytes that one write takes. */
  mtu: number;
  isOpen(): boolean;
  send(message: unknown): Promise<unknown>;
  writeFrame(frame: ArrayBuffer): Promise<unknown>;
}

export interface BleOtaTransfer {
  version: string;
  image: Uint8Array;
  signature: Uint8Array;
  /** The device's last word on the transfer. The server adds reports and its own offset. */
  status: Partial<DeviceOtaStatusRecord>;
  onOffsetChange(): void;
  nextSequenceNumber(): number;
}

interface Answer {
  response: WireReply;
  afterwards?: () => Promise<void>;
}

const toBase64 = (bytes: Uint8Array) => new ByteArrayContext(bytes).toBase64();

/** The app in the server role: the device asks for signature and image, and reports how far it is. */
export class BleOtaServer {
  private readonly requests = new AsyncQueue();
  /** Apart from the requests, which never wait for frames. */
  private readonly frames = new AsyncQueue({ baseTimeout: 0 });
  private readonly closing = new AbortController();
  private readonly untilClosed = takeUntil(fromEvent(this.closing.signal, 'abort'));
  private isRoleOver = false;
  private lastMessageTime = 0;
  private lastFrameTime = 0;
  private begin!: () => void;
  private finish?: () => void;

  /** Listens from now on, for the first request may come right behind the manifest's reply. `serve` answers. */
  constructor(
    private readonly link: BleOtaLink,
    private readonly transfer: BleOtaTransfer,
  ) {
    const begun = new Promise<void>((resolve) => (this.begin = resolve));
    void this.requests.add(() => begun);
    link.messages.pipe(this.untilClosed, filter(isNoManifestReply)).subscribe((message) => {
      const sequenceNumber = transfer.nextSequenceNumber();
      this.lastMessageTime = Date.now();
      void this.requests.add(() => this.handleRequest(optObject(message) as WireRequest, sequenceNumber));
    });
  }

  /** Ends when the device has reported DOWNLOADED or ERROR. Fails when it falls silent. */
  serve(): Promise<void> {
    const served = new Promise<void>((resolve, reject) => {
      this.finish = resolve;
      interval(1000)
        .pipe(this.untilClosed)
        .subscribe(() => this.isSilentTooLong() && reject(codedError(BleOtaProcessError.STREAM_BROKEN)));
    });
    this.lastMessageTime = Date.now();
    this.begin();
    return untilAborted(served, this.closing.signal).finally(() => this.close());
  }

  /** Nothing more is sent. */
  close(): void {
    this.isRoleOver = true;
    this.closing.abort(BleOtaProcessError.DEAD_PROCESS);
    this.requests.destroy();
    this.frames.destroy();
  }

  private isSilentTooLong(): boolean {
    const now = Date.now();
    const [sinceMessage, sinceFrame] = [now - this.lastMessageTime, now - this.lastFrameTime];
    if (Math.min(sinceMessage, sinceFrame) < SILENCE_LIMIT_MS) return false;
    logger.error(
      `OTA server has been silent for too long!, now = ${now}, elapsedSinceLastReceivedMessage = ${sinceMessage}, elapsedSinceLastExternalBlockSend = ${sinceFrame}`,
    );
    return true;
  }

  private async handleRequest(request: WireRequest, sequenceNumber: number): Promise<void> {
    const label = `[sequenceNumber = ${sequenceNumber}]: `;
    try {
      const { response, afterwards } = this.route(request);
      await this.link.send({ ...response, sequenceNumber });
      if (afterwards) {
        logger.debug('running post server response action');
        afterwards().catch((error) => this.isRoleOver || logger.warn(`post-response action error ${label}`, error));
      }
    } catch (error) {
      if (this.closing.signal.aborted) return;
      logger.error(`handleOtaServerRequest() ERROR ${label}`, error);
      const response = DeviceOtaJsonApi.generateErrorResponse(request, 500, error, (error as Error)?.message);
      await this.link.send({ ...response, sequenceNumber }).catch((failure) => logger.fatal(label, failure));
    }
    if (this.isRoleOver) this.finish?.();
  }

  private route(request: WireRequest): Answer {
    const { method, url, body } = request;
    const ok = (body: unknown) => ({ response: DeviceOtaJsonApi.generateOkResponse(request, body) });
    switch (`${method} ${url}`) {
      case `GET ${DeviceOtaJsonApi.routeBlock()}`:
        return this.answerBlockRequest(request);
      case `GET ${DeviceOtaJsonApi.routeSignature()}`:
        return ok({ signature: toBase64(this.transfer.signature) });
      case `GET ${DeviceOtaJsonApi.routeTransferStatus()}`:
        return ok({ ...this.transfer.status });
      case `PUT ${DeviceOtaJsonApi.routeTransferStatus()}`:
        this.takeReport(optObject(body) as object);
        return ok({ ...this.transfer.status });
      default:
        return { response: { method, url, body, code: 400 } };
    }
  }

  private takeReport(report: object): void {
    const fields = Object.entries(report).filter(([name]) => reportedFields.includes(name));
    const { status } = Object.assign(this.transfer.status, Object.fromEntries(fields) as object);
    if (status !== DeviceOtaStatus.DOWNLOADED && status !== DeviceOtaStatus.ERROR) return;
    logger.info('received terminal status from firmware, flipping back to client role');
    this.isRoleOver = true;
  }

  private answerBlockRequest(request: WireRequest): Answer {
    const block = optObject(request.body) as DeviceOtaBlockRequest;
    const { version, offset, length } = block;
    const refuse = (error: BleOtaProcessError, message: string) => {
      logger.error(`generatePreconditionError(): ${message}`);
      return { response: DeviceOtaJsonApi.generateErrorResponse(request, 412, error, message) };
    };
    if (version !== this.transfer.version) {
      return refuse(BleOtaProcessError.VERSION_MISMATCH, `expected ${version} to be ${this.transfer.version}`);
    }
    if (!Number.isInteger(offset) || offset < 0) {
      return refuse(BleOtaProcessError.INVALID_OFFSET, 'expected offset to be a positive integer or zero');
    }
    if (!Number.isInteger(length) || length <= 0) {
      return refuse(BleOtaProcessError.INVALID_LENGTH, 'expected length to be a positive integer');
    }

    if (block.externalTransport === true) {
      logger.debug('external transport requested, will send data on OTA data characteristic instead of in response');
      const afterwards = () => this.frames.add(() => this.sendFrames(block));
      return { response: DeviceOtaJsonApi.generateOkResponse(request, block), afterwards };
    }
    this.recordOffset(offset);
    const data = toBase64(this.transfer.image.subarray(offset, offset + length));
    return { response: DeviceOtaJsonApi.generateOkResponse(request, { version, offset, length, data }) };
  }

  private async sendFrames(block: DeviceOtaBlockRequest): Promise<void> {
    const { offset, length, externalFramePayloadSize: wantedSize = 0, maxSendInterval = 0 } = block;
    const { image } = this.transfer;
    const size = Number.isInteger(wantedSize) && wantedSize > 0 ? wantedSize : this.link.mtu - OFFSET_BYTES;
    const spacing = Number.isInteger(maxSendInterval) ? maxSendInterval : 0;
    const end = Math.min(offset + length, image.length);
    for (let start = offset; start < end && !this.isRoleOver; start += size) {
      if (!this.link.isOpen()) return logger.warn('dropping out of external transport write loop due to invalid state');
      this.recordOffset(start);
      const payload = image.subarray(start, Math.min(end, start + size));
      const frame = new Uint8Array(OFFSET_BYTES + payload.length);
      new DataView(frame.buffer).setUint32(0, start);
      frame.set(payload, OFFSET_BYTES);
      logger.debug(`frame ${start} to ${start + payload.length}`);
      this.lastFrameTime = Date.now();
      await this.link.writeFrame(frame.buffer);
      const rest = spacing - (Date.now() - this.lastFrameTime);
      if (rest > 0) await sleep(rest);
    }
  }

  private recordOffset(offset: number): void {
    this.transfer.status.offset = offset;
    this.transfer.onOffsetChange();
  }
}

function isNoManifestReply(message: unknown): boolean {
  const { url, code } = optObject(message) as Partial<WireReply>;
  return url !== DeviceOtaJsonApi.routeManifest() || code === undefined;
}
