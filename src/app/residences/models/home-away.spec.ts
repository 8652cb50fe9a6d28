/*
 * Checks both directions of the home and away links: reading the present choice from the
 * activities, and working out the link that each activity needs for a given choice.
 */
import { expect, it } from 'vitest';
import type { Residence } from '../../cloud/models/residence';
import type { ResidentialActivity } from '../../cloud/models/residential-activity';
import { linkFor, presentChoice } from './home-away';

/**
 * Ids count from 1 in the order of the links, so `activities(null, 7)` gives activity 1 unlinked
 * and activity 2 linked to residence 7.
 */
const activities = (...links: (number | null)[]) =>
  links.map((onHomeId, index) => ({ id: index + 1, residenceId: 7, onHomeId }) as ResidentialActivity);

// A link of 0 counts as none. With the switch off, an existing link yields undefined rather than
// null.
it.each([
  ['the linked activity', true, activities(null, 7, 7), 2],
  ['nothing while the links are off', false, activities(null, 7), undefined],
  ['to run none where no activity is linked', true, activities(null, 0), null],
  ['to run none in a home that was never set up', false, activities(null, null), null],
])('starts with %s', (_, isOnHomeActivityEnabled, list, choice) => {
  expect(presentChoice({ isOnHomeActivityEnabled } as Residence, list, 'onHomeId')).toBe(choice);
});

// Choosing activity 1 moves the link from 2 to 1, null clears both, and undefined keeps what is
// there.
it.each([
  ['one activity', 1, [7, null]],
  ['none', null, [null, null]],
  ['nothing yet', undefined, [null, 7]],
])('links the activities for the choice of %s', (_, choice, links) => {
  expect(activities(null, 7).map((activity) => linkFor(activity, 'onHomeId', choice))).toEqual(links);
});
