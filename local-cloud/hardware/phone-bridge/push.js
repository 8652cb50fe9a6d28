playPhone((bridge) => {
  /** `push` is the permission. With `pushFailure` registering fails; without a `pushToken` it gets no answer. */
  bridge.defaults({ push: 'prompt', pushToken: 'simulated-push-token', pushFailure: '' });

  bridge.play('PushNotifications', {
    checkPermissions: () => ({ receive: bridge.phone.push }),
    requestPermissions: () => ({ receive: bridge.ask('push') }),
    register() {
      const { pushToken, pushFailure } = bridge.phone;
      if (pushFailure) bridge.emit('PushNotifications', 'registrationError', { error: pushFailure });
      else if (pushToken) bridge.emit('PushNotifications', 'registration', { value: pushToken });
    },
  });
});
