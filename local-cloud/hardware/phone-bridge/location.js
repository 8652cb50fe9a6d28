playPhone((bridge) => {
  /** On Android `location` may also be "approximate". The position itself is the browser's. */
  bridge.defaults({ location: 'granted', isLocationOn: true });

  function permissions(read) {
    if (!bridge.phone.isLocationOn) bridge.fail('Location services are not enabled.', 'OS-PLUG-GLOC-0007');
    const state = read();
    return state === 'approximate'
      ? { location: 'prompt-with-rationale', coarseLocation: 'granted' }
      : { location: state, coarseLocation: state };
  }

  bridge.play('Geolocation', {
    checkPermissions: () => permissions(() => bridge.phone.location),
    requestPermissions: () => permissions(() => bridge.ask('location')),
  });
});
