/** Prints how the time to receive a packet grows with its size. Run it by `npx tsx tools/bench/json-socket.ts`. */
import { Subject } from 'rxjs';
import { JsonSocket } from '../../src/app/device-link/json-socket/json-socket.ts';

const limit = 6;

/** ms that one packet takes, of as many as make up 400 kB. Runs of equal length suffer alike from a busy machine. */
function timeToReceive(bytes: number): number {
  const text = 'x'.repeat(bytes);
  const packets = 400_000 / bytes;
  const socket = new JsonSocket();
  const link = new Subject<ArrayBuffer>();
  const chunks = socket.getBufferChunksFromText(socket.getTerminatedTextFromJson({ text }));
  const received: any[] = [];
  socket.setReceiverSource(link);
  socket.jsonLayer.getResponseStream().subscribe((value) => received.push(value));
  const start = performance.now();
  for (let packet = 0; packet < packets; packet++) for (const chunk of chunks) link.next(chunk);
  const time = performance.now() - start;
  if (received[packets - 1]?.text !== text) throw new Error('the packet did not arrive whole');
  return time / packets;
}

// The shortest of several rounds: what else the machine does can only add to a time.
const rounds = Array.from({ length: 15 }, () => [400_000, 100_000].map(timeToReceive));
const [large, small] = [0, 1].map((size) => Math.min(...rounds.map((round) => round[size])));
console.log(
  `400 kB in 20-byte chunks: ${large.toFixed(0)} ms, ${(large / small).toFixed(1)} times 100 kB (limit ${limit})`,
);
if (large / small > limit) process.exitCode = 1;
