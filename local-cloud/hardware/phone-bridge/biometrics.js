// Answers the biometric plugin from the phone's `biometrics` setting, where null means that there
// is no hardware.
playPhone((bridge) => {
  /** `{type: "finger" | "face" | "iris", failure}`; `failure` is the plugin's code with which the prompts fail. */
  bridge.defaults({ biometrics: null });
  // The plugin's numbers differ by platform: a face is 2 on iOS and 4 on Android.
  const types = bridge.platform === 'ios' ? { finger: 1, face: 2 } : { finger: 3, face: 4, iris: 5 };

  bridge.play('BiometricAuthNative', {
    checkBiometry() {
      const { biometrics } = bridge.phone;
      return biometrics
        ? { isAvailable: true, biometryType: types[biometrics.type], reason: '', code: '' }
        : {
            isAvailable: false,
            biometryType: 0,
            reason: 'There is no biometric hardware.',
            code: 'biometryNotAvailable',
          };
    },
    internalAuthenticate() {
      const { biometrics, shown } = bridge.phone;
      const failure = biometrics ? biometrics.failure : 'biometryNotAvailable';
      // Noted before any failure is thrown, so a prompt that fails is recorded too.
      shown.push('ask biometrics');
      if (failure) bridge.fail('Authentication failed.', failure);
    },
  });
});
