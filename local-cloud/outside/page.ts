/*
 * Builds the HTML and redirect replies of the outside routes. The markup tag wraps its result in a
 * class of its own, by which render tells finished markup from plain text; that is why templates
 * can be nested without being escaped twice. page then sets such a body into the common frame.
 */
import { Call, Reply } from '../http.ts';
import { Cloud } from '../operations/operation.ts';

/** By method and the path after "/outside/". A last segment "*" stands for whatever follows. */
export type OutsideRoutes = Record<string, (cloud: Cloud, call: Call) => unknown>;

class Markup {
  constructor(readonly text: string) {}
}

/**
 * Lists are joined without a separator, null and undefined vanish, but false and 0 are printed.
 * "a<b" becomes "a&#60;b".
 */
function render(value: unknown): string {
  if (Array.isArray(value)) return value.map(render).join('');
  if (value instanceof Markup) return value.text;
  return String(value ?? '').replace(/[&<>"']/g, (character) => `&#${character.charCodeAt(0)};`);
}

/** Escapes what is put in, unless that is markup itself. */
export function markup(parts: TemplateStringsArray, ...values: unknown[]): Markup {
  // There is one more part than values, so the last lookup gives undefined and adds nothing.
  return new Markup(parts.map((part, index) => part + render(values[index])).join(''));
}

export function page(title: string, body: Markup, status = 200): Reply {
  const { text } = markup`<!doctype html>
    <html lang="en">
    <meta name="viewport" content="width=device-width">
    <link rel="icon" href="data:,">
    <title>${title}</title>
    <style>
      body { max-width: 40rem; margin: 1rem auto; padding: 0 1rem; font: 1rem/1.5 sans-serif; overflow-wrap: anywhere }
      button, select { margin: 0.25rem; padding: 0.5rem; font: inherit }
      label { display: block }
    </style>
    <p><small>A stand-in of the local cloud, not the real service. <a href="/outside/">All stand-ins</a></small></p>
    <h1>${title}</h1>
    ${body}`;
  return new Reply(status, { 'content-type': 'text/html; charset=utf-8', 'cache-control': 'no-store' }, text);
}

/**
 * The address must not have a query yet, as a "?" is always added.
 */
export const redirect = (address: string, query: Record<string, string> = {}) =>
  new Reply(302, { location: `${address}?${new URLSearchParams(query)}` });

/**
 * An option's text is also the value that the form sends.
 */
export const select = (label: string, name: string, options: readonly string[], chosen?: string) => markup`
  <label>${label} <select name="${name}">
    ${options.map((option) => markup`<option ${option === chosen ? 'selected' : ''}>${option}</option>`)}
  </select></label>`;
