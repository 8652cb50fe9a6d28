/*
 * Describes the file plugin as one set of operations and gives two classes that offer it: one for
 * platforms without the plugin, and a guard around a given source. Neither class writes its
 * methods out; the loops below the classes put them on the prototypes from the `operations` list
 * when the module loads. A call to the guard goes through `AsyncGuard.run` to the method of the
 * same name on `source`, while directory addresses and error codes are read straight from
 * `source`.
 */
import { inject, Injectable } from '@angular/core';
import { AsyncGuard } from '../../util/async';
import { guardOperations, lackOperations } from './plugin-operations';

export interface FileMetadata {
  modificationTime: Date;
  /** bytes */
  size: number;
}

export interface DirectoryEntry {
  nativeURL: string;
}

export interface FileEntry {
  name: string;
  nativeURL: string;
  getMetadata(): Promise<FileMetadata>;
}

interface FileOperations {
  checkDir(path: string, name: string): Promise<boolean>;
  listDir(path: string, name: string): Promise<unknown[]>;
  createDir(path: string, name: string, isReplaced: boolean): Promise<DirectoryEntry>;
  moveDir(path: string, name: string, newPath: string, newName: string): Promise<unknown>;
  copyDir(path: string, name: string, newPath: string, newName: string): Promise<unknown>;
  removeDir(path: string, name: string): Promise<unknown>;
  removeRecursively(path: string, name: string): Promise<unknown>;
  getDirectory(directory: DirectoryEntry, name: string, flags: { create?: boolean }): Promise<DirectoryEntry>;
  resolveDirectoryUrl(url: string): Promise<DirectoryEntry>;
  checkFile(path: string, name: string): Promise<boolean>;
  createFile(path: string, name: string, isReplaced: boolean): Promise<FileEntry>;
  moveFile(path: string, name: string, newPath: string, newName: string): Promise<unknown>;
  copyFile(path: string, name: string, newPath: string, newName: string): Promise<unknown>;
  removeFile(path: string, name: string): Promise<unknown>;
  getFile(directory: DirectoryEntry, name: string, flags: { create?: boolean }): Promise<FileEntry>;
  resolveLocalFilesystemUrl(url: string): Promise<DirectoryEntry | FileEntry>;
  readAsText(path: string, name: string): Promise<string>;
  readAsDataURL(path: string, name: string): Promise<string>;
  readAsBinaryString(path: string, name: string): Promise<string>;
  readAsArrayBuffer(path: string, name: string): Promise<ArrayBuffer>;
  writeFile(path: string, name: string, content: string | ArrayBuffer, options: WriteOptions): Promise<unknown>;
  writeExistingFile(path: string, name: string, text: string): Promise<unknown>;
  getFreeDiskSpace(): Promise<number>;
}

export interface WriteOptions {
  append?: boolean;
  replace?: boolean;
}

/**
 * These names must match `FileOperations` by hand, because `split` gives plain strings that the
 * compiler can't compare with it. A method missing here still type-checks but is undefined when
 * called. The space at the end of the first two pieces keeps the names on either side of the join
 * apart.
 */
const operations = (
  'checkDir listDir createDir moveDir copyDir removeDir removeRecursively getDirectory resolveDirectoryUrl ' +
  'checkFile createFile moveFile copyFile removeFile getFile resolveLocalFilesystemUrl ' +
  'readAsText readAsDataURL readAsBinaryString readAsArrayBuffer writeFile writeExistingFile getFreeDiskSpace'
).split(' ');

/** Addresses of the phone's directories, where it has them, and the plugin's error codes. */
const directories = [
  'applicationDirectory',
  'applicationStorageDirectory',
  'cacheDirectory',
  'dataDirectory',
  'documentsDirectory',
  'externalApplicationStorageDirectory',
  'externalCacheDirectory',
  'externalDataDirectory',
  'externalRootDirectory',
  'sharedDirectory',
  'syncedDataDirectory',
  'tempDirectory',
] as const;
type Directories = { readonly [name in (typeof directories)[number]]?: string };

export interface FilePlugin extends FileOperations, Directories {
  readonly nativeFileError?: Readonly<Record<string, number>>;
}

/**
 * Merges with the class of the same name, so the compiler accepts methods that exist only once
 * `lackOperations` has run.
 */
export interface NullFilePlugin extends FileOperations {}
@Injectable({ providedIn: 'root' })
export class NullFilePlugin {}
lackOperations(NullFilePlugin.prototype, operations);

export interface FilePluginGuard extends FilePlugin {}
export class FilePluginGuard extends AsyncGuard {
  /**
   * The property has to be called `source`: the functions made by `guardOperations` and the
   * getters below look it up by that name at each call.
   */
  constructor(readonly source: FilePlugin) {
    super();
  }
}
guardOperations(FilePluginGuard.prototype, operations);
// Getters rather than copies, so a value that the source receives later is still seen. They don't
// wait for a running operation. A directory the source lacks reads as undefined, and there is no
// setter.
for (const name of [...directories, 'nativeFileError'] as const) {
  Object.defineProperty(FilePluginGuard.prototype, name, {
    get(this: FilePluginGuard) {
      return this.source[name];
    },
  });
}

@Injectable({ providedIn: 'root' })
export class NgFilePluginGuard extends FilePluginGuard {
  /**
   * `inject` works only in an injection context, so Angular has to create this class. With
   * `NullFilePlugin` as the source, operations reject with "unimplemented" and the directories are
   * undefined.
   */
  constructor() {
    super(inject(NullFilePlugin));
  }
}
