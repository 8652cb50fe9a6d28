/*
 * Checks the paths and file names that `AssetPathService` puts together, and which bar picture the
 * signal strength pipe chooses.
 */
import { TestBed } from '@angular/core/testing';
import { RssiIconAssetPathPipe } from '../pipes/rssi-icon-asset-path.pipe';
import { AssetPathService } from './asset-path.service';

let assets: AssetPathService;
beforeEach(() => (assets = TestBed.inject(AssetPathService)));

// The last two types are unknown and give the file name back. Every plain object inherits
// `toString`, so that row fails if the folder lookup accepts inherited keys.
it.each([
  ['icon', 'icon-no-wifi/icon-no-wifi.svg', '/assets/img/icons/icon-no-wifi/icon-no-wifi.svg'],
  ['enrollmentIllustration', 'a.png', '/assets/img/illustrations/enrollment/a.png'],
  ['translation', 'en-us.json', '/assets/i18n/en-us.json'],
  ['movies', 'a.mp4', 'a.mp4'],
  ['toString', 'a.mp4', 'a.mp4'],
])('finds %s %s', (type, file, path) => expect(assets.getAbsolutePath(type, file)).toBe(path));

// The dot in "docs.d/readme" is no ending, since a slash follows before the name is over.
it.each([
  ['fan', 'fan.svg'],
  ['fan.png', 'fan.png'],
  ['photo.PNG', 'photo.PNG.svg'],
  ['docs.d/readme', 'docs.d/readme.svg'],
])('gives "%s" an ending where it has none', (name, file) =>
  expect(AssetPathService.optAppendExtension(name, 'svg')).toBe(file),
);

it('lowers only the state in a device icon', () =>
  expect(assets.getDynamicIconRelativePath('Ceiling-Fan', 'ON')).toBe('icon-Ceiling-Fan/icon-Ceiling-Fan-on.svg'));

// A missing model has no entry in the map and falls back to the switch picture.
it.each([
  ['QDM01', 'switch'],
  ['QBC01', '4btn'],
  ['QMA01', 'breaker'],
  [undefined, 'switch'],
])('shows model %s flashing as "%s"', (model, kind) =>
  expect(assets.getEnrollmentIllustrationPathByModelType(model)).toMatch(new RegExp(`/flashing-LED-${kind}.svg$`)),
);

it.each([
  ['percent', 85, false, 5],
  ['text', '30', false, 2],
  ['dBm', -50, false, 4],
  ['level', 1, true, 1],
  ['no level', 17, true, 0],
  ['no number', 'strong', false, 0],
])('draws a signal strength: %s', (_, value, isLevel, bars) => {
  // Created by hand, the pipe needs an injection context for any `inject()` call during its
  // construction.
  const pipe = TestBed.runInInjectionContext(() => new RssiIconAssetPathPipe());
  expect(pipe.transform(value, isLevel)).toMatch(new RegExp(`/64_${bars}bars.png$`));
});
