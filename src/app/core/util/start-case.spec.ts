/*
 * Pins how text becomes capitalised words: hyphens, underscores and inner capitals split it, while
 * accents and apostrophes vanish without splitting.
 */
import { expect, it } from 'vitest';
import { startCase } from './start-case';

it.each([
  ['Wi-Fi Bridge', 'Wi Fi Bridge'],
  ['4 Button Controller', '4 Button Controller'],
  ['Load Center (HSMMA)', 'Load Center HSMMA'],
  ['torchiere-lamp', 'Torchiere Lamp'],
  ['ledBulb_two', 'Led Bulb Two'],
  ['éteint, l’été', 'Eteint Lete'],
  ['', ''],
])('%s', (text, expected) => expect(startCase(text)).toBe(expected));
