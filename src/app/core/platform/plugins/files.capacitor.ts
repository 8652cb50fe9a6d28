/*
 * Reads, writes and looks up the phone's files by their full address, which is a directory's
 * address joined with a name. `load` supplies the two base directories; they stay empty before it
 * ends and in a browser. The entries handed out hold an address and no open file, so every later
 * operation goes to the file system again.
 */
import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Directory, Encoding, Filesystem } from '@capacitor/filesystem';
import { DirectoryEntry, FileEntry, FileMetadata, NullFilePlugin, WriteOptions } from './files';

/**
 * Drops one trailing slash first: 'a/' and 'a' both give 'a/b' for the name 'b'. An empty name
 * leaves 'a/'.
 */
const join = (directory: string, name: string) => `${directory.replace(/\/$/, '')}/${name}`;
const encoding = Encoding.UTF8;
/**
 * Fetched only when bytes are written; text does without it.
 */
const toBase64 = async (bytes: ArrayBuffer) =>
  (await import('../../util/bytes')).ByteArrayContext.from(bytes).toBase64();

/** The file operations that the app uses. Only text files are read. */
@Injectable({ providedIn: 'root' })
export class CapacitorFilePlugin extends NullFilePlugin {
  cacheDirectory = '';
  dataDirectory = '';

  /** Awaited before the app starts: readers of the directory's address cannot wait. A browser keeps no files. */
  async load(): Promise<void> {
    if (!Capacitor.isNativePlatform()) return;
    // Joining with an empty name makes the address end in a slash.
    const addressOf = async (directory: Directory) => join((await Filesystem.getUri({ directory, path: '' })).uri, '');
    // Results keep the order of the list, so the cache comes first. If either lookup fails,
    // neither field changes.
    [this.cacheDirectory, this.dataDirectory] = await Promise.all([Directory.Cache, Directory.Data].map(addressOf));
  }

  override checkDir(path: string, name: string): Promise<boolean> {
    return this.exists(join(path, name), 'directory');
  }

  override async createDir(path: string, name: string): Promise<DirectoryEntry> {
    const url = join(path, name);
    await Filesystem.mkdir({ path: url, recursive: true });
    return { nativeURL: url };
  }

  override async resolveDirectoryUrl(url: string): Promise<DirectoryEntry> {
    // Called only for its failure: a missing path rejects here instead of yielding an entry.
    await Filesystem.stat({ path: url });
    return { nativeURL: url };
  }

  override checkFile(path: string, name: string): Promise<boolean> {
    return this.exists(join(path, name), 'file');
  }

  override async getFile(directory: DirectoryEntry, name: string, flags: { create?: boolean }): Promise<FileEntry> {
    const path = join(directory.nativeURL, name);
    // Made by adding nothing: a file that only could not be looked up is not emptied.
    if (flags.create && !(await this.exists(path, 'file'))) await Filesystem.appendFile({ path, data: '', encoding });
    // Asked anew at each call, so the size includes what was written since the entry was made.
    const getMetadata = async (): Promise<FileMetadata> => {
      const { mtime, size } = await Filesystem.stat({ path });
      return { modificationTime: new Date(mtime), size };
    };
    return { name, nativeURL: path, getMetadata };
  }

  override async removeFile(path: string, name: string): Promise<void> {
    await Filesystem.deleteFile({ path: join(path, name) });
  }

  override async writeFile(
    path: string,
    name: string,
    content: string | ArrayBuffer,
    options: WriteOptions,
  ): Promise<void> {
    // Without an encoding the plugin takes Base64 and writes the bytes.
    const data = typeof content === 'string' ? { data: content, encoding } : { data: await toBase64(content) };
    const file = { path: join(path, name), ...data };
    await (options.append ? Filesystem.appendFile(file) : Filesystem.writeFile(file));
  }

  override async readAsArrayBuffer(path: string, name: string): Promise<ArrayBuffer> {
    // With an encoding the plugin returns text, which the next line turns back into UTF-8 bytes.
    const { data } = await Filesystem.readFile({ path: join(path, name), encoding });
    return new TextEncoder().encode(data as string).buffer as ArrayBuffer;
  }

  private async exists(path: string, type: 'directory' | 'file'): Promise<boolean> {
    // A failed lookup counts as absent, and so does an entry of the other type.
    const found = await Filesystem.stat({ path }).catch(() => null);
    return found?.type === type;
  }
}
