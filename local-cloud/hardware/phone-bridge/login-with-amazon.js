/** Amazon's sign-in: its stand-in's consent page lies over the app until the person has answered. */
playPhone((bridge) => {
  // The last answer of the consent page. It is undefined before the first sign-in, after signing
  // out and after a cancelled attempt.
  let authorization;

  function askPerson(query) {
    const dialog = Object.assign(document.createElement('dialog'), { ariaLabel: 'Login with Amazon' });
    const frame = Object.assign(document.createElement('iframe'), { title: 'Login with Amazon', height: 400 });
    frame.src = `/outside/amazon/consent?${new URLSearchParams(query)}`;
    dialog.append(frame);
    document.body.append(dialog);
    dialog.showModal();
    const listening = new AbortController();
    return new Promise((resolve) => {
      // The window also hears messages from other senders, so only one whose source is this
      // dialog's own frame settles the promise.
      const onMessage = ({ source, data }) => source === frame.contentWindow && resolve(data.authorization);
      window.addEventListener('message', onMessage, { signal: listening.signal });
      // Closing the dialog without an answer, with Escape for instance, resolves to undefined,
      // which authorize turns into the cancel error.
      dialog.onclose = () => resolve();
    }).finally(() => {
      listening.abort();
      dialog.remove();
    });
  }

  async function authorize({ deviceSerialNumber: serial = '', codeChallenge = '' }) {
    if (!bridge.phone.isAmazonCapturingLinks) bridge.fail('The answer cannot reach the app: link capture is off.');
    // The result replaces any earlier sign-in, so cancelling a second attempt leaves nobody signed
    // in.
    authorization = await askPerson({ serial, codeChallenge });
    return authorization ?? bridge.fail('The person cancelled the sign-in.');
  }

  // The check runs when the plugin method is called, not when the table is built, so it follows
  // later sign-ins and sign-outs.
  const whenSignedIn = (result) => () => (authorization ? result : bridge.fail('Nobody is signed in.'));

  bridge.play('LoginWithAmazon', {
    authorize,
    authorizeAVS: authorize,
    getToken: whenSignedIn({ accessToken: 'Atza-phone' }),
    getUserProfile: whenSignedIn({ name: 'Alex Stand-in', email: 'alex@amazon.test' }),
    signOut: () => (authorization = undefined),
    isDeeplinkCaptureEnabled: () => ({ enabled: bridge.phone.isAmazonCapturingLinks }),
    setDeeplinkCaptureEnabled: ({ enabled }) => void (bridge.phone.isAmazonCapturingLinks = enabled),
  });
});
