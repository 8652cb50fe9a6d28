// Plays the part of the Bluetooth plugin that the page decides itself: permissions, the radio's
// switch and time-outs. Calls that concern devices are relayed to the simulated hardware. The
// methods gathered in `methods` fail until `initialize` has succeeded once, while `initialize` and
// Android's `checkPermissions` work before that.
playPhone((bridge) => {
  /** On Android the permission `bluetooth` is that for nearby devices. */
  bridge.defaults({ bluetooth: 'granted', hasBluetooth: true, isBluetoothOn: true, bluetoothStarts: 0 });
  const plugin = 'BluetoothLe';
  const isAndroid = bridge.platform === 'android';
  const permissions = isAndroid ? ['location', 'bluetooth'] : ['bluetooth'];
  const denial = isAndroid ? 'Permission denied.' : 'BLE permission denied';
  let isInitialized = false;
  let isWatched = false;

  // A `timeout` among the options, in milliseconds, replaces the default. Running out rejects the
  // page's call but does not stop the hardware's work on it.
  const limited = (method, ms, message) => (options) =>
    bridge.relay(plugin, method, options, { ms: options.timeout ?? ms, message });

  const methods = {
    ...bridge.relayed(plugin, [
      ...['stopLEScan', 'disconnect', 'getConnectedDevices', 'getServices', 'discoverServices', 'getMtu', 'readRssi'],
      ...['requestConnectionPriority', 'read', 'write', 'writeWithoutResponse', 'stopNotifications'],
    ]),
    isEnabled: () => ({ value: bridge.phone.isBluetoothOn }),
    startEnabledNotifications: () => void (isWatched = true),
    stopEnabledNotifications: () => void (isWatched = false),
    startNotifications: limited('startNotifications', 5000, 'Setting notification timeout.'),

    requestEnable() {
      const { phone } = bridge;
      if (!isAndroid) bridge.fail('requestEnable is not available on iOS.', 'UNAVAILABLE');
      phone.shown.push('ask bluetooth power');
      if (phone.answer !== 'granted') bridge.fail('requestEnable failed.');
      phone.isBluetoothOn = true;
      if (isWatched) bridge.emit(plugin, 'onEnabledChanged', { value: true });
    },

    /** With the radio off it finds nothing and says nothing. */
    requestLEScan(options) {
      // Only reads the permissions, where `initialize` also asks for them, so one withdrawn since
      // then fails the scan.
      if (permissions.some((each) => bridge.phone[each] !== 'granted')) bridge.fail(denial);
      return bridge.phone.isBluetoothOn ? bridge.relay(plugin, 'requestLEScan', options) : undefined;
    },

    async connect(options) {
      if (!bridge.phone.isBluetoothOn) bridge.fail('Connection failed.');
      const timeout = 'Connection timeout.';
      await limited(
        'connect',
        10000,
        timeout,
      )(options).catch(async (error) => {
        // Without this the hardware would go on waiting for the device and could open a link after
        // the app was told of the failure. Other errors need no calling off.
        if (error.message === timeout) await bridge.relay(plugin, 'disconnect', options);
        throw error;
      });
    },
  };

  const afterInitialize = (method) => (options) =>
    isInitialized ? method(options) : bridge.fail('Bluetooth LE not initialized.');

  bridge.play(plugin, {
    ...Object.fromEntries(Object.entries(methods).map(([name, method]) => [name, afterInitialize(method)])),

    ...(isAndroid && { checkPermissions: () => ({ BLUETOOTH_SCAN: bridge.phone.bluetooth }) }),

    initialize() {
      // `map` asks for every permission before `some` judges them, so a denied location does not
      // keep the Bluetooth prompt from showing.
      if (permissions.map(bridge.ask).some((state) => state !== 'granted')) bridge.fail(denial);
      if (!bridge.phone.hasBluetooth) bridge.fail(isAndroid ? 'BLE is not supported.' : 'BLE unsupported');
      isInitialized = true;
      bridge.phone.bluetoothStarts++;
      // An iPhone starts over with a new manager, which knows no listener.
      if (!isAndroid) isWatched = false;
    },
  });
});
