// Simulates service discovery for one watcher at a time: a new watch replaces the previous
// callback, and "found" events that arrive after unwatch are dropped.
playPhone((bridge) => {
  // The service types that are being watched.
  bridge.defaults({ watchedServices: [] });
  let report;
  bridge.on('ZeroConf', 'found', (event) => report?.(event));

  bridge.play('ZeroConf', {
    watch(options, callback) {
      report = callback;
      bridge.phone.watchedServices = [options.type];
      bridge.relay('ZeroConf', 'watch', options).catch((error) => callback(undefined, error));
      return 'watch';
    },
    unwatch(options) {
      report = undefined;
      bridge.phone.watchedServices = [];
      return bridge.relay('ZeroConf', 'unwatch', options);
    },
  });
});
