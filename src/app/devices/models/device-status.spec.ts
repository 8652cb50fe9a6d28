/*
 * Checks the status text with a translator that returns any key it has no text for, so
 * DISCONNECTED and ON reach the screen through title casing alone.
 */
import { expect, it } from 'vitest';
import { getDeviceStatusText } from './device-status';

const texts: Record<string, string> = { OFF: 'OFF', 'FAN_SPEED_CONTROLLER_BUTTONS.MEDIUM': 'Med' };
/**
 * Rows override this base; it has no model and no brightness, so by itself it reads as a plain On.
 */
const on = { power: 'ON', connected: true, canSetLevel: true };

it.each([
  ['no connection wins', { power: 'ON' }, 'Disconnected'],
  ['no record', undefined, 'Disconnected'],
  ['off', { ...on, power: 'OFF' }, 'Off'],
  ['a plain switch', { ...on, canSetLevel: false, brightness: 40 }, 'On'],
  ['a dimmer', { ...on, model: 'QDM01', brightness: 40 }, 'On, 40%'],
  ['a level out of bounds', { ...on, brightness: 140 }, 'On, 100%'],
  ['a dimmer without a level', on, 'On'],
  ['a fan', { ...on, model: 'QFN02', brightness: 55 }, 'On, Med'],
])('%s', (_, device, text) => expect(getDeviceStatusText(device, (key) => texts[key] ?? key)).toBe(text));
