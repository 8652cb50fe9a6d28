/*
 * Starts the local cloud from the command line: the flags go to startLocalCloud, and once it has
 * started, its address and the accounts to sign in with are printed.
 */
import { parseArgs } from 'node:util';
import { demoAccount, proEmail } from './demo-home.ts';
import { startLocalCloud } from './server.ts';

const { values } = parseArgs({
  options: {
    port: { type: 'string', default: '8100' },
    app: { type: 'string' },
    state: { type: 'string' },
    fresh: { type: 'boolean' },
    'test-controls': { type: 'boolean' },
  },
});
const testControls = values['test-controls'];

try {
  // Without --state the state lives in .local-cloud/state.json, except with --test-controls, where
  // stateFile stays undefined.
  const { port, close } = await startLocalCloud({
    port: Number(values.port),
    appFolder: values.app,
    stateFile: values.state ?? (testControls ? undefined : '.local-cloud/state.json'),
    fresh: values.fresh,
    seed: 'pro',
    testControls,
  });
  console.log(
    `My Harlund runs at http://localhost:${port} (account ${demoAccount.email}, password ${demoAccount.shownPassword})`,
  );
  console.log(`An installer signs in as ${proEmail}, with the same password`);
  console.log(`The mails that it sends arrive at http://localhost:${port}/outside/mail`);
  // Each handler runs once, so a second Ctrl+C meets Node's default and ends the process even if
  // close is still waiting.
  for (const signal of ['SIGINT', 'SIGTERM'] as const) process.once(signal, () => void close());
} catch (error) {
  const taken = (error as NodeJS.ErrnoException).code === 'EADDRINUSE';
  console.error(taken ? `Port ${values.port} is taken. Choose another one with PORT.` : error);
  // Setting exitCode instead of calling process.exit lets pending output be written first.
  process.exitCode = 1;
}
