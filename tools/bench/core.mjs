/** Prints how live records and tables compare with plain objects. Run it by `npx tsx tools/bench/core.mjs`. */
import { liveRecord } from '../../src/app/core/util/live-record.ts';
import { PivotMap } from '../../src/app/core/util/pivot-map.ts';

const ROWS = 10_000;
const READS = 1_000_000;

const makeRows = () => Array.from({ length: ROWS }, (_, i) => ({ id: i + 1, name: `Light ${i + 1}`, level: i % 100 }));

/** The shortest of several runs: what else the machine does can only add to it. */
function fastest(prepare) {
  const times = Array.from({ length: 15 }, () => {
    const run = prepare();
    const start = performance.now();
    run();
    return performance.now() - start;
  });
  return Math.min(...times);
}

function readAll(rows) {
  let sum = 0;
  for (let i = 0; i < READS; i++) sum += rows[i % ROWS].level;
  return sum;
}

const plainRows = makeRows();
const liveRows = makeRows().map(liveRecord);
const plainRead = fastest(() => () => readAll(plainRows));
const liveRead = fastest(() => () => readAll(liveRows));

const mapFill = fastest(() => {
  const rows = makeRows();
  return () => {
    const map = new Map();
    for (const row of rows) map.set(row.id, row);
    return map;
  };
});
const tableFill = fastest(() => {
  const rows = makeRows();
  return () => new PivotMap().upsertMany(rows);
});

function report(name, ratio, limit) {
  console.log(`${name}: ${ratio.toFixed(1)} times as long as plain (limit ${limit})`);
  if (ratio > limit) process.exitCode = 1;
}
report('reading members of live records', liveRead / plainRead, 20);
report('upsertMany of 10,000 rows', tableFill / mapFill, 5);
