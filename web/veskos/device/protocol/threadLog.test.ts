/*
 * Follows log lines from the loggers of a thread to the mocked `writeLog`, by way of a running
 * page server, or over the page once that server has stopped. `openLog` starts the server, leads
 * `fetch` to it and gives the spy that stands for the page. Lines arrive asynchronously, so the
 * tests poll.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { makeFolder } from '../../../../tests/support/isolatedRun';
import { servePages } from '../../../../tests/support/servePages';
import { stopStaticResourceServer } from '../../../../utils/staticResourceServer/index';
import { LogLevel } from '../../../common/logging/logEntry';
import { logHost } from '../../../common/logging/logHost';
import { handTrafficLinesTo, httpTraceLogger, writeTrafficLine } from '../../foundation/logging/logger';
import { logWsPushReport } from './logWsPushReport';
import { openThreadLog } from './threadLog';

/**
 * Vitest moves `vi.mock` above the imports, so the spy has to be hoisted too, or its factory could
 * run before this constant exists.
 */
const written = vi.hoisted(() => vi.fn());
vi.mock('../../../../core/writeLog', () => ({ writeLog: written }));

const REPORT = { tag: 0x0a0b0c, header: { sn: 'A', seq: 7 }, data: { name: 'Füße', token: 'secret' } };

afterEach(() => {
  delete logHost.desktopBridge;
  vi.unstubAllGlobals();
});

async function openLog() {
  const { origin, headers: own } = await servePages({ rootPath: makeFolder() });
  const { fetch } = globalThis;
  // The log posts to the bare path `/shell-log`, which needs an origin outside a browser. The real
  // `fetch` is taken out beforehand, since the stub would otherwise call itself.
  vi.stubGlobal('fetch', (path: string, { headers, ...options }: RequestInit) =>
    fetch(new URL(path, origin), { ...options, headers: { ...headers, ...own } }),
  );
  const overPage = vi.fn();
  openThreadLog({}, overPage);
  return overPage;
}

test('the line of a report reaches the log of the shell past the page, without its secrets', async () => {
  const overPage = await openLog();
  // Both reports are logged in one go and arrive as one call with two lines. The trace id is the
  // tag in decimal: 0x0A0B0C is 658188.
  for (const seq of [7, 8]) logWsPushReport({ ...REPORT, header: { ...REPORT.header, seq } } as never);
  await expect.poll(() => written.mock.calls).toHaveLength(1);
  const [level, text] = written.mock.calls[0] ?? [];
  expect([level, text.split('\n')]).toEqual([
    LogLevel.info,
    [
      expect.stringMatching(/\[WS_PUSH\] {2}traceId=658188 {2}tag=0x0A0B0C sn=A seq=7 .*"name":"Füße"/),
      expect.stringContaining('seq=8'),
    ],
  ]);
  expect(text).not.toContain('secret');
  expect(overPage).not.toHaveBeenCalled();
});

test('the line of a request is the same whether the page or the thread has written it', async () => {
  await openLog();
  written.mockClear();
  const logRequest = () => httpTraceLogger.info('[HTTP_REQ]', { url: 'layers', data: { token: 'secret' }, traceId: 7 });
  logRequest();
  // The clone does to the lines what `postMessage` would do between threads. Later, only the text
  // from the first `]` on is compared.
  handTrafficLinesTo((lines) => structuredClone(lines).forEach(writeTrafficLine));
  logRequest();
  await expect.poll(() => written.mock.calls).toHaveLength(1);
  handTrafficLinesTo(undefined);
  const [, text = ''] = written.mock.calls[0] ?? [];
  const [own, handedOver] = text.split('\n').map((line: string) => line.slice(line.indexOf(']')));
  expect(own).toContain('"url":"layers"');
  expect(own).not.toContain('secret');
  expect(handedOver).toBe(own);
});

test('without a page server the line goes over the page', async () => {
  const overPage = await openLog();
  // With the server gone `fetch` rejects, which `openThreadLog` turns into a missing reply, so the
  // line takes the other way.
  await stopStaticResourceServer();
  logWsPushReport(REPORT as never);
  await expect
    .poll(() => overPage.mock.calls)
    .toEqual([[{ level: LogLevel.info, text: expect.stringContaining('[WS_PUSH]') }]]);
});
