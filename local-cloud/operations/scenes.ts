/*
 * Runs the scene or activity that a call names on the devices, then answers OK.
 */
import { ok, Operations } from './operation.ts';

export const scenesOperations: Operations = {
  withSession: {
    'ResidentialScene.execute': ({ devices }, _, scene) => (devices.run('ResidentialScene', scene), ok),

    'ResidentialActivity.execute': ({ devices }, _, activity) => (devices.run('ResidentialActivity', activity), ok),
  },
};
