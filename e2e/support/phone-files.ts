import type { Page } from '@playwright/test';

/** A log file of the phone, as its stand-in in the browser keeps it. With a size, it is filled up to that first. */
export const phoneLog = (page: Page, name = 'debug-a.log', size?: number) =>
  page.evaluate(
    async ({ path, size }) => {
      const finished = <T>(request: IDBRequest<T>) =>
        new Promise<T>((resolve, reject) => {
          request.onsuccess = () => resolve(request.result);
          request.onerror = () => reject(request.error);
        });
      const database = await finished(indexedDB.open('Disc'));
      const files = database.transaction('FileStorage', 'readwrite').objectStore('FileStorage');
      const file = await finished(files.get(path));
      if (size) await finished(files.put(Object.assign(file, { size, content: file.content.padStart(size, 'old\n') })));
      database.close();
      return (file?.content ?? '') as string;
    },
    { path: `/CACHE/logs/${name}`, size },
  );
