// Simulates the phone's Wi-Fi plugins and its Wi-Fi settings page. Plugin calls are relayed
// through the bridge, and those that reveal network names first need the location permission. A
// window event opens the settings as a dialog, framed by "pause" and "resume" on the document, so
// the app sees the person leave and return.
playPhone((bridge) => {
  /** Phones tell the names of networks only to apps that may know the location. */
  const withLocation = (method) => (options) =>
    bridge.ask('location') === 'granted'
      ? bridge.relay('CapacitorWifi', method, options)
      : bridge.fail('Location permission is required');

  bridge.play('CapacitorWifi', {
    ...bridge.relayed('CapacitorWifi', ['isEnabled', 'connect', 'disconnect']),
    startScan: withLocation('startScan'),
    getAvailableNetworks: withLocation('getAvailableNetworks'),
    getSsid: withLocation('getSsid'),
    checkPermissions: () => ({ location: bridge.phone.location }),
    requestPermissions: () => ({ location: bridge.ask('location') }),
  });
  bridge.play('HarlundWifiManager', bridge.relayed('HarlundWifiManager', ['enforceWiFiUsage', 'setWifiEnabled']));

  // The Wi-Fi settings. The app counts a stay of less than 300 ms as none.
  const shortestStayMs = 400;

  window.addEventListener('simulated-wifi-settings', async () => {
    // Without this, a second event would stack another dialog and send "pause" again.
    if (document.querySelector('dialog[aria-label="Wi-Fi"]')) return;
    const dialog = document.body.appendChild(document.createElement('dialog'));
    dialog.setAttribute('aria-label', 'Wi-Fi');
    dialog.style.cssText = 'min-width: 16em; border: 0; border-radius: 1em; background: white; color: black';
    dialog.appendChild(document.createElement('h2')).textContent = 'Wi-Fi';
    document.dispatchEvent(new Event('pause'));
    // The clock starts on opening: a person who leaves after 100 ms waits 300 ms more for
    // "resume", one who stays two seconds waits no longer.
    const stay = new Promise((resolve) => setTimeout(resolve, shortestStayMs));
    dialog.onclose = async () => {
      dialog.remove();
      await stay;
      document.dispatchEvent(new Event('resume'));
    };

    // The null at the end makes the button that closes the dialog without joining anything.
    for (const ssid of [...(await bridge.relay('WifiSettings', 'list')), null]) {
      const button = dialog.appendChild(document.createElement('button'));
      button.textContent = ssid ?? 'Back to the app';
      button.style.cssText = 'display: block; width: 100%; margin-top: .4em; padding: .7em; font: inherit';
      button.onclick = async () => {
        if (ssid) await bridge.relay('WifiSettings', 'join', { ssid });
        dialog.close();
      };
    }
    dialog.showModal();
  });
});
