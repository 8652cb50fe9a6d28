import type { Page } from '@playwright/test';

/** A file of the phone, as its stand-in in the browser keeps it. */
const readFile = (page: Page, path: string) =>
  page.evaluate(async (key) => {
    const finished = <T>(request: IDBRequest<T>) =>
      new Promise<T>((resolve, reject) => {
        request.onsuccess = () => resolve(request.result);
        request.onerror = () => reject(request.error);
      });
    const database = await finished(indexedDB.open('Disc'));
    const file = await finished(database.transaction('FileStorage').objectStore('FileStorage').get(key));
    database.close();
    return (file?.content ?? '') as string;
  }, path);

export const phoneLog = (page: Page) => readFile(page, '/CACHE/logs/debug-a.log');
