/**
 * Links and intents that open the app, and what the app hands back to other apps. The stand-ins' pages reach this side
 * through outside/phone.js.
 */
playPhone((bridge) => {
  const otherApps = new BroadcastChannel('simulated-phone');
  const launch = JSON.parse(localStorage.getItem('simulatedLaunch')) ?? {};
  localStorage.removeItem('simulatedLaunch');
  bridge.defaults({ canAnswerOtherApps: true, openedUrls: [], isAmazonCapturingLinks: false });

  // Held while the page lives: by it the stand-ins know that the app runs.
  void navigator.locks.request('simulated-app', { mode: 'shared' }, () => new Promise(() => undefined));
  otherApps.onmessage = ({ data: { url } }) => {
    if (url && !bridge.phone.isAmazonCapturingLinks) bridge.emit('App', 'appUrlOpen', { url });
  };

  bridge.play('App', { getLaunchUrl: () => launch.url && { url: launch.url } });

  const openOutside = (url) => {
    bridge.phone.openedUrls.push(url);
    if (/^https?:/.test(url)) window.open(url, '_blank', 'noopener');
  };
  bridge.play('AppLauncher', {
    openUrl({ url }) {
      if (bridge.phone.canAnswerOtherApps) openOutside(url);
      return { completed: bridge.phone.canAnswerOtherApps };
    },
  });
  bridge.play('Browser', { open: ({ url }) => openOutside(url) });

  if (bridge.platform !== 'android') return;
  bridge.play('LaunchIntent', {
    getIntent: () => launch.intent ?? { action: 'android.intent.action.MAIN' },
    getCaller: () => launch.caller ?? {},
    sendResult({ extras }) {
      if (!bridge.phone.canAnswerOtherApps) bridge.fail('The activity is gone.');
      otherApps.postMessage({ extras });
    },
  });
});
