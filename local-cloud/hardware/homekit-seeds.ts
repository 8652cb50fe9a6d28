/*
 * Holds the homes and accessories that a new store is filled with, and expands short rows into
 * full records. Ids come from a row's position, and `bridgeId`, `hears` and the table of outdated
 * firmware refer to them, so a row inserted or moved within a home shifts what they point at.
 */
import type { Fields } from '../store.ts';

/** The first generation is up to date with this, the version of the cloud's "HOMEKIT" firmware. */
export const firstGenerationVersion = '1.5.46';

type Seed = [name: string, model: string, members?: Fields];

const common: Seed[] = [
  ['Dining Room', 'QDM02'],
  ['Bedroom', 'QDM02'],
  ['Porch Light', 'QSW02'],
  ['Coffee Maker', 'QPM02'],
  ['Table Lamp', 'QPD02'],
];
const plain: Seed[] = [
  ['Hallway', 'QDM03'],
  ['Chandelier', 'QDM06'],
  ['Garage', 'QSW03'],
  ['Pantry', 'QSW02'],
];

/**
 * In the last home the five common rows take places 0 to 4, which makes the bridges accessory-5
 * and accessory-6. The second bridge hears accessory-7, a node of the first.
 */
const homes: Seed[][] = [
  [...common, ...plain],
  [
    ...common,
    ...plain,
    ['Lamp', 'QDM03'],
    ['Ceiling Fan', 'QFN02'],
    ['Shed', 'QSW02', { isInRange: false, wakesOnIdentify: true }],
    ['Front Door', 'Lock 200'],
  ],
  [
    ...common,
    ['Upstairs Bridge', 'QBR01', { downloaded: '2.2.0', hears: { 'new-dimmer': -74, 'new-switch': -60 } }],
    [
      'Downstairs Bridge',
      'QBR01',
      { hasStrayCharacter: true, hears: { 'new-dimmer': -55, 'home-2-accessory-7': -68 } },
    ],
    ['[Bridged] Stairs', 'QDM04', { bridgeId: 'home-2-accessory-5' }],
    ['[Bridged] Attic', 'QSW04', { bridgeId: 'home-2-accessory-6' }],
  ],
];

/**
 * These are the Dining Room dimmer, with a newer version downloaded, and the Hallway dimmer of the
 * first generation.
 */
const outdated: Record<string, Fields> = {
  'home-0-accessory-0': { version: '1.9.0', downloaded: '1.10' },
  'home-0-accessory-5': { version: '1.4.12' },
};

function accessory(id: string, suffix: string, [name, model, members]: Seed, place: Fields = {}): Fields {
  const version = /0[36]$/.test(model) ? firstGenerationVersion : '2.1.38';
  // Later spreads win: a row's own members replace those derived from its place, and the outdated
  // versions replace both.
  return { id, kind: 'homekit-accessory', suffix, name, model, version, ...place, ...members, ...outdated[id] };
}

export const seededHomes = homes.map((_, number) => ({
  id: `home-${number}`,
  name: `Home ${number}`,
  isPrimary: number === 0,
}));

/**
 * The Shed, at place 11 of home 1, gets the suffix 1B11, power 0 and brightness 95. Place 12
 * reaches 100, so a longer home would go beyond that.
 */
export const seededAccessories: Fields[] = [
  ...homes.flatMap((seeds, home) =>
    seeds.map((seed, place) =>
      accessory(`home-${home}-accessory-${place}`, `${home}B${String(place).padStart(2, '0')}`, seed, {
        homeId: `home-${home}`,
        powerState: place % 2 ? 0 : 1,
        brightness: 40 + place * 5,
      }),
    ),
  ),
  // In no home yet. The phone's setup takes those in set-up mode, in this order; bridges take the two-wire ones.
  accessory('boxed-dimmer', '0C01', ['New Dimmer', 'QDM02', { isInSetUp: true }]),
  accessory('boxed-bridge', '0C02', ['New Bridge', 'QBR01', { isInSetUp: true, hears: { 'new-dimmer': -62 } }]),
  accessory('new-dimmer', '0A01', ['[Bridged] Dimmer', 'QDM04']),
  accessory('new-switch', '0A02', ['[Bridged] Switch', 'QSW04']),
];
