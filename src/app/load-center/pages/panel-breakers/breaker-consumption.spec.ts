import { TestBed } from '@angular/core/testing';
import { sleep } from '../../../core/util/async';
import { LoadCenterBreakerEnergyConsumptionService } from '../../services/load-center-breaker-energy-consumption.service';
import { LoadCenterPreferencesService } from '../../services/load-center-preferences.service';
import { BreakerConsumption } from './breaker-consumption';

const kwh: Record<string, number> = { first: 4.5, highest: 10, second: 4.5 };
const breakers = [
  ...Object.keys(kwh).map((id) => ({ id, name: id === 'second' ? '' : `${id} breaker`, position: 1, model: 'QBR120' })),
  { id: 'plain', name: 'plain', position: 2, model: 'NONE-1' },
];

it('lists the smart breakers, highest first and by id where a name is missing, and a late answer for the former mode changes nothing', async () => {
  const energy = {
    initialize: async () => undefined,
    loadBreakerConsumptionCostForBillingMonth: () => sleep(10).then(() => 99),
    loadBreakerConsumptionKwhForBillingMonth: async (id: string) => kwh[id],
  };
  TestBed.configureTestingModule({
    providers: [
      BreakerConsumption,
      { provide: LoadCenterBreakerEnergyConsumptionService, useValue: energy },
      {
        provide: LoadCenterPreferencesService,
        useValue: { currentBillingCycle: { start: new Date(), end: new Date() } },
      },
    ],
  });
  const consumption = TestBed.inject(BreakerConsumption);
  await consumption.loadFor('panel', breakers);

  await Promise.all([consumption.show('COST'), consumption.show('KWH')]);

  expect(consumption.points()).toEqual([
    { label: 'highest breaker', value: 10 },
    { label: 'second', value: 4.5 },
    { label: 'first breaker', value: 4.5 },
  ]);
});
