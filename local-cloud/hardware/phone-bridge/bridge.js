/**
 * Plays a phone's native side, at Capacitor's bridge. The scripts of this folder run before the app in the
 * local phone build, this one first; each of the others hands one facility to `playPhone`.
 */
(() => {
  const asked = new URLSearchParams(location.search).get('phone');
  if (asked) sessionStorage.setItem('simulatedPhone', asked);
  const choice = sessionStorage.getItem('simulatedPhone') ?? window.CapacitorCustomPlatform?.name;
  if (choice === 'none') {
    window.playPhone = () => undefined;
    return;
  }
  const platform = choice === 'ios' ? 'ios' : 'android';
  window.CapacitorCustomPlatform = { name: platform };

  // The screen framework tells a phone by its user agent and its pointer.
  const [userAgent, sign] = {
    android: [
      'Mozilla/5.0 (Linux; Android 14; Phone) AppleWebKit/537.36 Chrome/141.0.0.0 Mobile Safari/537.36',
      /Android/,
    ],
    ios: ['Mozilla/5.0 (iPhone; CPU iPhone OS 17_5 like Mac OS X) AppleWebKit/605.1.15 Mobile/15E148', /iPhone|iPad/],
  }[platform];
  if (!sign.test(navigator.userAgent)) Object.defineProperty(navigator, 'userAgent', { value: userAgent });
  const matchMedia = window.matchMedia.bind(window);
  window.matchMedia = (query) => matchMedia(query === '(any-pointer:coarse)' ? 'all' : query);

  // Plugins. A method that a test has given a plugin stays the test's.
  const capacitor = (window.Capacitor ??= {});
  const headers = (capacitor.PluginHeaders ??= []);
  const { nativePromise, nativeCallback } = capacitor;
  const played = new Map();
  const listeners = new Map();
  let lastId = 0;

  capacitor.nativePromise = async (plugin, method, options) => {
    const answer = played.get(`${plugin}.${method}`);
    return answer ? answer(options ?? {}) : nativePromise(plugin, method, options);
  };
  capacitor.nativeCallback = (plugin, method, options, callback) => {
    const answer = played.get(`${plugin}.${method}`);
    if (answer) return answer(options ?? {}, callback);
    nativeCallback?.(plugin, method, options, callback);
    if (method === 'removeListener') return void listeners.delete(options.callbackId);
    listeners.set(String(++lastId), { plugin, event: options.eventName, callback });
    return String(lastId);
  };

  // The socket to the simulated hardware. Calls and events travel on it in order.
  const { WebSocket } = window;
  const calls = new Map();
  let opening;

  function connect() {
    const phone = localStorage.getItem('simulatedPhoneId') ?? crypto.randomUUID();
    localStorage.setItem('simulatedPhoneId', phone);
    const socket = new WebSocket(`${location.origin.replace(/^http/, 'ws')}/hardware/phone/websocket`);
    socket.onmessage = ({ data: text }) => {
      const { id, result, error, plugin, event, data } = JSON.parse(text);
      if (event) return bridge.emit(plugin, event, data);
      const call = calls.get(id);
      calls.delete(id);
      if (error === undefined) call?.resolve(result);
      else call?.reject(failure(error));
    };
    socket.onclose = () => {
      opening = undefined;
      for (const { reject } of calls.values()) reject(failure('The simulated hardware is gone.'));
      calls.clear();
    };
    return new Promise((resolve) => {
      socket.onopen = () => {
        socket.send(JSON.stringify({ phone, platform }));
        resolve(socket);
      };
    });
  }

  const failure = (message, code) => new capacitor.Exception(message, code);
  const defaults = { answer: 'granted', shown: [] };

  const bridge = {
    platform,

    /** What steers the phone, and what it was handed. Read at each call: a test may replace it, or give a part. */
    get phone() {
      const phone = (window.simulatedPhone ??= {});
      for (const [name, value] of Object.entries(defaults)) if (!(name in phone)) phone[name] = structuredClone(value);
      return phone;
    },

    /** What `phone` holds where nobody said otherwise. */
    defaults(members) {
      Object.assign(defaults, members);
      void bridge.phone;
    },

    /** Gives a plugin a native side. The methods that it leaves out stay those of the plugin's browser side. */
    play(plugin, methods) {
      let header = headers.find(({ name }) => name === plugin);
      if (!header) {
        header = {
          name: plugin,
          methods: ['addListener', 'removeListener'].map((name) => ({ name, rtype: 'callback' })),
        };
        headers.push(header);
      }
      const removeAllListeners = () => listeners.forEach((each, id) => each.plugin === plugin && listeners.delete(id));
      for (const [name, answer] of Object.entries({ removeAllListeners, ...methods })) {
        if (header.methods.some((method) => method.name === name)) continue;
        // A method that takes a callback may call it again and again.
        header.methods.push({ name, rtype: answer.length > 1 ? 'callback' : 'promise' });
        played.set(`${plugin}.${name}`, answer);
      }
    },

    emit(plugin, event, data = {}) {
      for (const each of [...listeners.values()])
        if (each.plugin === plugin && each.event === event) each.callback(data);
    },

    /** Listens as the app would. */
    on: (plugin, event, callback) => void listeners.set(String(++lastId), { plugin, event, callback }),

    fail(message, code) {
      throw failure(message, code);
    },

    /** The state of a permission, after the person was asked for it if the phone still asks. */
    ask(permission) {
      const { phone } = bridge;
      if (/^(prompt|approximate)/.test(phone[permission])) {
        phone.shown.push(`ask ${permission}`);
        phone[permission] = phone.answer;
      }
      return phone[permission];
    },

    /** Has the simulated hardware answer a call. With a `limit` of `{ms, message}` it fails when that takes longer. */
    relay(plugin, method, options, limit) {
      const id = ++lastId;
      let timer;
      return new Promise((resolve, reject) => {
        calls.set(id, { resolve, reject });
        if (limit) timer = setTimeout(() => reject(failure(limit.message)), limit.ms);
        void (opening ??= connect()).then((socket) => socket.send(JSON.stringify({ id, plugin, method, options })));
      }).finally(() => {
        clearTimeout(timer);
        calls.delete(id);
      });
    },

    /** These methods of a plugin, each answered by the simulated hardware. */
    relayed: (plugin, methods) =>
      Object.fromEntries(methods.map((method) => [method, (options) => bridge.relay(plugin, method, options)])),

    /** The numbers of the calls that the simulated hardware has not answered yet. */
    callsUnderWay: () => [...calls.keys()],
  };

  opening = connect();
  window.phoneBridge = bridge;
  window.playPhone = (facility) => facility(bridge);
})();
