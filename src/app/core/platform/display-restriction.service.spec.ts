/*
 * Checks the display rules against a fake window whose width the tests set, covering both the
 * reaction to a resize and the handling of bounds.
 */
import { TestBed } from '@angular/core/testing';
import { Platform } from '@ionic/angular';
import { Subject } from 'rxjs';
import { beforeEach, describe, expect, it } from 'vitest';
import { fake } from '../util/fake.testing';
import { DisplayConfiguration, DisplayRestrictionService } from './display-restriction.service';

describe('DisplayRestrictionService', () => {
  // Exactly the `lg` breakpoint, which lets the cases tell an inclusive bound from an exclusive
  // one. The fake reads this variable at each call.
  let width = 992;
  const resize = new Subject<void>();
  let display: DisplayRestrictionService;

  beforeEach(() => {
    // Must be reset before the service is injected, because the service reads the width when it is
    // created.
    width = 992;
    TestBed.configureTestingModule({
      providers: [{ provide: Platform, useValue: fake<Platform>({ resize, width: () => width }) }],
    });
    display = TestBed.inject(DisplayRestrictionService);
  });

  it('follows the window', () => {
    expect([display.isLargeScreen, display.activeScreenWidthThreshold]).toEqual([true, 'lg']);
    // One pixel below `sm` (576), so `xs` is what remains. The service notices only after `resize`
    // emits.
    width = 575;
    resize.next();
    expect([display.isLargeScreen, display.activeScreenWidthThreshold]).toEqual([false, 'xs']);
  });

  it.each<[string, DisplayConfiguration, boolean]>([
    ['a bound equal to the width is outside', { platform: 'all', minWidth: 'lg', maxWidth: 'all' }, false],
    ['unless it is inclusive', { platform: 'all', minWidth: 'lg', maxWidth: 'all', inclusive: true }, true],
    ['above the width', { platform: 'all', minWidth: 'all', maxWidth: 'xl' }, true],
    ['no lower bound counts as 0', { platform: 'all', maxWidth: 'all' }, true],
    ['no platform is never shown', { minWidth: 'all', maxWidth: 'all' }, false],
    ['inverted shows what is hidden', { minWidth: 'all', maxWidth: 'all', inverted: true }, true],
  ])('%s', (_, config, visible) => expect(display.isVisibleConfig(config)).toBe(visible));
});
