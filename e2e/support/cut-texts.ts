import { readFileSync } from 'node:fs';
import { Page } from '@playwright/test';

type Dictionaries = Record<string, Record<string, string>>;

/**
 * Runs in the page. It changes the language, measures and changes back without ever yielding, so that the journey and
 * whatever the app is doing meanwhile see only English. What reads the same in every language is a name and may be cut.
 */
function measure(dictionaries: Dictionaries): string[] {
  const { ng } = window as any;
  const app = ng.getComponent(document.querySelector('app-root'));
  const { translations: translate } = app.dictionary;

  // Ionic's fields hide their own parts from `childNodes`.
  const childrenOf = (node: Node): NodeListOf<Node> => Reflect.get(Node.prototype, 'childNodes', node);
  const below = (root: Node): Node[] =>
    [...childrenOf(root), ...((root as Element).shadowRoot?.childNodes ?? [])].flatMap((node) =>
      node instanceof Element && getComputedStyle(node).display === 'none' ? [] : [node, ...below(node)],
    );
  const around = (node: Node): Element[] => {
    const parent = (node as Text).assignedSlot ?? node.parentElement ?? (node.parentNode as ShadowRoot).host;
    return parent ? [parent, ...around(parent)] : [];
  };
  const texts = () => below(document.body).filter((node): node is Text => node instanceof Text && !!node.data.trim());
  const hints = () => below(document.body).filter((node): node is HTMLInputElement => node.nodeName === 'ION-INPUT');

  function speak(language: string): void {
    translate.use(language);
    document.documentElement.lang = language;
    ng.applyChanges(app);
    // Ionic would draw these a frame later.
    for (const field of document.querySelectorAll<any>('ion-input, ion-textarea, ion-select')) {
      const option = [...field.querySelectorAll('ion-select-option')].find(({ value }) => value === field.value);
      const parts = { '.label-text': field.label, '.select-text': field.selectedText ?? option?.textContent };
      for (const [part, text] of Object.entries(parts)) {
        const shown = (field.shadowRoot ?? field).querySelector(part)?.firstChild;
        if (text && shown instanceof Text) shown.data = text;
      }
    }
  }

  /** Whether the text sticks out of a box that it lies in: sideways of any, and downwards of one that hides the rest. */
  function isCut(text: Text): boolean {
    const range = document.createRange();
    range.setStart(text, text.data.search(/\S/));
    range.setEnd(text, text.data.trimEnd().length);
    const { left, right, bottom, width } = range.getBoundingClientRect();
    const boxes = around(text).map((box) => ({ style: getComputedStyle(box), edges: box.getBoundingClientRect() }));
    const isHidden = boxes.some(
      ({ style, edges }) => style.overflowX !== 'visible' && Math.min(edges.width, edges.height) <= 1,
    );
    if (!width || left >= innerWidth || right <= 0 || isHidden) return false;
    // A folded row shows the beginning of its text.
    if (boxes[0].style.visibility === 'hidden' || text.parentElement?.matches('[aria-expanded=false] > small'))
      return false;
    let scrolls = false;
    let floats = false;
    for (const { style, edges } of boxes) {
      if (['inline', 'contents'].includes(style.display)) continue;
      if (['auto', 'scroll'].includes(style.overflowX) && style.overflowY === 'hidden') return false;
      scrolls ||= ['auto', 'scroll'].includes(style.overflowY);
      if ((!floats || style.overflowX !== 'visible') && (left < edges.left - 1 || right > edges.right + 1)) return true;
      if (!scrolls && style.overflowY !== 'visible' && bottom > edges.bottom + 3) return true;
      floats ||= ['absolute', 'fixed'].includes(style.position);
    }
    return false;
  }

  function isHintCut(field: HTMLInputElement): boolean {
    const input = field.querySelector('input');
    if (!input?.clientWidth) return false;
    const pen = document.createElement('canvas').getContext('2d')!;
    pen.font = getComputedStyle(input).font;
    return pen.measureText(field.placeholder).width > input.clientWidth;
  }

  const own = translate.getCurrentLang();
  // Spoken names stay as they are: Ionic has moved them to inner elements, and Angular would put them back outside.
  const { setAttribute } = Element.prototype;
  const present = new Set(document.querySelectorAll('*'));
  Element.prototype.setAttribute = function (name, value) {
    if (name !== 'aria-label' || !present.has(this)) setAttribute.call(this, name, value);
  };
  const untranslated = new Set([...texts().map(({ data }) => data), ...hints().map((field) => field.placeholder)]);
  const cut = Object.entries(dictionaries).flatMap(([language, dictionary]) => {
    translate.setTranslation(language, dictionary);
    speak(language);
    const cutTexts = texts().filter((text) => !untranslated.has(text.data) && isCut(text));
    const cutHints = hints().filter((field) => !untranslated.has(field.placeholder) && isHintCut(field));
    const words = [...cutTexts.map(({ data }) => data), ...cutHints.map((field) => field.placeholder)];
    return words.map((text) => `cut in ${language}: ${text.trim()}`);
  });
  speak(own);
  Element.prototype.setAttribute = setAttribute;
  return [...new Set(cut)];
}

/** The French and Spanish texts that would not fit on the screen as it is now. Needs a development build. */
export function findCutTexts(page: Page): Promise<string[]> {
  const read = (language: string) => [language, JSON.parse(readFileSync(`src/assets/i18n/${language}.json`, 'utf8'))];
  // As one text: thousands of members take long to hand over.
  return page.evaluate(`(${measure})(${JSON.stringify(Object.fromEntries(['fr-ca', 'es-mx'].map(read)))})`);
}
