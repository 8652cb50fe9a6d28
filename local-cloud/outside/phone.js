// How a stand-in's page reaches the simulated phone. Its other end is hardware/phone-bridge/links.js.
const phone = new BroadcastChannel('simulated-phone');

/** Leaves a launch for the app's next start, and gives the address that starts it. */
export function prepareLaunch(launch, platform) {
  localStorage.setItem('simulatedLaunch', JSON.stringify(launch));
  return platform ? `/?phone=${platform}` : '/';
}

/** Gives a running app the link and resolves with true. Without one, this tab becomes the app that the link launched. */
export async function openLink(url) {
  const { held } = await navigator.locks.query();
  const isRunning = held.some(({ name }) => name === 'simulated-app');
  if (isRunning) phone.postMessage({ url });
  else location.replace(prepareLaunch({ url }));
  return isRunning;
}

/** Hears the result with which the app answers an intent. */
export function onResult(listener) {
  phone.addEventListener('message', ({ data }) => data.extras && listener(data.extras));
}
