/*
 * Runs the log stream against files kept in memory, under timers that move when a test advances
 * them. Logged events pass through the shared hub and wait in the stream until its 5 s interval
 * ticks, while direct flushes skip that wait and make sizes easy to count. Both ways end in the
 * same queued writes, whose outcome is read from the map of files. Every test gets its own stream
 * and files, but the hub and the length limit are shared between them.
 */
import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { DirectoryEntry, FileEntry, FilePluginGuard, NullFilePlugin, WriteOptions } from '../platform/plugins/files';
import { fake } from '../util/fake.testing';
import { getLoggerForName, LogEvent } from '../util/logging';
import { LogFileStream, NgLogFileStream } from './log-file-stream';
import { RotationFileStream } from './rotation-file-stream';

class MemoryFiles extends NullFilePlugin {
  readonly cacheDirectory = 'cache/';
  readonly files = new Map<string, { text: string; time: number }>();
  private clock = 0;

  override async createDir(path: string, name: string): Promise<DirectoryEntry> {
    return { nativeURL: path + name };
  }
  override async getFile(directory: DirectoryEntry, name: string): Promise<FileEntry> {
    // A file exists from the first request on, empty and with time 0, so it sorts before any that
    // was written. `writeFile` relies on this having run first.
    const file = this.files.get(name) ?? { text: '', time: 0 };
    this.files.set(name, file);
    // Sizes are UTF-8 bytes, as the stream counts them: "äbc" with its line feed has 5, not 4.
    const getMetadata = async () => ({ size: new Blob([file.text]).size, modificationTime: new Date(file.time) });
    return { name, nativeURL: directory.nativeURL + name, getMetadata };
  }
  override async writeFile(_: string, name: string, text: string, { append }: WriteOptions): Promise<void> {
    const file = this.files.get(name)!;
    file.text = append ? file.text + text : text;
    // A counter gives each write a later time, so the files have a clear order even while the
    // faked clock stands still.
    file.time = ++this.clock;
  }
  override async readAsArrayBuffer(_: string, name: string): Promise<ArrayBuffer> {
    return new TextEncoder().encode(this.text(name)).buffer as ArrayBuffer;
  }
  text(name: string): string {
    return this.files.get(name)?.text ?? '';
  }
}

