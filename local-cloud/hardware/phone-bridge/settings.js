playPhone((bridge) => {
  // An iPhone opens the app's own settings, from where the person finds the page that was meant.
  bridge.play('NativeSettings', {
    open({ optionAndroid }) {
      const page = optionAndroid.replace('_details', '');
      bridge.phone.shown.push(`settings ${page}`);
      if (page === 'wifi') window.dispatchEvent(new Event('simulated-wifi-settings'));
      return { status: true };
    },
  });
});
