/**
 * npm run phone              builds the phone app and hands it, with its plugins, to the projects in android/ and ios/
 * npm run phone -- --check   fails when that changed one of their committed files
 */
import { execFileSync } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { run } from './run.mjs';

const isCheck = process.argv.includes('--check');
const { dependencies } = JSON.parse(readFileSync('package.json', 'utf8'));

/** Capacitor's tool needs Node 22. On Linux the registry has that too. */
const newerNode = process.platform === 'linux' ? ['-p', `node-linux-${process.arch}@22`] : [];
/** On Windows npx is a batch file, which only a shell starts. */
const shell = process.platform === 'win32';
const tool = ['-y', ...newerNode, '-p', `@capacitor/cli@${dependencies['@capacitor/core']}`, 'cap'];
const cap = (args, options) => run('npx', [...tool, ...args], { shell, ...options });

/** In a CI container the clone belongs to another user, and git would refuse to read it. */
const git = (...args) => execFileSync('git', ['-c', `safe.directory=${process.cwd()}`, ...args], { encoding: 'utf8' });
const committed = () => git('ls-files', 'android', 'ios').trim().split('\n');
const before = new Map(isCheck ? committed().map((file) => [file, readFileSync(file)]) : []);

const ng = 'node_modules/@angular/cli/bin/ng.js';
const failure =
  (await run(process.execPath, ['tools/i18n.mjs'])) ||
  (await run(process.execPath, [ng, 'build', '--configuration', 'phone', '--no-progress']));
if (failure) process.exit(failure);

if (isCheck && !process.env.CI && (await cap(['--version'], { stdio: 'ignore' }))) {
  console.log("The sync was skipped: Capacitor's tool does not run here. It needs Node 22 and the npm registry.");
  process.exit(0);
}
if (await cap(['sync'])) process.exit(1);

const changed = [...before].filter(([file, content]) => !content.equals(readFileSync(file))).map(([file]) => file);
if (changed.length) {
  console.error(`The sync changed ${changed.join(', ')}. Commit that.`);
  process.exitCode = 1;
}
