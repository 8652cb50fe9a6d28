playPhone((bridge) => {
  /** `shared` keeps what the sheet was handed. `shareFailure` is an error text or `{code}`; "Share canceled" closes it. */
  bridge.defaults({ shared: [], shareFailure: '' });

  bridge.play('Share', {
    canShare: () => ({ value: true }),
    share(options) {
      const { shared, shareFailure } = bridge.phone;
      shared.push(options);
      if (!shareFailure) return { activityType: '' };
      return shareFailure.code ? bridge.fail('', shareFailure.code) : bridge.fail(shareFailure);
    },
  });
});
