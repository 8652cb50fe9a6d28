import { deviceGlyphs } from './device-glyphs.mjs';

/** The pictures of activities and scenes; they exist in the "on" form only. See device-glyphs.mjs for the notation. */
export const activityGlyphs = {
  'all-off': deviceGlyphs.bulb.replaceAll('* ', ''),
  'all-on': deviceGlyphs.bulb,
  away: `
    M4 15.5 16 5l12 10.5
    M7 13v13a2 2 0 0 0 2 2h8
    M25 13v2.5
    M19 22h9
    M25 18.5l3.5 3.5-3.5 3.5`,
  dinner: `
    * M6 21.5a10 10 0 0 1 20 0z
    M3.5 26h25
    M16 9v2.5`,
  'good-morning': `
    * M9.5 20a6.5 6.5 0 0 1 13 0z
    M4 20h24
    M9.5 24.5h13
    M16 6v3.5
    M6.3 10l2.4 2.4
    M25.7 10l-2.4 2.4`,
  goodnight: `
    * M14 6a10.7 10.7 0 1 0 13 13.5A9.8 9.8 0 0 1 14 6z
    M22.5 4.5v5
    M20 7h5`,
  home: `
    * M13 28v-7a1 1 0 0 1 1-1h4a1 1 0 0 1 1 1v7z
    M4 15.5 16 5l12 10.5
    M7 13v13a2 2 0 0 0 2 2h14a2 2 0 0 0 2-2V13`,
  movie: `
    * M5 13h22v13a2 2 0 0 1-2 2H7a2 2 0 0 1-2-2z
    M4.3 8.8 25.6 4.2l1 4.3L5.2 13z
    M11.5 7.3l2 4
    M18.5 5.8l2 4`,
  party: `
    * M16 3.5a7 8 0 1 1 0 16 7 8 0 1 1 0-16z
    M16 19.5l-2 3.5h4z
    M16 23c.5 2.5-2.5 2.5-2.5 5.5`,
  reading: `
    * M16 9c-3-2.3-6.5-3-11-3v18c4.5 0 8 .7 11 3z
    M16 9c3-2.3 6.5-3 11-3v18c-4.5 0-8 .7-11 3`,
  sleep: `
    * M4 18.5h24V24H4z
    M4 8.5v19
    M28 24v3.5
    M13 18.5V17a3 3 0 0 1 3-3h9a3 3 0 0 1 3 3v1.5
    M7.5 14.8h2`,
  tv: `
    * M6 5.5h20a2 2 0 0 1 2 2v13a2 2 0 0 1-2 2H6a2 2 0 0 1-2-2v-13a2 2 0 0 1 2-2z
    M11 27h10`,
};
