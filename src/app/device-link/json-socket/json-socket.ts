import { filter, map, Observable, OperatorFunction } from 'rxjs';
import { AsyncQueue } from '../../core/util/async';
import { bufferUntil, RxDuplex, splitMap } from '../../core/util/streams';
import { jsonParseSafe, optJsonStringifySafe } from '../../core/util/values';
import { Chunk, JsonSocketUtility } from './json-socket-utility';

export enum JsonSocketContentType {
  arraybuffer = 'arraybuffer',
  text = 'text',
  json = 'json',
}

export interface JsonSocketOptions {
  /** Bytes that the link takes in one write. */
  maxPacketSize: number;
  terminator: string;
  /** The terminator stays in the text that is parsed. */
  inclusiveTerminator: boolean;
}

/** A link that carries bytes both ways. */
export type ByteDuplex = RxDuplex<ArrayBuffer, Chunk>;

/** Joins text chunks into packets, each with its terminator. */
export function bufferPacket(socket: Pick<JsonSocketOptions, 'terminator'>): OperatorFunction<string, string> {
  const splitAroundTerminator = (text: string) =>
    text.split(socket.terminator).flatMap((piece, index) => (index ? [socket.terminator, piece] : [piece]));
  return (chunks) =>
    chunks.pipe(
      splitMap(splitAroundTerminator),
      bufferUntil((piece) => piece === socket.terminator),
      map((pieces) => pieces.join('')),
    );
}

/** The bottom layer, which tells its socket when it gets another link. */
class BufferLayer extends RxDuplex<ArrayBuffer, Chunk> {
  constructor(private readonly onNewLink: () => void) {
    super();
  }

  override setReceiverSource(stream: Observable<Chunk>): void {
    this.onNewLink();
    super.setReceiverSource(stream);
  }
}

/** Carries JSON values, each ended by a terminator, over a link whose single writes are small. */
export class JsonSocket implements JsonSocketOptions {
  static readonly defaults: JsonSocketOptions = { maxPacketSize: 20, terminator: '\0', inclusiveTerminator: false };

  maxPacketSize: number;
  terminator: string;
  inclusiveTerminator: boolean;
  bufferQueue = new AsyncQueue();

  readonly bufferLayer: ByteDuplex = new BufferLayer(() => this.startAfresh());
  readonly textLayer = new RxDuplex<string>();
  readonly jsonLayer = new RxDuplex<unknown>();

  constructor(options: Partial<JsonSocketOptions> = {}) {
    const settings = { ...JsonSocket.defaults, ...options };
    this.maxPacketSize = settings.maxPacketSize;
    this.terminator = settings.terminator;
    this.inclusiveTerminator = settings.inclusiveTerminator;
    this.textLayer.bind((text) => this.sendTextAsBufferChunks(text));
    this.jsonLayer.bind((value) => this.sendJsonAsText(value));
    this.startAfresh();
  }

  /** Sends when subscribed, and gives everything that the layer receives from then on. */
  send(value: unknown, type: string = JsonSocketContentType.json): Observable<unknown> {
    return this.jsonLayer.requestForStream<unknown>(value, this.getLayerByType(type).getResponseStream());
  }

  setReceiverSource(stream: Observable<Chunk>): void {
    this.bufferLayer.setReceiverSource(stream);
  }

  /** Connects two sockets back to back. */
  establishDuplexWith(other: JsonSocket): void {
    this.setReceiverSource(other.bufferLayer.onDidTransmit);
    other.setReceiverSource(this.bufferLayer.onDidTransmit);
  }

  destroy(): void {
    this.jsonLayer.destroy();
    this.textLayer.destroy();
    this.bufferLayer.destroy();
    this.bufferQueue.destroy();
  }

  getLayerByType(type: string): ByteDuplex | RxDuplex<string> | RxDuplex<unknown> {
    if (type === 'arraybuffer') return this.bufferLayer;
    return type === 'text' ? this.textLayer : this.jsonLayer;
  }

  getTerminatedText(text: string): string {
    return JsonSocketUtility.optAppend(text, this.terminator);
  }

  getTerminatedTextFromJson(value: unknown): string {
    return this.getTerminatedText(optJsonStringifySafe(value));
  }

  /** Cut by bytes, so a character may end in the next piece. */
  getBufferChunksFromText(text: string): ArrayBuffer[] {
    return JsonSocketUtility.bufferChunks(JsonSocketUtility.parseArrayBuffer(text), this.maxPacketSize);
  }

  /** The pieces go out in one unbroken run, which a failed write ends. */
  async sendBufferChunks(pieces: ArrayBuffer[]): Promise<void> {
    let isBroken = false;
    const write = async (piece: ArrayBuffer) => {
      if (isBroken) return;
      await this.bufferLayer.transmit(piece).catch((error: unknown) => {
        isBroken = true;
        throw error;
      });
    };
    await Promise.all(pieces.map((piece) => this.bufferQueue.add(() => write(piece))));
  }

  async sendJsonAsText<T>(value: T): Promise<T> {
    await this.textLayer.transmit(this.getTerminatedTextFromJson(value));
    return value;
  }

  sendTextAsBufferChunks(text: string): Promise<void> {
    return this.sendBufferChunks(this.getBufferChunksFromText(text));
  }

  /** A packet that is not JSON is given as its text. */
  parseBufferedValue(packet: string): unknown {
    return jsonParseSafe(this.sanitizeBufferedValue(packet));
  }

  sanitizeBufferedValue(packet: string): string {
    return this.inclusiveTerminator ? packet : packet.replaceAll(this.terminator, '');
  }

  /** Nothing of an earlier link reaches the next: neither queued pieces nor half a packet or character. */
  private startAfresh(): void {
    this.bufferQueue = AsyncQueue.restart(this.bufferQueue);
    const decoder = new TextDecoder();
    const decode = (chunk: Chunk) =>
      typeof chunk === 'string'
        ? chunk
        : decoder.decode(new Uint8Array(JsonSocketUtility.parseArrayBuffer(chunk)), { stream: true });
    this.textLayer.setReceiverSource(this.bufferLayer.getResponseStream().pipe(map(decode), filter(Boolean)));
    this.jsonLayer.setReceiverSource(
      this.textLayer.getResponseStream().pipe(
        bufferPacket(this),
        map((packet) => this.parseBufferedValue(packet)),
      ),
    );
  }
}
