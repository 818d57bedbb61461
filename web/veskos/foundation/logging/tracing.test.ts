import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { setLogStore } from '../../../common/logging/outputs';
import { businessTracker, trackBusiness } from './businessTracker';
import { getLogContext, logHttpRequest, logHttpResponse, sanitizeForLog, setTraceContext } from './httpTrace';
import { type LogEntry, logger } from './logger';
import { clearTraceContext } from './traceContext';

let lines: LogEntry[];

beforeEach(() => {
  lines = [];
  setLogStore({ persist: (entry) => lines.push(entry) });
  vi.stubGlobal('__LOG_CONFIG__', {
    LOG_CONSOLE_FALLBACK: false,
    LOG_BROWSER_PERSIST: true,
    LOG_BROWSER_PERSIST_MIN_LEVEL: 'info',
  });
  clearTraceContext();
});

afterEach(() => vi.unstubAllGlobals());

test.each([
  [[], '{"traceId":"7"}', []],
  [['text'], 'text {"traceId":"7"}', []],
  [['{"traceId":"9"}'], '{"traceId":"9"}', []],
  [['text', { traceId: '' }], 'text', [{ traceId: '7' }]],
  [['text', { traceId: '9' }], 'text', [{ traceId: '9' }]],
  [['text', [1]], 'text', [[1], { traceId: '7' }]],
])('the call %o carries a trace id', (call, message, args) => {
  setTraceContext({ traceId: '7' });
  logger.info(...call);
  expect(lines).toMatchObject([{ message, args, traceId: '7' }]);
});

test("a monitor's trace id wins unless the monitor fails", () => {
  setTraceContext({ traceId: '7' });
  for (const monitor of [() => ({ traceId: 'm1' }), () => expect.unreachable()]) {
    vi.stubGlobal('__WEB_MONITOR_TRACE__', monitor);
    logger.info('text', {});
  }
  expect(lines.map(({ args }) => args)).toEqual([[{ traceId: 'm1' }], [{ traceId: '7' }]]);
});

test('an event keeps one id through its requests and other events, until it ends', () => {
  const id = businessTracker.trackingStart('take');
  expect(setTraceContext({ headers: { seq: 1 } })).toMatchObject({ traceId: id, businessEventName: 'take' });
  expect(businessTracker.trackingStart('freeze')).not.toBe(id);
  expect([businessTracker.tracking('take'), getLogContext().traceId]).toEqual([id, id]);
  expect([businessTracker.trackingEnd('take'), getLogContext().traceId]).toEqual([id, '']);
  expect(businessTracker.trackingStart('take')).not.toBe(id);
});

test('an event that ends leaves its place to the one that it ran beside', () => {
  const endTake = trackBusiness('take');
  const { traceId } = getLogContext();
  trackBusiness('edit')();
  expect(getLogContext().traceId).toBe(traceId);
  endTake();
  expect(getLogContext().traceId).toBe('');
});

test('trace lines describe request and reply without their credentials', () => {
  const headers = { Requestid: 'r1', Authorization: 'LEAK', seq: 3, ip: '10.0.0.9', port: 80 };
  const data = { username: 'admin', password: 'LEAK', cameras: [{ url: 'rtsp://a:LEAK@host', passwd: 'LEAK' }] };
  const request = { method: 'POST', url: 'login?token=LEAK', headers, data };
  logHttpRequest(request);
  logHttpResponse({ status: 200, data: { code: 8257, message: 'busy' }, config: request }, 12);
  logHttpResponse({ status: 200, data: { data: { token: 'LEAK', id: 1 } }, config: { method: 'get' } }, 5);
  logHttpResponse({ status: 404, data: null }, 5);

  expect(JSON.stringify(lines)).not.toContain('LEAK');
  expect(lines).toMatchObject([
    { message: '[HTTP_REQ]', args: [{ requestId: 'r1', method: 'post', seq: 3, data: { username: 'admin' } }] },
    { message: '[HTTP_RESP_ERROR]', level: 'ERROR', args: [{ durationMs: 12, success: false, code: 8257 }] },
    { message: '[HTTP_RESP]', level: 'INFO', args: [{ success: true, response: { data: { id: 1 } } }] },
    { message: '[HTTP_RESP_ERROR]', args: [{ method: 'unknown', httpStatus: 404 }] },
  ]);
  expect(lines[1]?.args?.[0]).not.toHaveProperty('response');
});

test('sanitizeForLog bounds length and depth', () => {
  const numbers = (length: number) => Array.from({ length }, (_, index) => index);
  const tooDeep = { omitted: true, reason: 'max-depth' };
  const given = { text: 'a'.repeat(2049), full: numbers(20), long: numbers(21), deep: [[[[{}, [1]]]]], Cookie: 'c' };
  expect(sanitizeForLog(given)).toEqual({
    text: `${'a'.repeat(2048)}...[truncated:2049]`,
    full: numbers(20),
    long: { items: numbers(20), truncated: true, totalLength: 21 },
    deep: [[[[tooDeep, { ...tooDeep, length: 1 }]]]],
  });
});
