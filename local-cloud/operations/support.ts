/*
 * Stores an uploaded log file in an AppLog row that already exists and answers with its address.
 */
import { notFound, Refusal } from '../refusal.ts';
import { parseId } from '../store.ts';
import { Operations } from './operation.ts';

export const supportOperations: Operations = {
  withoutSession: {
    'AppLog.uploadLog': ({ store }, { query, body, origin }) => {
      const log = store.get('AppLog', parseId('AppLog', query['id'] ?? ''));
      // A log takes one upload: once it has a text, even an empty one, it answers like an unknown
      // id.
      if (!log || log.text !== undefined) throw notFound('AppLog', query['id']);
      const dataUrl = `${origin}/api/AppLogs/${log.id}`;
      store.update('AppLog', log.id, { ...uploadedFile(body), dataUrl });
      return { id: log.id, dataUrl };
    },
  },
};

/** The one part of a multipart body, whose first line is the boundary. */
function uploadedFile(body: unknown): { fileName: string; text: string } {
  // The first line is captured and has to return as the closing boundary; the file's text starts
  // after the blank line that ends the headers.
  const part = /^(--.+)\r\n.* name="file"; filename="(.*)"\r\n(?:.+\r\n)*\r\n([^]*)\r\n\1--/.exec(String(body));
  if (!part) throw new Refusal(400, 'The body has to be a form with the part "file".');
  return { fileName: part[2], text: part[3] };
}
