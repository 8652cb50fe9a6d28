import { Subscription } from 'rxjs';
import { LevelFilter, Logger } from '../../core/util/logging';
import { jsonStringifySafe } from '../../core/util/values';
import { JsonSocket } from './json-socket';
import { Chunk, JsonSocketUtility } from './json-socket-utility';

/**
 * Logs a socket's traffic until the subscriptions end. Only whole packets show their content: a secret that is cut
 * over several chunks, or stands in a broken packet, could not be masked.
 */
export function debugJsonSocket(
  socket: JsonSocket,
  logger: Logger,
  verbose = false,
): Record<'bufferTransmit' | 'bufferReceive' | 'textTransmit' | 'textReceive', Subscription> {
  const size = (chunk: Chunk) => `${JsonSocketUtility.parseArrayBuffer(chunk).byteLength} bytes`;
  const tracePacket = (label: string, value: unknown) => {
    if (!logger.isLevelEnabled(LevelFilter.TRACE)) return;
    logger.trace(label + (typeof value === 'string' ? size(value) : jsonStringifySafe(value)));
  };
  return {
    bufferTransmit: socket.bufferLayer.onWillTransmit.subscribe((chunk) =>
      logger.debug(`[Buffer Layer] onWillTransmit ${size(chunk)}`),
    ),
    bufferReceive: socket.bufferLayer
      .getResponseStream()
      .subscribe((chunk) =>
        logger.debug(`[Buffer Layer] response: ${size(chunk)}${verbose ? ` type = ${chunk.constructor.name}` : ''}`),
      ),
    textTransmit: socket.textLayer.onWillTransmit.subscribe((text) =>
      tracePacket('[Text Layer] onWillTransmit: ', socket.parseBufferedValue(text)),
    ),
    textReceive: socket.jsonLayer
      .getResponseStream()
      .subscribe((value) => tracePacket('[Text Layer] response: ', value)),
  };
}
