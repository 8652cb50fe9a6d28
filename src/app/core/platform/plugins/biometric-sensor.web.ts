import type { BiometricSensor } from './biometric-sensor';

/** What a browser that plays a phone is given as `window.simulatedPhone.biometrics`. */
export interface SimulatedBiometrics {
  type: string;
  /** The code that the next prompts fail with. Without one they recognise the person. */
  failure?: number;
}

/** Browsers have no sensor, except for those that play a phone. */
export class BiometricSensorWeb implements BiometricSensor {
  async availability(): Promise<{ type: string }> {
    return { type: this.simulated().type };
  }

  async prompt(): Promise<void> {
    const { failure } = this.simulated();
    if (failure) throw { code: failure };
  }

  private simulated(): SimulatedBiometrics {
    const { simulatedPhone } = globalThis as { simulatedPhone?: { biometrics?: SimulatedBiometrics } };
    if (!simulatedPhone?.biometrics) throw 'no biometrics';
    return simulatedPhone.biometrics;
  }
}
