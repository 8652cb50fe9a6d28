import { inject, Injectable } from '@angular/core';
import { FilePluginGuard, NgFilePluginGuard } from '../platform/plugins/files';
import { LevelFilter, LogEvent, RxConsole } from '../util/logging';
import { jsonStringifySafe } from '../util/values';
import { RotationConfiguration, RotationFile, RotationFileStream } from './rotation-file-stream';

/** Keeps the app's log in two files, so that support can read what happened on a phone. */
export class LogFileStream extends RotationFileStream<LogEvent> {
  /** Characters of a logged value that a line shows. */
  static maxJsonLength = 80;
  static readonly globalOptions: Omit<RotationConfiguration, 'rootDirectoryPath'> = {
    directoryName: 'logs/',
    rotationFileNames: ['debug-a.log', 'debug-b.log'],
    bufferIntervalMs: 5000,
    maxFileSize: 2000000,
  };

  constructor(filePlugin: FilePluginGuard) {
    super(filePlugin, (event) => LogFileStream.serializeEventForNativeStorage(event));
  }

  /** The message and, behind it, the event's values as JSON. */
  static serializeEventForNativeStorage({ message, optionalParams }: Partial<LogEvent>): string {
    const values = (optionalParams ?? []).map((value) => cut(jsonStringifySafe(value), LogFileStream.maxJsonLength));
    return (message ?? '') + (values.length ? ` ${values.join(' :: ')}` : '');
  }

  /** Writes what the log hub takes at that level from now on. */
  serializeRxConsole(
    level = LevelFilter.TRACE,
    options: Partial<RotationConfiguration> = {},
  ): Promise<RotationConfiguration> {
    const rootDirectoryPath = this.filePlugin.cacheDirectory ?? '';
    return this.serialize(RxConsole.main.configure(level), {
      rootDirectoryPath,
      ...LogFileStream.globalOptions,
      ...options,
    });
  }
}

function cut(text: string, length: number): string {
  return text.length > length ? `${text.slice(0, length - 3)}...` : text;
}

@Injectable({ providedIn: 'root' })
export class NgLogFileStream extends LogFileStream {
  constructor() {
    super(inject(NgFilePluginGuard));
  }

  async getChronologicalRotationFiles(): Promise<RotationFile[]> {
    return RotationFileStream.sortByLastModified(await this.getRotationFiles());
  }

  /** All files as the one that the cloud takes: oldest first, each under a line with its name. */
  async createUploadForm(): Promise<FormData> {
    const hyphens = '-'.repeat(38);
    const parts: BlobPart[] = [];
    for (const { entry } of await this.getChronologicalRotationFiles()) {
      parts.push(`FILE_BREAK_${hyphens}${entry.name}${hyphens}_FILE_BREAK\n`);
      parts.push(await this.filePlugin.readAsArrayBuffer(this.combinedDirectoryPath, entry.name));
    }
    const form = new FormData();
    form.append('file', new Blob(parts), 'debug.log');
    return form;
  }
}