describe('log files', () => {
  const logger = getLoggerForName('Test');
  let phone: MemoryFiles;
  let logs: LogFileStream;

  beforeEach(() => {
    // Comes before any stream subscribes, so that its interval runs on the faked timers.
    vi.useFakeTimers();
    LogFileStream.maxJsonLength = 80; // the log manager raises it, also for other test files
    phone = new MemoryFiles();
    logs = new LogFileStream(new FilePluginGuard(phone));
  });
  afterEach(() => {
    // Unsubscribes from the shared hub, or this stream would go on taking the lines of later
    // tests.
    logs.reset();
    vi.useRealTimers();
  });

  it('hold each line as it was when it was logged, from the next 5 s on', async () => {
    await logs.serializeRxConsole();
    const lamp = { power: 'ON' };
    logger.info('switched', lamp, 3);
    lamp.power = 'OFF';
    expect(phone.text('debug-a.log')).toBe('');
    await vi.advanceTimersByTimeAsync(5000);
    expect(phone.text('debug-a.log')).toMatch(/switched \{"power":"ON"\} :: 3\n$/);
  });

  it('never hold a secret, whatever shape it comes in', async () => {
    await logs.serializeRxConsole();
    const token = { id: 's3cret', ttl: 60, userId: 5 };
    logger.info('token', token);
    logger.info('text', JSON.stringify({ token }), { body: JSON.stringify({ Password: 's3cret' }) });
    logger.info('reset?access_token=s3cret&a=1', { headers: { Authorization: 's3cret' } });
    logger.error('failed', Object.assign(new Error('refused'), { error: { pin: 's3cret' } }));
    await vi.advanceTimersByTimeAsync(5000);
    // Four calls make four lines, and the last line feed adds an empty piece. Without this count
    // the next check would also pass on an empty file.
    expect(phone.text('debug-a.log').split('\n')).toHaveLength(5);
    expect(phone.text('debug-a.log')).not.toContain('s3cret');
  });

  it('fill one after another, then the older one is emptied', async () => {
    await logs.serializeRxConsole(undefined, { maxFileSize: 10 });
    const contents = () => [phone.text('debug-a.log'), phone.text('debug-b.log')];
    await logs.flush('1234\n1234\n');
    await logs.flush('äbc\n');
    // The first file is full with 10 bytes, and 10 + 5 > 10 sends the next line to the empty
    // second one.
    expect(contents()).toEqual(['1234\n1234\n', 'äbc\n']);
    await logs.flush('123456\n');
    expect(contents()).toEqual(['123456\n', 'äbc\n']);
    await logs.flush('a line longer than a file\nx\n');
    // The long line has 26 bytes and goes whole into the emptied second file, as lines aren't
    // split. Then 26 + 2 > 10 moves "x" on to the first.
    expect(contents()).toEqual(['x\n', 'a line longer than a file\n']);
  });

  it('keep the newest lines when a short one would still fit into the older file', async () => {
    await logs.serializeRxConsole(undefined, { maxFileSize: 10 });
    for (const line of ['111111111', '22222', '333333333', '4', '55555']) await logs.flush(`${line}\n`);
    // The "4" needs 2 bytes and the second file had 4 left, but that file is emptied first. Then 2
    // + 6 = 8 bytes fit, so "55555" joins it.
    expect([phone.text('debug-a.log'), phone.text('debug-b.log')]).toEqual(['333333333\n', '4\n55555\n']);
  });

  it('take 100,000 lines at once, all in their order, and never outgrow their limit', async () => {
    await logs.serializeRxConsole();
    const numbersIn = (text: string) => [...text.matchAll(/ line (\d+)/g)].map(([, number]) => Number(number));
    const written: string[] = [];
    let largest = 0;
    // Bound before the method is replaced, or the wrapper below would call itself.
    const write = phone.writeFile.bind(phone);
    phone.writeFile = async (path, name, text, options) => {
      await write(path, name, text, options);
      written.push(text);
      largest = Math.max(largest, phone.text(name).length);
    };
    const sent = Array.from({ length: 100_000 }, (_, number) => number);
    // The clock stands still meanwhile, so all lines wait for one tick. Together they exceed 4 MB,
    // more than both files hold, so older ones must go.
    for (const number of sent) logger.info(`line ${number}`, 'x'.repeat(number % 40));
    await vi.advanceTimersByTimeAsync(10_000);
    expect(numbersIn(written.join('')).join()).toBe(sent.join());
    expect(largest).toBeLessThanOrEqual(2_000_000);
    const kept = [...phone.files.values()].sort((a, b) => a.time - b.time).flatMap(({ text }) => numbersIn(text));
    // What is left has to be the unbroken end of what was sent. If nothing were left, `slice(-0)`
    // would give the whole list and the comparison would fail.
    expect(kept.join()).toBe(sent.slice(-kept.length).join());
  }, 30_000);

  it('are begun anew, without the lines that waited to be written', async () => {
    await logs.serializeRxConsole(undefined, { maxFileSize: 10 });
    await logs.flush('1234567890\nold\n');
    logger.info('old');
    await logs.clear();
    logger.info('new');
    await vi.advanceTimersByTimeAsync(5000);
    const texts = [...phone.files.values()].map(({ text }) => text);
    // With both files empty, writing starts again in the first configured one.
    expect(texts).toEqual([expect.stringMatching(/^\S+ INFO Test: new\n$/), '']);
  });

  it('go to the cloud as one, the older first, empty ones included', async () => {
    TestBed.configureTestingModule({ providers: [{ provide: NullFilePlugin, useValue: fake<NullFilePlugin>(phone) }] });
    const stream = TestBed.inject(NgLogFileStream);
    // The names are configured in reverse: "b" comes first and takes the line, while "a" keeps
    // time 0 and so leads the upload.
    await stream.serializeRxConsole(undefined, { rotationFileNames: ['b', 'a'] });
    await stream.flush('new\n');
    const part = (await stream.createUploadForm()).get('file') as File;
    const separator = (name: string) => `FILE_BREAK_${'-'.repeat(38)}${name}${'-'.repeat(38)}_FILE_BREAK\n`;
    expect([part.name, await part.text()]).toEqual(['debug.log', `${separator('a')}${separator('b')}new\n`]);
    // `afterEach` resets `logs`, not this stream.
    stream.reset();
  });

  it('are none before logging has started', async () => expect(await logs.getRotationFiles()).toEqual([]));

  // The limit of 80 includes the quotes: 78 + 2 stays whole, while 79 + 2 = 81 is cut to 77
  // characters, the opening quote among them, plus three dots.
  it.each<[string, Partial<LogEvent>, string]>([
    ['no values, no blank', { message: 'a', optionalParams: [] }, 'a'],
    ['nothing and functions', { message: 'a', optionalParams: [undefined, () => 1] }, 'a null :: null'],
    ['80 characters stay', { optionalParams: ['x'.repeat(78)] }, ` "${'x'.repeat(78)}"`],
    ['81 are cut', { optionalParams: ['x'.repeat(79)] }, ` "${'x'.repeat(76)}...`],
  ])('line: %s', (_, event, line) => expect(LogFileStream.serializeEventForNativeStorage(event)).toBe(line));

  it('sorts files by their last change and keeps the order of equal ones', () => {
    const file = (name: string, time: number) => ({
      entry: { name } as FileEntry,
      metadata: { size: 0, modificationTime: new Date(time) },
    });
    // "b" and "c" share a time and must stay in the order given.
    const sorted = RotationFileStream.sortByLastModified([file('a', 2), file('b', 1), file('c', 1)]);
    expect(sorted.map(({ entry }) => entry.name)).toEqual(['b', 'c', 'a']);
  });
});
