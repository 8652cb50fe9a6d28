/**
 * npm start                 builds the app and serves it with the local cloud
 * npm start -- --phone      the same for the phone build
 * npm start -- --fresh      with a new demo home
 * npm run dev               live reload against the local cloud
 */
import { spawn } from 'node:child_process';
import { run } from './run.mjs';

const args = process.argv.slice(2);
const has = (flag) => args.includes(flag);
const port = Number(process.env.PORT || 8100);
const configuration = has('--phone') ? 'local-phone' : 'local-web';
const passedOn = args.filter((arg) => !['--phone', '--live'].includes(arg));

const children = [];
const startChild = (program, ...rest) => {
  const child = spawn(process.execPath, [program, ...rest], { stdio: 'inherit' });
  child.once('exit', (code) => stop(code ?? 0));
  children.push(child);
};
let stopping = false;
function stop(code) {
  if (stopping) return;
  stopping = true;
  process.exitCode = code;
  for (const child of children) if (child.exitCode === null) child.kill('SIGTERM');
}
// The terminal sends Ctrl+C to the children as well; they end themselves.
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => stop(0));

const ng = 'node_modules/@angular/cli/bin/ng.js';
const cloud = (cloudPort, ...rest) =>
  startChild('node_modules/tsx/dist/cli.mjs', 'local-cloud/main.ts', '--port', String(cloudPort), ...rest, ...passedOn);

const quiet = { stdio: ['ignore', 'ignore', 'inherit'] };
if (await run(process.execPath, ['tools/i18n.mjs'], quiet)) process.exit(1);

if (has('--live')) {
  process.env.LOCAL_CLOUD_PORT = String(port + 1);
  cloud(port + 1);
  startChild(
    ng,
    'serve',
    '--configuration',
    configuration,
    '--port',
    String(port),
    '--proxy-config',
    'tools/proxy.mjs',
  );
} else {
  const code = await run(process.execPath, [ng, 'build', '--configuration', configuration, '--no-progress'], quiet);
  if (code) process.exit(code);
  if (!stopping) cloud(port, '--app', `dist/${configuration}`);
}
