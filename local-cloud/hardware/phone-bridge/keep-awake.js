// Simulates the KeepAwake plugin with one flag in the phone's state, which the two setters flip
// without returning anything.
playPhone((bridge) => {
  bridge.defaults({ isKeptAwake: false });

  bridge.play('KeepAwake', {
    isSupported: () => ({ isSupported: true }),
    isKeptAwake: () => ({ isKeptAwake: bridge.phone.isKeptAwake }),
    keepAwake: () => void (bridge.phone.isKeptAwake = true),
    allowSleep: () => void (bridge.phone.isKeptAwake = false),
  });
});
