/*
 * Runs the real store on a serialization context whose cloud value and owner are plain variables,
 * so that the test can play another phone or another person by assigning to them.
 */
import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import { fake } from '../../core/util/fake.testing';
import { SerializationTransportContext } from '../../core/util/serialization';
import { AppPreferencesManagerService } from './app-preferences-manager.service';
import { ResidencePreferencesStore } from './residence-preferences-store';

it("takes over another phone's choice of home only while this phone has none", async () => {
  let [personId, stored] = [1, '5'];
  const serializationContext = new SerializationTransportContext({
    getItem: async () => stored,
    setItem: async () => undefined,
    remove: async () => undefined,
    getOwner: () => personId,
  });
  const preferences = fake<AppPreferencesManagerService>({ manager: { serializationContext } });
  TestBed.configureTestingModule({ providers: [{ provide: AppPreferencesManagerService, useValue: preferences }] });
  const store = TestBed.inject(ResidencePreferencesStore);
  expect(await store.load()).toBe(5);
  // Plays another phone's choice: load() still gives 5, because lazyLoad() has a value already.
  stored = '6';
  expect(await store.load()).toBe(5);
  // A new owner makes the value 5 void, so the next load asks again and gets '6'.
  personId = 2;
  expect(await store.load()).toBe(6);
});
