/*
 * Presses the slider's bar with a simulated mouse at a given height and checks the value that
 * comes out. The cases cover clamping, rounding to steps, an uneven range and bars that must stay
 * silent.
 */
import { inputBinding, outputBinding } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideIonicAngular } from '@ionic/angular';
import { expect, it } from 'vitest';
import { DimBarSliderComponent } from './dim-bar-slider.component';

it.each([
  ['three quarters up', {}, 75, 75],
  ['above the bar', {}, 130, 100],
  ['below the bar', { min: 10 }, -30, 10],
  ['between two steps, nearer the lower', { step: 25 }, 60, 50],
  ['in the middle of two steps', { step: 25 }, 62.5, 75],
  ['at the top of a range that is no whole number of steps', { min: 1, step: 25 }, 100, 100],
  ['on a bar without a range', { min: 20, max: 20, value: 20 }, 80, undefined],
  ['on a disabled bar', { disabled: true }, 75, undefined],
])('a finger %s', async (_, inputs, percent, expected) => {
  TestBed.configureTestingModule({ providers: [provideIonicAngular({ animated: false })] });
  // Stays undefined unless valueChange fires, which is how the last two cases prove that nothing
  // was emitted.
  let value: unknown;
  const fixture = TestBed.createComponent(DimBarSliderComponent, {
    bindings: [
      ...Object.entries(inputs).map(([name, bound]) => inputBinding(name, () => bound)),
      outputBinding('valueChange', (next) => (value = next)),
    ],
  });
  await fixture.whenStable();
  const bar: HTMLElement = fixture.nativeElement.querySelector('.bar');
  // The test sets its own geometry: top 100 and height 200, so the bottom is at 300.
  bar.getBoundingClientRect = () => new DOMRect(0, 100, 132, 200);
  // Two pixels make one percent, counted from the bottom: 75 gives 300 - 150 = 150.
  const finger = { clientY: 300 - 2 * percent, bubbles: true };
  bar.dispatchEvent(new MouseEvent('mousedown', finger));
  document.dispatchEvent(new MouseEvent('mouseup', finger));
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(value).toBe(expected);
});
