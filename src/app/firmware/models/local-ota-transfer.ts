import { signal } from '@angular/core';
import { Subject } from 'rxjs';
import { retryLoop } from '../../core/util/retry';

export enum LocalOtaTransferState {
  IDLE = 'IDLE',
  STARTING = 'STARTING',
  DOWNLOADING_FROM_CLOUD = 'DOWNLOADING_FROM_CLOUD',
  TRANSFER_ACTIVE = 'TRANSFER_ACTIVE',
  PENDING_DEVICE_ONLINE_STATUS = 'PENDING_DEVICE_ONLINE_STATUS',
  TRANSFER_COMPLETE = 'TRANSFER_COMPLETE',
  TRANSFER_ERROR = 'TRANSFER_ERROR',
  /** There is no transfer. */
  NONE = 'NONE',
}

export enum WifiLocalUpdateError {
  IOT_DEVICE_OTA_START_FAILURE = 'IOT_DEVICE_OTA_START_FAILURE',
  FIRMWARE_FILE_DOWNLOAD_FAILURE = 'FIRMWARE_FILE_DOWNLOAD_FAILURE',
  LOCAL_WIFI_NETWORK_COMMUNICATION_FAILURE = 'LOCAL_WIFI_NETWORK_COMMUNICATION_FAILURE',
  IOT_DEVICE_REBOOT_FAILURE = 'IOT_DEVICE_REBOOT_FAILURE',
  INVALID_TRANSFER_STATE = 'ERR_INVALID_TRANSFER_STATE',
  INVALID_UPDATE_CONTEXT = 'ERR_INVALID_UPDATE_CONTEXT',
}

export interface LocalOtaTransferContext {
  metadata: { version: string };
  blockSize: number;
  download(): Promise<Uint8Array>;
}

export interface LocalOtaProgressEvent {
  state: LocalOtaTransferState;
  offset: number;
  max: number;
}

const State = LocalOtaTransferState;
const PIECE_ATTEMPTS = { max: 10, delay: 3000 };

/** Four plain numbers, so that nothing else gets into an address with it. */
export function isDeviceAddress(address: unknown): address is string {
  const numbers = typeof address === 'string' ? address.split('.') : [];
  const isByte = (number: string) => /^(0|[1-9]\d{0,2})$/.test(number) && Number(number) <= 255;
  return numbers.length === 4 && numbers.every(isByte) && address !== '0.0.0.0';
}

/** One transfer of an image to a device in the home's network. */
export class LocalOtaTransferStateMachine {
  static readonly ERR_TERMINATED = 'terminated';
  static readonly ERR_DESTROYED = 'destroyed';

  private readonly currentState = signal(State.IDLE);
  private readonly failure = signal<{ error: unknown; state: LocalOtaTransferState } | undefined>(undefined);
  private readonly image = signal<Uint8Array>(new Uint8Array());
  private readonly position = signal(0);
  private readonly events = new Subject<LocalOtaProgressEvent>();
  private readonly ending = new AbortController();

  /** Completes or fails with the transfer, and keeps no past events. */
  readonly progress = this.events.asObservable();
  /** Aborted when the transfer fails or is stopped. */
  readonly stopped = this.ending.signal;

  constructor(private readonly context: LocalOtaTransferContext) {}

  get state(): LocalOtaTransferState {
    return this.currentState();
  }

  get pending(): boolean {
    return this.state === State.IDLE;
  }

  get active(): boolean {
    return !this.pending && !this.finished;
  }

  get finished(): boolean {
    return this.state === State.TRANSFER_COMPLETE || this.state === State.TRANSFER_ERROR;
  }

  get error(): unknown {
    return this.failure()?.error;
  }

  /** The state in which it failed. */
  get errorState(): LocalOtaTransferState {
    return this.failure()?.state ?? State.NONE;
  }

  get hasErrorState(): boolean {
    return this.errorState !== State.NONE;
  }

  get wasTerminated(): boolean {
    return this.error === LocalOtaTransferStateMachine.ERR_TERMINATED;
  }

  get updateVersion(): string {
    return this.context.metadata.version;
  }

  /** Where the next piece begins. */
  get offset(): number {
    return this.position();
  }

  /** The image's length; 0 until it is downloaded. */
  get max(): number {
    return this.image().length;
  }

  get blockSize(): number {
    return this.context.blockSize;
  }

  get blockCount(): number {
    return Math.ceil(this.max / this.blockSize);
  }

  get defaultOffsetAdvancement(): number {
    return this.offset + this.blockSize;
  }

  makeStateTransition(next: LocalOtaTransferState): void {
    if (this.finished || next === this.state) return;
    this.currentState.set(next);
    this.emitCurrentProgress();
  }

  raiseError(error: unknown): void {
    if (this.finished) return;
    this.failure.set({ error, state: this.state });
    this.currentState.set(State.TRANSFER_ERROR);
    this.ending.abort('dead_context');
    this.events.error(error);
  }

  terminate(): void {
    this.raiseError(LocalOtaTransferStateMachine.ERR_TERMINATED);
  }

  destroy(): void {
    this.raiseError(LocalOtaTransferStateMachine.ERR_DESTROYED);
  }

  markTransferAsComplete(): void {
    this.makeStateTransition(State.TRANSFER_COMPLETE);
    this.events.complete();
  }

  async download(): Promise<void> {
    this.makeStateTransition(State.DOWNLOADING_FROM_CLOUD);
    this.image.set(await this.context.download());
  }

  /** `send` gives the device's answer: the offset that it wants next, which may lie behind, as often as it likes. */
  async sendImage(send: (piece: Uint8Array, offset: number) => Promise<unknown>): Promise<void> {
    this.makeStateTransition(State.TRANSFER_ACTIVE);
    while (this.offset < this.max) {
      const answer = await retryLoop(() => send(this.getTargetChunk(), this.offset), PIECE_ATTEMPTS, this.stopped);
      this.emitCurrentProgress();
      const wanted = parseInt(String(answer), 10);
      if (Number.isNaN(wanted)) this.advanceBlockOffset();
      else this.advanceBlockOffsetTo(wanted);
    }
  }

  getTargetChunk(): Uint8Array {
    return this.image().slice(this.offset, this.defaultOffsetAdvancement);
  }

  advanceBlockOffsetTo(target: number): void {
    this.position.set(Math.min(Math.max(target, 0), this.max));
  }

  advanceBlockOffset(): void {
    this.advanceBlockOffsetTo(this.defaultOffsetAdvancement);
  }

  emitCurrentProgress(): void {
    this.events.next({ state: this.state, offset: this.offset, max: this.max });
  }
}

type Machine = LocalOtaTransferStateMachine;

/** The machine without its operations. */
export type LocalOtaTransferStateMachineView = Readonly<{
  [Name in keyof Machine as Machine[Name] extends (...args: never[]) => unknown ? never : Name]: Machine[Name];
}>;
