import { RadioGroupSelection } from './radio-group-selection';

it('chooses one value at a time and tells of each change once', () => {
  const changes: unknown[] = [];
  const group = new RadioGroupSelection<string>((value) => changes.push(value));
  const [a, b] = [group.forValue('a'), group.forValue('b')];
  a.selected = true;
  b.selected = true;
  a.selected = false; // not the chosen one
  expect([group.selected, a.selected, b.selected, group.hasSelection]).toEqual(['b', false, true, true]);
  b.selected = false;
  expect(changes).toEqual([undefined, 'a', 'b', undefined]);
});

it('keeps the choice where none is not allowed', () => {
  const group = new RadioGroupSelection<string>(undefined, false);
  group.selected = 'a';
  group.forValue('a').selected = false;
  expect(group.selected).toBe('a');
});
