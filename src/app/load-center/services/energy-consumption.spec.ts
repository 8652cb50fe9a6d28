/*
 * Runs the breaker and residence energy services over real fetching and storage code, with the
 * cloud and the phone's storage faked. The cloud's week, month and year calls share one mock, so
 * its answers and its calls tell whether a figure came from the cloud or from the phone. Clock and
 * time zone are fixed before each test, and tests move them to end records or billing cycles.
 * Records and preferences lie as text in two separate maps, which tests fill and read directly.
 */
import { TestBed } from '@angular/core/testing';
import { map, NEVER, Observable, of, Subject, throwError, timer } from 'rxjs';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { CloudApiSettings } from '../../cloud/cloud-api-settings';
import { CloudAuth } from '../../cloud/cloud-auth';
import { ResidenceApi, ResidentialBreakerApi } from '../../cloud/services';
import { NativeStorageService } from '../../core/storage/native-storage.service';
import { fake } from '../../core/util/fake.testing';
import { SerializationTransportContext } from '../../core/util/serialization';
import { AppPreferencesManagerService } from '../../session/account/app-preferences-manager.service';
import { AppSessionService } from '../../session/app-session.service';
import { CloudEnergyPoint } from '../models/energy-points';
import { EnergyConsumptionStorageService } from './energy-consumption-storage.service';
import { LoadCenterBreakerEnergyConsumptionService } from './load-center-breaker-energy-consumption.service';
import { LoadCenterPreferencesService } from './load-center-preferences.service';
import { ResidenceEnergyConsumptionService } from './residence-energy-consumption.service';

const billingDayKey = 'loadCenterPreferences$MH_HLC_BILLINGDAYKEY';
const targetKey = 'loadCenterPreferences$maxConsumption';
/**
 * Must equal what `getCompositeKey` makes for B1 and the month. Under another key the damaged text
 * would land beside the record, and 12.345 would still be served.
 */
const monthKey = '$ENERGY_CONSUMPTION$:ResidentialBreaker:B1:MTD';
/**
 * A reading for one day of April 2025. `theMonth` counts from 1, the `Date` constructor from 0, so
 * April is 4 here and 3 in the dates below.
 */
const april = (theDay: number, energyConsumption: number) => ({
  theDay,
  theMonth: 4,
  theYear: 2025,
  energyConsumption,
});

const contextOver = (texts: Map<string, string>) =>
  new SerializationTransportContext({
    getItem: async (key) => texts.get(key) ?? '',
    setItem: async (key, value) => texts.set(key, value),
    remove: async (key) => texts.delete(key),
  });

