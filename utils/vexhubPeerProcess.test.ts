/*
 * Feeds made-up process lists to the peer check and compares its verdict and the process ids it
 * reports. One helper builds the query around a shell with a fixed process id, and tables of cases
 * cover the `ps` path and the PowerShell path. The last tests cover instance locks and a missing
 * parent.
 */
import { expect, test } from 'vitest';
import { createFakeTools } from '../tests/support/fakeTools';
import { getOtherVexhubPeerProcessStatus, inferMainProcessWhenCommandLineMissing } from './vexhubPeerProcess';

const SHELL = 100;

async function ask(
  system: NodeJS.Platform,
  output: string | { stderr?: string; signal?: string },
  others: string[] = [],
) {
  // The same answer serves both programs, since the system decides which of them is run.
  const answer = typeof output === 'string' ? output : { status: null, ...output };
  const { tools } = createFakeTools(system, { ps: answer, powershell: answer });
  const status = await getOtherVexhubPeerProcessStatus({
    runtimeAppName: 'tintaflux',
    configAppName: 'vesko-ec',
    tools,
    pid: SHELL,
    userDataPath: '/home/me/.config/tintaflux',
    findOtherApplications: async () => others,
    asksProcesses: true,
  });
  const { running, failed, failReason, details } = status;
  // A failure shows its reason in place of the verdict, so one field tells all three outcomes
  // apart.
  return { outcome: failed ? failReason : running, pids: details.map(({ image, pids }) => `${image}:${pids}`) };
}

/**
 * Processes 90 and 95 started the shell, and 110 and 111 descend from it. Process 112 has parent
 * 1, so only the data folder in its command ties it to this console.
 */
const OWN = `
   90     1 zsh /home/me/vesko-console
   95    90 node /home/me/vesko-console/scripts/start.mjs
  100    95 node /home/me/vesko-console/app.mjs
  110   100 chromium --user-data-dir=/home/me/.config/tintaflux/pages
  111   110 chromium --type=renderer --user-data-dir=/home/me/.config/tintaflux/pages
  112     1 crashpad_handler --database=/home/me/.config/tintaflux/pages`;

test.for([
  ['the own processes are no other console', OWN, false, []],
  ['another console', `${OWN}\n200 1 /opt/vesko main\n201 200 /opt/vesko --type=gpu-process`, true, ['vesko:200']],
  ['one leftover', `${OWN}\n201 1 /opt/vesko main`, false, []],
  ['only subprocesses', `${OWN}\n201 1 /opt/vesko --type=gpu-process\n202 1 /opt/vesko --type=utility`, false, []],
  ['a list that cannot be had', { stderr: 'no' }, 'ps printed nothing', []],
] as const)('on macOS: %s', async ([, output, outcome, pids]) => {
  expect(await ask('darwin', output)).toEqual({ outcome, pids });
});

// The first line lists all living process ids, the others hold image, process id and parent.
// Parent 1 is alive, which makes 200 a main process, while parent 7 is not, which makes 200 and
// 201 orphans.
test.for([
  ['the own subprocesses', '#alive|1,100,101,102\ntintaflux.exe|101|100\ntintaflux.exe|102|100', false, []],
  ['another console', '#alive|1,100,200,201\r\nvesko.exe|200|1\r\nvesko.exe|201|200', true, ['vesko:200']],
  ['orphans', '#alive|100,200,201\nvesko.exe|200|7\nvesko.exe|201|7', false, []],
  ['an empty snapshot', '#alive|', 'toolhelp-error', []],
  ['a time-out', { signal: 'SIGTERM' }, 'toolhelp-timeout(10000ms)', []],
] as const)('on Windows: %s', async ([, output, outcome, pids]) => {
  expect(await ask('win32', output)).toEqual({ outcome, pids });
});

test('a running application counts by its lock, whatever its program is called', async () => {
  // A name that is no known image falls back to the configured one, and a lock brings no process
  // ids.
  expect(await ask('win32', '#alive|100', ['dorazi'])).toEqual({ outcome: true, pids: ['vesko-ec:'] });
});

test('a process without a readable parent is no main process', () => {
  const rows = [{ ProcessId: '5', ParentProcessId: '', CommandLine: '' }];
  expect(inferMainProcessWhenCommandLineMissing(rows, 5)).toBe(false);
});
