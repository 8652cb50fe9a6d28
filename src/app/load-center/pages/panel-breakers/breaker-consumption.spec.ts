/*
 * Checks BreakerConsumption against a fake energy service: which breakers it lists and in what
 * order, that an overtaken load is dropped, and how many requests run at once.
 */
import { TestBed } from '@angular/core/testing';
import { expect, it, vi } from 'vitest';
import { sleep } from '../../../core/util/async';
import { fake } from '../../../core/util/fake.testing';
import { LoadCenterBreakerEnergyConsumptionService } from '../../services/load-center-breaker-energy-consumption.service';
import { LoadCenterPreferencesService } from '../../services/load-center-preferences.service';
import { BreakerConsumption } from './breaker-consumption';

/**
 * The two equal values show what happens to ties: an ascending sort gives first, second, highest,
 * and reversing it puts second before first.
 */
const kwh: Record<string, number> = { first: 4.5, highest: 10, second: 4.5 };
/**
 * One breaker has an empty name, so its id must serve as the label; the NONE-1 model must be left
 * out.
 */
const breakers = [
  ...Object.keys(kwh).map((id) => ({ id, name: id === 'second' ? '' : `${id} breaker`, position: 1, model: 'QBR120' })),
  { id: 'plain', name: 'plain', position: 2, model: 'NONE-1' },
];

/**
 * The given methods are spread last, so a test can also replace the default initialize.
 */
function consumptionOf(energy: object): BreakerConsumption {
  const preferences = { currentBillingCycle: { start: new Date(), end: new Date() } };
  TestBed.configureTestingModule({
    providers: [
      BreakerConsumption,
      {
        provide: LoadCenterBreakerEnergyConsumptionService,
        useValue: fake<LoadCenterBreakerEnergyConsumptionService>({ initialize: async () => undefined, ...energy }),
      },
      { provide: LoadCenterPreferencesService, useValue: fake<LoadCenterPreferencesService>(preferences) },
    ],
  });
  return TestBed.inject(BreakerConsumption);
}

it('lists the smart breakers, highest first and by id where a name is missing, and a late answer for the former mode changes nothing', async () => {
  const consumption = consumptionOf({
    loadBreakerConsumptionCostForBillingMonth: () => sleep(10).then(() => 99),
    loadBreakerConsumptionKwhForBillingMonth: async (id: string) => kwh[id],
  });
  await consumption.watch(true);
  await consumption.loadFor('panel', breakers);

  // The cost answers come 10 ms late, after the kWh load has taken over. Waiting for both makes
  // sure that the late 99s have arrived before the check.
  await Promise.all([consumption.show('COST'), consumption.show('KWH')]);

  expect(consumption.points()).toEqual([
    { label: 'highest breaker', value: 10 },
    { label: 'second', value: 4.5 },
    { label: 'first breaker', value: 4.5 },
  ]);
});

it('asks for a few breakers at a time, and only while somebody looks', async () => {
  const answers: (() => void)[] = [];
  // Each request stays open until the test calls its entry in answers.
  const loadBreakerConsumptionCostForBillingMonth = vi.fn(
    () => new Promise<number>((resolve) => answers.push(() => resolve(1))),
  );
  const consumption = consumptionOf({ loadBreakerConsumptionCostForBillingMonth });
  // The zero sleep lets pending promise callbacks run before the calls are counted.
  const asked = async () => (await sleep(0), loadBreakerConsumptionCostForBillingMonth.mock.calls.length);
  const panel = Array.from({ length: 31 }, (_, n) => ({ id: `${n}`, name: '', position: n + 1, model: 'QBR120' }));

  await consumption.loadFor('panel', panel);
  expect(await asked()).toBe(0);
  void consumption.watch(true);
  expect(await asked()).toBe(4);
  // One answer frees one lane, which takes the fifth breaker.
  answers[0]();
  expect(await asked()).toBe(5);
  void consumption.watch(false);
  // This lane is freed as well, but finds its load outdated and asks for nothing more.
  answers[1]();
  expect(await asked()).toBe(5);
});