describe('energy figures', () => {
  const cloudAddress = CloudApiSettings.getPath();
  const ask = vi.fn<(...values: unknown[]) => Observable<CloudEnergyPoint[]>>();
  let phone: Map<string, string>;
  let preferences: Map<string, string>;
  let personId: number;
  let session: { residenceId: number; targetKwhRate: number; targetTimeZone: string };
  let breakers: LoadCenterBreakerEnergyConsumptionService;
  const kwhOf = (id = 'B1') => breakers.loadBreakerConsumptionKwhForBillingMonth(id);

  beforeEach(() => {
    // The zone is set before the date is built, because `new Date(2025, 3, 20, 10, 30)` is read in
    // local time.
    vi.stubEnv('TZ', 'America/Denver');
    vi.useFakeTimers({ now: new Date(2025, 3, 20, 10, 30) });
    ask.mockReset().mockReturnValue(of([april(20, 12.345)]));
    // The maps must be new before the providers are made, as each storage context holds on to the
    // map it is given. `personId` is read at each call, so a test can change it later.
    [phone, preferences, personId] = [new Map(), new Map(), 1];
    const tables = {
      residentialBreakerPanels: { focusKey: 'P1', setFocusByKey: () => {} },
      residentialBreakers: new Map([['B1', { position: 7 }]]),
    };
    session = Object.assign({ residenceId: 1, targetKwhRate: 0.13, targetTimeZone: 'America/Denver' }, tables);
    // Queued answers are used up in the order of the calls, whatever period is asked for. A test
    // that loads a day has to add that call.
    const api = { energyConsumptionForWeek: ask, energyConsumptionForMonth: ask, energyConsumptionForYear: ask };
    TestBed.configureTestingModule({
      providers: [
        { provide: AppSessionService, useValue: fake<AppSessionService>(session) },
        { provide: CloudAuth, useValue: fake<CloudAuth>({ getCurrentUserId: () => personId }) },
        { provide: ResidenceApi, useValue: api },
        { provide: ResidentialBreakerApi, useValue: api },
        {
          provide: NativeStorageService,
          useValue: fake<NativeStorageService>({ serializationContext: contextOver(phone) }),
        },
        {
          provide: AppPreferencesManagerService,
          useValue: fake<AppPreferencesManagerService>({ manager: { serializationContext: contextOver(preferences) } }),
        },
      ],
    });
    breakers = TestBed.inject(LoadCenterBreakerEnergyConsumptionService);
  });

  afterEach(() => {
    vi.useRealTimers();
    vi.unstubAllEnvs();
    // The address is set on the class, outside the test bed, and would carry over into later
    // tests.
    CloudApiSettings.setBaseURL(cloudAddress);
  });

  describe('on the phone', () => {
    // Each row loads B1 at 10:30, which leaves a record that ends at 11:00, then changes one thing
    // and loads again. 12.345 means that the phone answered, 1 that the cloud was asked anew. At
    // 11:00 sharp the record is over, since its `ttl` must be greater than the current time.
    it.each<[string, () => unknown, number]>([
      ['are served until the full hour', () => vi.setSystemTime(new Date(2025, 3, 20, 10, 59, 59)), 12.345],
      ['end at the full hour', () => vi.setSystemTime(new Date(2025, 3, 20, 11)), 1],
      ['are not for another person', () => (personId = 2), 1],
      ['are not for another home', () => (session.residenceId = 2), 1],
      ['are not for another time zone, a day off', () => vi.stubEnv('TZ', 'America/Los_Angeles'), 1],
      ['are not for another cloud', () => CloudApiSettings.setBaseURL('https://qa.example'), 1],
      ['are not for another billing day', () => TestBed.inject(LoadCenterPreferencesService).saveBillingDay(5), 1],
      ['do not count when damaged', () => phone.set(monthKey, '{"ttl":'), 1],
    ])('%s', async (_, change, kwh) => {
      await kwhOf();
      ask.mockReturnValue(of([april(20, 1)]));
      await change();
      expect(await kwhOf()).toBe(kwh);
    });

    it('hold neither an empty answer nor a silence', async () => {
      ask.mockReturnValueOnce(NEVER).mockReturnValueOnce(of([]));
      // The rejection is awaited before the clock moves, so that it is already handled when the
      // timeout strikes.
      await Promise.all([expect(kwhOf()).rejects.toThrow('Timeout'), vi.advanceTimersByTimeAsync(5000)]);
      // The empty answer sums to 0 and is stored, but a record without points is not served, so
      // the second load asks again.
      expect([await kwhOf(), await kwhOf()]).toEqual([0, 12.345]);
    });

    it('end at the full hour in which they were asked for, however late they come', async () => {
      // Asked one second before midnight, answered one second after. The record's end is reckoned
      // before the fetch and is therefore midnight, already past; reckoned afterwards it would be
      // 1:00, and the 30 would be served again.
      vi.setSystemTime(new Date(2025, 3, 20, 23, 59, 59));
      ask.mockReturnValueOnce(timer(2000).pipe(map(() => [april(20, 30)])));
      const first = kwhOf();
      await vi.advanceTimersByTimeAsync(2000);
      await first;
      expect(await kwhOf()).toBe(12.345);
    });

    it('are all cleared, also those that were stored together', async () => {
      phone.set('other', 'stays');
      // The three saves overlap while adding to one key list. A key lost there would leave its
      // record behind, which the comparison of the whole map shows.
      await Promise.all(['B1', 'B2', 'B3'].map((id) => kwhOf(id)));
      expect(phone.has(monthKey)).toBe(true);
      await TestBed.inject(EnergyConsumptionStorageService).clearCache();
      expect(Object.fromEntries(phone)).toEqual({ other: 'stays', $ENERGY_CONSUMPTION$allKeys: '[]' });
    });
  });

  describe('of a breaker', () => {
    it('cover the billing cycle from its first day to the end of today', async () => {
      preferences.set(billingDayKey, '18');
      const thisMorning = { theDay: new Date(2025, 3, 20, 9).toISOString(), energyConsumption: 2.345 };
      ask.mockReturnValue(of([april(17, 100), april(18, 10), thisMorning]));
      await breakers.initialize('P1');

      // The 17th lies before the cycle, so 10 + 2.345 kWh at 0.13 make 1.60485, rounded to 1.6.
      expect(await breakers.loadBreakerConsumptionCostForBillingMonth('B1')).toBe(1.6);
      expect(await breakers.loadBreakerConsumptionGraphDataForMonth('B1')).toEqual([
        { label: '4/18', value: 10 },
        { label: '4/19', value: 0 },
        { label: '4/20', value: 2.345 },
      ]);
      // Cost and graph are served from one record, so there is a single call.
      expect(ask.mock.calls).toEqual([['P1', 'B1', new Date().toISOString(), 'America/Denver', 7, { theDay: 18 }]]);
    });

    it('make a week and a year that end today', async () => {
      const week = await breakers.loadBreakerConsumptionGraphDataForWeek('B1');
      const year = await breakers.loadBreakerConsumptionGraphDataForYear('B1');
      // 20 April 2025 is a Sunday, so seven days that end today begin on a Monday, and today has
      // index 6.
      expect(week.map(({ label }) => label).join(' ')).toBe('Mon Tues Wed Thurs Fri Sat Sun');
      expect([week[6].value, year[11]]).toEqual([12.345, { label: 'Apr', value: 12.345 }]);
    });
  });

  describe('of the residence', () => {
    it('stay as they were when a later load fails, until the next billing cycle', async () => {
      const energy = TestBed.inject(ResidenceEnergyConsumptionService);
      expect(energy.figures.currentMonth).toBeUndefined();
      await energy.loadConsumptionData();
      expect(energy.figures.currentMonth).toEqual({ start: new Date(2025, 3, 1), end: new Date(2025, 3, 20) });
      vi.setSystemTime(new Date(2025, 3, 20, 12));
      ask.mockReturnValue(throwError(() => 'away'));
      await expect(energy.loadConsumptionData()).rejects.toBe('away');
      expect(energy.figures.currentMonthCost).toBeCloseTo(1.60485, 5);
      // The points belong to the cycle that began on 1 April. On 2 May the cycle's start is 1 May,
      // so they no longer count.
      vi.setSystemTime(new Date(2025, 4, 2, 12));
      expect(energy.figures.currentMonthCost).toBeUndefined();
    });

    it('cost a year from the first of January, though the graph reaches back twelve months', async () => {
      vi.setSystemTime(new Date(2026, 0, 2, 12));
      const month = (theYear: number, theMonth: number) => ({ theDay: 1, theMonth, theYear, energyConsumption: 100 });
      ask.mockReturnValue(of([month(2025, 11), month(2025, 12), month(2026, 1)]));
      const energy = TestBed.inject(ResidenceEnergyConsumptionService);
      await energy.loadConsumptionData();
      // January alone counts: 100 kWh at 0.13 are 13. With the two months of 2025 it would be 39.
      expect(energy.figures.yearToDateCost).toBeCloseTo(13);
      expect(
        energy.figures
          .yearGraphPoints()!
          .slice(-3)
          .map(({ value }) => value),
      ).toEqual([100, 100, 100]);
    });

    it.each([
      ['home', () => (session.residenceId = 2)],
      ['person', () => (personId = 2)],
    ])('do not show for another %s, even when they come late', async (_, change) => {
      const energy = TestBed.inject(ResidenceEnergyConsumptionService);
      const lateYear = new Subject<CloudEnergyPoint[]>();
      // The month is answered at once while the year waits for the subject, so the change falls
      // between the two.
      ask.mockReturnValueOnce(of([april(20, 5)])).mockReturnValueOnce(lateYear);
      const load = energy.loadConsumptionData();
      await vi.advanceTimersByTimeAsync(100);
      expect(energy.figures.currentMonthCost).toBe(0.65);
      change();
      // The load keeps the figures object that it picked at its start, so the late year lands with
      // the former viewer.
      lateYear.next([april(1, 50)]);
      await load;
      expect([energy.figures.currentMonthCost, energy.figures.yearToDateCost]).toEqual([undefined, undefined]);
    });
  });

  describe('preferences', () => {
    it("begin a billing cycle by the home's calendar, not the phone's", () => {
      // It is 5:00 on 30 April in Denver, but already 1:00 on 1 May in Kiritimati. The cycle takes
      // the home's date and gives it as a midnight in the phone's zone.
      vi.setSystemTime('2025-04-30T11:00Z');
      session.targetTimeZone = 'Pacific/Kiritimati';
      const mayFirst = new Date(2025, 4, 1);
      expect(TestBed.inject(LoadCenterPreferencesService).currentBillingCycle).toEqual({
        start: mayFirst,
        end: mayFirst,
      });
    });

    it.each([
      ['', 200],
      ['"150"', 150],
      ['"much"', 200],
    ])('read the stored target %j as %i', async (stored, target) => {
      preferences.set(targetKey, stored);
      const service = TestBed.inject(LoadCenterPreferencesService);
      await service.load();
      expect(service.maxConsumption).toBe(target);
    });

    // 28 is the last day that occurs in every month.
    it.each([
      [31, '28'],
      [0, '1'],
    ])('store the billing day %i as %s', async (day, stored) => {
      await TestBed.inject(LoadCenterPreferencesService).saveBillingDay(day);
      expect(preferences.get(billingDayKey)).toBe(stored);
    });
  });
});
