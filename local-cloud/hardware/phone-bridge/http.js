// Relays the HTTP plugin's requests to the simulated hardware and steers the page's own fetch,
// XMLHttpRequest and WebSocket traffic by whether the network has internet. Losing it closes the
// open cloud sockets and reroutes new cloud requests.
playPhone((bridge) => {
  const request = (options) =>
    bridge.relay(
      'CapacitorHttp',
      'request',
      options,
      options.readTimeout && { ms: options.readTimeout, message: 'timeout' },
    );
  const byMethod = ['get', 'post', 'put', 'patch', 'delete'].map((name) => [
    name,
    (options) => request({ ...options, method: name.toUpperCase() }),
  ]);
  bridge.play('CapacitorHttp', { request, ...Object.fromEntries(byMethod) });

  // Without internet the page's own requests for the cloud go to an address that cuts the connection.
  let hasInternet = true;
  const liveSockets = new Set();
  // Judges by whole path segments: `/api/x` is the cloud's, `/apis` and `/hardware/phone` are not.
  const isCloud = (url) => /^\/(api|apiversion|socket)(\/|$)/.test(url.pathname);

  function routed(address) {
    const url = new URL(address instanceof Request ? address.url : address, document.baseURI);
    return hasInternet || !isCloud(url) ? address : new URL('/hardware/no-route', url).href;
  }

  bridge.on('WifiSettings', 'networkChanged', (network) => {
    hasInternet = network.hasInternet;
    if (!hasInternet) for (const socket of liveSockets) socket.close();
  });

  const { fetch } = window;
  window.fetch = (address, options) => fetch(routed(address), options);

  const { open } = XMLHttpRequest.prototype;
  XMLHttpRequest.prototype.open = function (method, address, ...rest) {
    open.call(this, method, routed(address), ...rest);
  };

  window.WebSocket = class extends window.WebSocket {
    constructor(address, protocols) {
      super(routed(address), protocols);
      // The URL is read after routing, so a socket sent to the dead address is not tracked.
      if (!isCloud(new URL(this.url))) return;
      liveSockets.add(this);
      this.addEventListener('close', () => liveSockets.delete(this));
    }
  };
});
