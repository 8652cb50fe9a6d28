playPhone((bridge) => {
  /** Android counts a Wi-Fi as connected only once it has found the internet behind it. */
  bridge.defaults({ isWifiValidated: true });
  let wifi = { isJoined: true, hasInternet: true };

  function getStatus() {
    if (!wifi.isJoined || !navigator.onLine) return { connected: false, connectionType: 'none' };
    const isValidated = wifi.hasInternet && bridge.phone.isWifiValidated;
    return { connected: bridge.platform === 'ios' || isValidated, connectionType: 'wifi' };
  }

  const tell = () => bridge.emit('Network', 'networkStatusChange', getStatus());
  for (const event of ['online', 'offline']) window.addEventListener(event, tell);
  bridge.on('WifiSettings', 'networkChanged', (changed) => {
    wifi = changed;
    tell();
  });
  bridge.play('Network', { getStatus });
});
