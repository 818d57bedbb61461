/*
 * Checks the requests that start local programs, read a console monitor and look up processes,
 * with fake system tools that answer commands from a script. No real program is started. `create`
 * supplies a Windows system without a monitor, and the test of a monitor closed early builds its
 * own requests with one that loads.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { createFakeTools } from '../../tests/support/fakeTools';
import { setInstallation } from '../packagedPath';
import { createLocalToolRequests, viewProcessMessage } from './localTools';

beforeAll(() => setInstallation({ isPackaged: true, resourcesPath: '/r', appRoot: '/r/app' }));

const LITE = 'C:\\Jorvik\\lite.exe';
/**
 * The path stands in quotes and is followed by a placeholder for an argument. Only the path may
 * reach `spawn`, without quotes or `"%1"`.
 */
const REGISTERED = `\r\n    (Default)    REG_SZ    "${LITE}" "%1"\r\n`;

function create(script: Parameters<typeof createFakeTools>[1]) {
  const { tools } = createFakeTools('win32', script);
  // Rejects like a machine that has no monitor, which must lead to `false` and `null` and not to
  // an error.
  const createMonitor = () => Promise.reject(new Error('not installed'));
  return { tools, requests: createLocalToolRequests({ tools, createMonitor }) };
}

test('the configuration tool starts with the language as its one argument', async () => {
  const { tools, requests } = create({ 'reg query': REGISTERED, [`start ${LITE}`]: '' });
  expect(await requests.executeJorvikLiteProgram('zh')).toBeUndefined();
  expect(tools.spawn).toHaveBeenCalledWith(LITE, ['zh'], expect.anything());
});

// The two requests report the same failure differently: one with code 112, the other with an error
// text that contains `ENOENT`.
test.for([
  ['not registered', {}],
  ['registered without a path', { 'reg query': '    (Default)    REG_SZ    lite' }],
  ['registered but gone', { 'reg query': REGISTERED }],
])('a configuration tool that is %s is an error', async ([, script]) => {
  const { requests } = create(script as Record<string, string>);
  expect(await requests.executeJorvikLiteProgram('zh')).toEqual({ code: 112 });
  expect(await requests.excuteJorvikTestToolProgram('zh')).toEqual({ error: expect.stringContaining('ENOENT') });
});

test('without a monitor there are no readings', async () => {
  const { requests } = create({});
  expect([await requests.handleStartConsoleMonitor(), await requests.handleGetConsoleMonitorInfo()]).toEqual([
    false,
    null,
  ]);
});

test('a monitor that is closed while it is being loaded is not started', async () => {
  const startMonitor = vi.fn(async () => true);
  const createMonitor = async () => ({ startMonitor, getMonitorInfo: async () => undefined, close() {} });
  const { tools } = createFakeTools('linux');
  const requests = createLocalToolRequests({ tools, createMonitor });
  // Not awaited on purpose, so that the close below arrives while `createMonitor` is still
  // pending.
  const started = requests.handleStartConsoleMonitor();
  requests.handleCloseConsoleMonitor();
  expect([await started, startMonitor.mock.calls]).toEqual([false, []]);
  // Closing cancels only the start that was under way; a later one works again.
  expect(await requests.handleStartConsoleMonitor()).toBe(true);
});

test('a process is found by its exact name', async () => {
  // Holds a name in other case, the exact name after a space, and a longer name that begins with
  // it. Just the second may match.
  const list = 'Upgrade.exe   1 Console\r\n upgrade.exe   2 Console\r\nupgrade.exe.bak 3 Console\r\n';
  const find = (script: Record<string, string>) =>
    viewProcessMessage('upgrade.exe', createFakeTools('win32', script).tools);
  expect((await find({ tasklist: list }))?.map((line) => line.trim())).toEqual(['upgrade.exe   2 Console']);
  // With no scripted answer for the command, the result is undefined and not an empty list.
  expect(await find({})).toBeUndefined();
});
