playPhone((bridge) => {
  /** `shared` keeps what the sheet was handed. `shareFailure` is the plugin's error text; "Share canceled" closes it. */
  bridge.defaults({ shared: [], shareFailure: '' });

  bridge.play('Share', {
    canShare: () => ({ value: true }),
    share(options) {
      const { shared, shareFailure } = bridge.phone;
      shared.push(options);
      return shareFailure ? bridge.fail(shareFailure) : { activityType: '' };
    },
  });
});
