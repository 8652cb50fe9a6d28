import { inputBinding } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { afterEach, expect, it } from 'vitest';
import type { IotSwitch } from '../../../cloud/models/iot-switch';
import { PivotMap } from '../../../core/util/pivot-map';
import { IotDeviceCardComponent } from '../../../devices/components/iot-device-card.component';
import { IotSwitchManagerService } from '../../../devices/services/iot-switch-manager.service';
import { TapFailureService } from '../../../ui/dialogs/tap-failure.service';
import { ModalManagerService } from '../../../ui/modals/modal-manager.service';
import { HomeDevicesComponent } from './home-devices.component';

const templateUpdate = 2;
const setProfiler = (globalThis as any).ng.ɵsetProfiler as (
  profiler: ((event: number, component: unknown) => void) | null,
) => void;

afterEach(() => setProfiler(null));

it('draws the card of a changed device anew and no other', async () => {
  const table = new PivotMap<IotSwitch>();
  const devices = table.upsertMany(
    [1, 2, 3].map((id) => ({ id, name: `Lamp ${id}`, model: 'QDM02', power: 'OFF', connected: true }) as IotSwitch),
  );
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: IotSwitchManagerService, useValue: {} },
      { provide: ModalManagerService, useValue: {} },
      { provide: TapFailureService, useValue: {} },
    ],
  });
  const fixture = TestBed.createComponent(HomeDevicesComponent, { bindings: [inputBinding('devices', () => devices)] });
  await fixture.whenStable();

  const drawn = new Set<string>();
  setProfiler((event, component) => {
    if (event === templateUpdate && component instanceof IotDeviceCardComponent) drawn.add(component.name()!);
  });
  table.upsertByKey(2, { power: 'ON' });
  await fixture.whenStable();
  expect([...drawn]).toEqual(['Lamp 2']);
});
