/*
 * Hands ESLint two-line modules under chosen paths in src/app and counts what the rule
 * house/layers says about the import in each. Two lists of pairs drive the single test: a pair
 * holds the importing file and the path it imports, and its list decides whether exactly one
 * complaint is due or none. No page is opened, as the linter runs inside the test itself.
 */
import { expect, test } from '@playwright/test';
import { ESLint } from 'eslint';

/**
 * The second path is relative to the folder of the first, so its '../' steps must fit that
 * folder's depth: from devices/pages/devices-on, three of them lead to src/app.
 */
const forbidden: [string, string][] = [
  ['core/util/text.ts', '../platform/app-platform'],
  ['core/platform/app-platform.ts', '../storage/native-storage.service'],
  ['core/storage/native-storage.service.ts', '../../cloud/cloud-auth'],
  ['cloud/model-api.ts', '../session/app-session.service'],
  ['session/app-session.service.ts', '../ui/dialogs/alert-dialog-manager.service'],
  ['ui/dialogs/alert-dialog-manager.service.ts', '../../account/services/biometric-login.service'],
  ['devices/services/iot-switch-manager.service.ts', '../../shell/app.component'],
  ['devices/pages/devices-on/devices-on.page.ts', '../../../scenes/pages/scene-details/scene-details.page'],
  ['devices/models/device-models.ts', '../services/iot-switch-manager.service'],
  ['devices/pages/devices-on/devices-on.page.ts', '../../../scenes/scenes.routes'],
  ['ui/components/icon.component.ts', '../../session/app-session.service'],
  ['ui/pipes/asset-path.pipe.ts', '../../devices/models/device-icons'],
  ['device-link/wifi/iot-network-manager.ts', '../../ui/dialogs/alert-dialog-manager.service'],
  ['ui/dialogs/alert-dialog-manager.service.ts', '../../device-link/wifi/iot-network-manager'],
  ['devices/services/iot-bridge-manager.service.ts', '../../scenes/services/schedule.service'],
];

/**
 * Several pairs mirror a forbidden one. Schedules may import the bridge manager but not the
 * reverse, and the devices-on page may use a scene card but not the scenes' routes.
 */
const allowed: [string, string][] = [
  ['session/app-session.service.ts', '../residences/models/residence-occupancy-status'],
  ['devices/pages/devices-on/devices-on.page.ts', '../../../residences/services/room-manager.service'],
  ['devices/models/device-models.ts', '../../cloud/models/iot-switch'],
  ['devices/pages/devices-on/devices-on.page.ts', '../../../scenes/components/scene-card.component'],
  ['device-link/wifi/iot-network-manager.ts', '../../session/app-session.service'],
  ['enrollment/services/registration-key-manager.ts', '../../device-link/wifi/iot-network-manager'],
  ['scenes/services/schedule.service.ts', '../../devices/services/iot-bridge-manager.service'],
];

const eslint = new ESLint({
  ruleFilter: ({ ruleId }) => ruleId === 'house/layers',
  overrideConfig: { languageOptions: { parserOptions: { project: false } } },
});

async function complaints([from, to]: [string, string]): Promise<number> {
  // The text is linted in place of any file on disk; filePath tells the rule where the import
  // stands.
  const [result] = await eslint.lintText(`import { it } from '${to}';\nit();\n`, { filePath: `src/app/${from}` });
  return result.messages.filter((message) => message.ruleId === 'house/layers').length;
}

test('imports point down the house, never up', async () => {
  for (const pair of forbidden) expect(await complaints(pair), pair.join(' -> ')).toBe(1);
  for (const pair of allowed) expect(await complaints(pair), pair.join(' -> ')).toBe(0);
});
