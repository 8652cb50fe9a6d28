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
  // As from a link, which never gives the same memory twice.
  const sent = Array.from({ length: packets }, () =>
    socket.getBufferChunksFromText(socket.getTerminatedTextFromJson({ text })),
  );
  const received: any[] = [];
  socket.setReceiverSource(link);
  socket.jsonLayer.getResponseStream().subscribe((value) => received.push(value));
  const start = performance.now();
  for (const chunks of sent) for (const chunk of chunks) link.next(chunk);
  const time = performance.now() - start;
  if (received[packets - 1]?.text !== text) throw new Error('the packet did not arrive whole');
  return time / packets;
}

// The ratio of two runs that followed each other, for a busy machine slows down both.
const rounds = Array.from({ length: 31 }, () => [400_000, 100_000].map(timeToReceive));
const ratio = rounds.map(([large, small]) => large / small).sort((a, b) => a - b)[15];
const shortest = Math.min(...rounds.map(([large]) => large));
console.log(`400 kB in 20-byte chunks: ${shortest.toFixed(0)} ms, ${ratio.toFixed(1)} times 100 kB (limit ${limit})`);
if (ratio > limit) process.exitCode = 1;
