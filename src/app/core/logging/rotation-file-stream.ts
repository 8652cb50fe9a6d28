import { interval, Observable, Subscription } from 'rxjs';
import { DirectoryEntry, FileEntry, FileMetadata, FilePluginGuard, WriteOptions } from '../platform/plugins/files';
import { AsyncQueue } from '../util/async';
import { getLoggerForName } from '../util/logging';

const logger = getLoggerForName('RotationFileStream');
logger.enabled = false; // its lines would end up in the very files that can't be written

export interface RotationConfiguration {
  rootDirectoryPath: string;
  directoryName: string;
  rotationFileNames: readonly string[];
  /** ms between two writes */
  bufferIntervalMs: number;
  /** bytes */
  maxFileSize: number;
}

export interface RotationFile {
  entry: FileEntry;
  metadata: FileMetadata;
}

/** Characters that go to a file at once. More would hold up the page while they cross to the phone's side. */
const maxPieceLength = 128 * 1024;
const lineFeed = 10;

/**
 * Writes lines into a fixed set of files, one after another. When all are full it goes on in the one longest unchanged,
 * which is emptied for it.
 */
export class RotationFileStream<E> {
  /** Every file operation waits here for the former one. */
  private readonly drain = new AsyncQueue();
  private configuration: RotationConfiguration = {
    rootDirectoryPath: '',
    directoryName: '',
    rotationFileNames: [],
    bufferIntervalMs: 0,
    maxFileSize: 0,
  };
  private directory?: DirectoryEntry;
  private subscription?: Subscription;
  /** Lines for the next write. */
  private waiting: string[] = [];

  constructor(
    protected readonly filePlugin: FilePluginGuard,
    private readonly toLine: (event: E) => string,
  ) {}

  /** The oldest first; files of the same time keep their order. */
  static sortByLastModified(files: readonly RotationFile[]): RotationFile[] {
    const time = ({ metadata }: RotationFile) => metadata.modificationTime.getTime();
    return [...files].sort((a, b) => time(a) - time(b));
  }

  /** The address of the directory, empty until it was opened. */
  get combinedDirectoryPath(): string {
    return this.directory?.nativeURL ?? '';
  }

  getConfiguration(): RotationConfiguration {
    return { ...this.configuration };
  }

  configure(options: Partial<RotationConfiguration>): void {
    this.configuration = { ...this.configuration, ...options };
    this.directory = undefined;
  }

  /** Writes the events from now on, in place of those of an earlier call. Fails when the files can't be made. */
  async serialize(events: Observable<E>, options: Partial<RotationConfiguration> = {}): Promise<RotationConfiguration> {
    await this.initialize(options);
    this.waiting = [];
    // Each line is made at its event: the values given with it may change until it is written.
    this.subscription = events.subscribe((event) => addLine(this.waiting, `${this.toLine(event)}\n`));
    const writes = interval(this.configuration.bufferIntervalMs);
    this.subscription.add(writes.subscribe(() => this.waiting.length && this.flushAsync(...this.waiting.splice(0))));
    return this.getConfiguration();
  }

  async initialize(options: Partial<RotationConfiguration> = {}): Promise<true> {
    this.reset();
    this.configure(options);
    this.directory = await this.openDirectory();
    await this.getRotationFiles();
    return true;
  }

  reset(): void {
    this.subscription?.unsubscribe();
  }

  /** In the configured order. None before the directory was opened. */
  getRotationFiles(): Promise<RotationFile[]> {
    return this.drain.add(() => this.loadFiles());
  }

  /** Forgets all that was logged until now. */
  clear(): Promise<void> {
    this.waiting = [];
    return this.drain.add(async () => {
      for (const file of await this.loadFiles()) await this.write(file, '', { replace: true });
    });
  }

  flush(...texts: string[]): Promise<void> {
    return this.drain.add(() => this.append(texts));
  }

  flushAsync(...texts: string[]): void {
    this.flush(...texts).catch((error) => logger.fatal('could not write to the files', error));
  }

  private async openDirectory(): Promise<DirectoryEntry> {
    const { rootDirectoryPath, directoryName } = this.configuration;
    const exists = await this.filePlugin.checkDir(rootDirectoryPath, directoryName).catch((error) => {
      logger.warn('could not look for the directory', error);
      return false;
    });
    return exists
      ? this.filePlugin.resolveDirectoryUrl(rootDirectoryPath + directoryName)
      : this.filePlugin.createDir(rootDirectoryPath, directoryName, false);
  }

  private async loadFiles(): Promise<RotationFile[]> {
    const files: RotationFile[] = [];
    if (!this.directory) return files;
    for (const name of this.configuration.rotationFileNames) {
      const entry = await this.filePlugin.getFile(this.directory, name, { create: true });
      files.push({ entry, metadata: await entry.getMetadata() });
    }
    return files;
  }

  private async append(texts: readonly string[]): Promise<void> {
    const files = await this.loadFiles();
    let file = lastWritten(files);
    for (const text of texts) {
      let rest = new TextEncoder().encode(text);
      while (rest.length) {
        const firstLine = rest.indexOf(lineFeed) + 1 || rest.length;
        const isFull = file.metadata.size > 0 && file.metadata.size + firstLine > this.configuration.maxFileSize;
        if (isFull) file = await this.beginNextFile(files, file);
        const room = this.configuration.maxFileSize - file.metadata.size;
        const end = Math.max(firstLine, rest.lastIndexOf(lineFeed, room - 1) + 1);
        await this.write(file, new TextDecoder().decode(rest.subarray(0, end)), { append: true });
        file.metadata = { size: file.metadata.size + end, modificationTime: new Date() };
        rest = rest.subarray(end);
      }
    }
  }

  /** Room that is left in an older file stays unused: a line in it would make that file look like the newest. */
  private async beginNextFile(files: readonly RotationFile[], full: RotationFile): Promise<RotationFile> {
    const unused = files.find(({ metadata }) => metadata.size === 0);
    if (unused) return unused;
    const oldest = RotationFileStream.sortByLastModified(files).find((file) => file !== full) ?? full;
    await this.write(oldest, '', { replace: true });
    oldest.metadata = { size: 0, modificationTime: new Date() };
    return oldest;
  }

  private async write({ entry }: RotationFile, text: string, options: WriteOptions): Promise<void> {
    await this.filePlugin.writeFile(this.combinedDirectoryPath, entry.name, text, options);
  }
}

/** Some phones tell the time of a file in whole seconds; of two with the same time, the smaller was begun last. */
function lastWritten(files: readonly RotationFile[]): RotationFile {
  const used = files.filter(({ metadata }) => metadata.size > 0).sort((a, b) => b.metadata.size - a.metadata.size);
  return RotationFileStream.sortByLastModified(used).at(-1) ?? files[0];
}

function addLine(pieces: string[], line: string): void {
  const last = pieces.length - 1;
  if (last >= 0 && pieces[last].length < maxPieceLength) pieces[last] += line;
  else pieces.push(line);
}
