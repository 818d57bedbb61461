/*
 * Tests the logger from a call to its outputs, and apart from that the settings, call sites and
 * source markers it relies on. The hooks give each test an empty list as the store, a silent
 * `console.warn` and a fixed clock. The two loggers can be shared, because they read their
 * settings at every call, after a test has stubbed `__LOG_CONFIG__` or the environment.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { findCallSite } from './callSite';
import { LogCategory, type LogEntry } from './logEntry';
import { createLogger, readLogSettings } from './logger';
import { setLogStore } from './outputs';
import { setPageLogSettings } from './readLogConfig';
import { extractSourceMarker } from './sourceMarker';

const logger = createLogger();
const httpLogger = createLogger({ category: LogCategory.http });
const configure = (settings: object) => vi.stubGlobal('__LOG_CONFIG__', settings);
let stored: LogEntry[];

beforeEach(() => {
  stored = [];
  setLogStore({ persist: (entry) => stored.push(entry) });
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  // Months count from 0, so this is 5 March. It is local time, as in the prefix of a line, so the
  // expected texts hold in every time zone.
  vi.useFakeTimers({ now: new Date(2024, 2, 5, 9, 7, 2, 45) });
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

// An unusable value gives way: 0.5 days become the default 3, and the keys `[' ', 3]` leave the
// environment's list in force. A sample rate is clamped instead, from -2 to 0 and from 2 to 1. A
// limit of 0 items gives 5000, not the 9 under the other name. The text 'true' turns a flag on in
// the environment, but not in the page settings.
test.each([
  [{ LOG_LEVEL: 'Warn' }, { LOG_LEVEL: 'error' }, { minLevel: 'WARN', minLevelOrder: 40 }],
  [{ LOG_LEVEL: 'loud' }, {}, { minLevel: 'DEBUG' }],
  [{}, { NODE_ENV: 'Production' }, { minLevel: 'INFO' }],
  [{ LOG_BROWSER_PERSIST: 'true' }, {}, { logBrowserPersist: false }],
  [{}, { LOG_BROWSER_PERSIST: 'TRUE', LOG_INCLUDE_SOURCE: 'no' }, { logBrowserPersist: true, logIncludeSource: true }],
  [{ LOG_BROWSER_KEEP_DAYS: 0.5 }, { LOG_BROWSER_PERSIST_MAX_QUEUE: ' ' }, { logBrowserKeepDays: 3 }],
  [{}, { LOG_BROWSER_KEEP_DAYS: ' 2.7 ' }, { logBrowserKeepDays: 2 }],
  [{ LOG_BROWSER_MAX_RECORDS: 9 }, {}, { logBrowserMaxItems: 9 }],
  [{ LOG_BROWSER_MAX_RECORDS: 9, LOG_BROWSER_MAX_ITEMS: 0 }, {}, { logBrowserMaxItems: 5000 }],
  [{ LOG_BROWSER_PERSIST_SAMPLE_RATE: -2 }, {}, { logBrowserPersistSampleRate: 0 }],
  [{ LOG_BROWSER_PERSIST_SAMPLE_RATE: 2 }, {}, { logBrowserPersistSampleRate: 1 }],
  [{ LOG_REDACT_KEYS: [' ', 3] }, { LOG_REDACT_KEYS: 'a,, b' }, { redactKeys: ['a', 'b'] }],
  [{}, { LOG_BROWSER_STORE: ' LocalStorage ' }, { logBrowserStore: 'localstorage' }],
])('page settings %o over environment %o', (page, environment, expected) => {
  configure(page);
  for (const [name, value] of Object.entries(environment)) vi.stubEnv(name, value);
  expect(readLogSettings()).toMatchObject(expected);
});

test("a page's own setting comes before its `__LOG_CONFIG__`, which keeps the others", () => {
  configure({ LOG_LEVEL: 'error', LOG_BROWSER_KEEP_DAYS: 9 });
  setPageLogSettings({ LOG_LEVEL: 'trace' });
  expect(readLogSettings()).toMatchObject({ minLevel: 'TRACE', logBrowserKeepDays: 9 });
  // The hooks make no such call, so the test itself has to take 'trace' back.
  setPageLogSettings();
  expect(readLogSettings()).toMatchObject({ minLevel: 'ERROR' });
});

test('a console line has time, category, level and the caller, and no secret', () => {
  // The first record becomes a text, the second stays an object for the console. Both are
  // redacted.
  logger.warn({ user: 'a', password: 'p' }, { token: 't' });
  expect(console.warn).toHaveBeenCalledExactlyOnceWith(
    expect.stringMatching(
      /^\[2024-03-05 09:07:02\.045] \[default] \[WARN] \[vesko-monorepo\/\S*logger\.test\.ts:\d+] \[\d+]$/,
    ),
    '{"user":"a","password":"[REDACTED]"}',
    { token: '[REDACTED]' },
  );
});

// The http line is missing from the console in every row, even where the store takes it. A sample
// rate of 0 empties the store alone, while `LOG_LEVEL` keeps the line from both.
test.each([
  [{}, ['default'], ['default', 'http']],
  [{ LOG_BROWSER_PERSIST: false }, ['default'], []],
  [{ LOG_LEVEL: 'error' }, [], []],
  [{ LOG_ELECTRON_ONLY: true }, [], []],
  [{ LOG_CONSOLE_FALLBACK: false, LOG_BROWSER_PERSIST_MIN_LEVEL: 'error' }, [], []],
  [{ LOG_BROWSER_PERSIST_SAMPLE_RATE: 0 }, ['default'], []],
  [{ LOG_BROWSER_PERSIST_CATEGORY_ALLOWLIST: ['http'] }, ['default'], ['http']],
  [{ LOG_BROWSER_PERSIST_CATEGORY_BLOCKLIST: ['http'] }, ['default'], ['default']],
])('with %o the console gets %o and the store %o', (settings, inConsole, inStore) => {
  // The row is spread last, so it can turn the store off again.
  configure({ LOG_BROWSER_PERSIST: true, ...settings });
  logger.warn('default');
  httpLogger.warn('http');
  expect(vi.mocked(console.warn).mock.calls.map(([, message]) => message)).toEqual(inConsole);
  expect(stored.map(({ message }) => message)).toEqual(inStore);
});

test('a call never throws, and a failing output does not take the line from the others', () => {
  configure({ LOG_BROWSER_PERSIST: true });
  vi.mocked(console.warn).mockImplementation(() => expect.unreachable());
  // Listing the keys of this proxy throws before any output is called, so the line is lost as a
  // whole.
  logger.warn('unreadable', new Proxy({}, { ownKeys: () => expect.unreachable() }));
  // Here only the console throws. Each output runs in its own `attempt`, so the store still gets
  // the line.
  logger.warn(new Error('kept'));
  expect(stored.map(({ message }) => message)).toEqual(['kept']);
});

describe('inside the desktop shell', () => {
  const setLog = vi.fn(async (_record: object, _text: string) => true);

  beforeEach(() => {
    setLog.mockClear();
    vi.stubGlobal('desktopBridge', { config: { isDesktopShell: true }, setLog });
    // Without the source, the expected texts need no path or line number.
    configure({ LOG_BROWSER_PERSIST: true, LOG_INCLUDE_SOURCE: false });
  });

  test('traffic travels together, and before any other line', () => {
    httpLogger.info('one', { id: 1 });
    httpLogger.info('two');
    logger.warn('three', { pwd: 'p' });
    const prefix = '[2024-03-05 09:07:02.045] [http] [INFO]';
    // The two http lines share one call, each with its own prefix. The warning sends them off
    // first, without any timer having run, and goes alone and without a prefix.
    expect(setLog.mock.calls).toEqual([
      [{ level: 'INFO' }, `${prefix} one {"id":1}\n${prefix} two`],
      [{ level: 'WARN' }, 'three {"pwd":"[REDACTED]"}'],
    ]);
    // Storing is turned on, yet within the shell nothing reaches the store.
    expect(stored).toEqual([]);
  });

  test('a flood loses no line and takes few calls, even when the shell refuses them', async () => {
    setLog.mockRejectedValueOnce(new Error('gone'));
    for (let line = 0; line < 450; line++) httpLogger.info(line);
    // The asynchronous form also lets the rejected promise settle between timers.
    await vi.advanceTimersByTimeAsync(250);
    // 450 lines make 200 + 200 + 50. The refused call is not repeated, and the later ones still go
    // out.
    expect(setLog.mock.calls.map(([, text]) => text.split('\n').length)).toEqual([200, 200, 50]);
  });
});

// In the first row 45 is the line and 12 the column, and the query is cut off at its question
// mark. What stands before a folder `root` is dropped, and a path without one gets `root` in
// front. Lines without a position or from a logger's folder are passed over.
test.each([
  ['at draw (http://localhost:5173/src/pages/home?t=17:45:12)', 'root/src/pages/home:45'],
  ['draw@https://host/assets/index.js:3:900', 'root/assets/index.js:3'],
  ['at file:///home/a/root/web/a.ts:7:1', 'root/web/a.ts:7'],
  ['at draw (dev-internal:///./src/a.ts:8:2)', 'root/src/a.ts:8'],
  ['at draw (C:\\root\\web\\a.ts:9)', 'root/web/a.ts:9'],
  ['at log (http://host/src/Logger/write.ts:1:1)\nat native\nat /web/b.ts:2:2', 'root/web/b.ts:2'],
  ['at <anonymous>', undefined],
])('the call site of %s', (lines, site) => {
  expect(findCallSite(`Error\n    ${lines}`, 'root')).toBe(site);
});

const MARKER = { __source: ' root/a.ts:1 ' };
// The marker is taken out wherever it stands, along with an `undefined` before it. One with a
// blank source is no marker and stays among the arguments.
test.each([
  [['text', MARKER, { id: 1 }], 'root/a.ts:1', ['text', { id: 1 }]],
  [['text', { id: 1 }, MARKER], 'root/a.ts:1', ['text', { id: 1 }]],
  [['text', undefined, MARKER], 'root/a.ts:1', ['text']],
  [[undefined, MARKER], 'root/a.ts:1', []],
  [['text', { __source: ' ' }, null], undefined, ['text', { __source: ' ' }, null]],
])('the source marker of %o', (args, source, nextArgs) => {
  expect(extractSourceMarker(args)).toEqual({ source, nextArgs });
});
