/*
 * Checks that a panel's directory gets exactly one line for each position, and that its file name
 * keeps only harmless characters.
 */
import { toEnglish } from '../../ui/language/english.testing';
import { generateBreakersForPanelSize, getDirectoryFileName } from './panel-directory';

describe('a directory', () => {
  it('has one line a position: the later of two breakers, and none from outside the panel', () => {
    const breakers = [2, 2, 0, 5].map((position, index) => ({ id: `b${index}`, name: `No. ${index}`, position }));
    const names = generateBreakersForPanelSize(4, breakers, toEnglish).map(({ name }) => name);
    expect(names).toEqual(['Breaker 1', 'No. 1', 'Breaker 3', 'Breaker 4']);
  });

  // Letters with accents pass; a name that is blank after trimming falls back to "panel".
  it.each([
    ['..\\a/b?', '___a_b_.pdf'],
    ['Sous-sol été_2', 'Sous-sol été_2.pdf'],
    [' ', 'panel.pdf'],
  ])('of "%s" is the file "%s"', (name, file) => expect(getDirectoryFileName(name)).toBe(file));
});
