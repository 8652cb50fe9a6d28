/*
 * Checks that the text for the log names the phone's model but leaves out its own id.
 */
import { TestBed } from '@angular/core/testing';
import { AppPlatform } from '../../core/platform/app-platform';
import { NullDevicePlugin } from '../../core/platform/plugins/device';
import { fake } from '../../core/util/fake.testing';
import { PlatformDiagnosticsService } from './platform-diagnostics.service';

it('describes the phone for the log without the id that credentials are encrypted with', () => {
  // Outside the native shell the service would describe the browser instead of the fake phone, and
  // the check for the model would fail.
  vi.spyOn(AppPlatform, 'isNativeShell', 'get').mockReturnValue(true);
  const phone = { model: 'Pixel', platform: 'android', uuid: 'd3v1c3' };
  TestBed.configureTestingModule({
    providers: [{ provide: NullDevicePlugin, useValue: fake<NullDevicePlugin>(phone) }],
  });
  const text = TestBed.inject(PlatformDiagnosticsService).dumpSerializableFields();
  expect(text).toContain('Pixel');
  expect(text).not.toContain('d3v1c3');
});
