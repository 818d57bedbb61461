import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { writeUpgradePackage } from '../../../simulator/model/nodes/upgradePackage';
import { makeFolder } from '../../../tests/support/isolatedRun';
import { startModel } from '../../../tests/support/modelBench';
import type { EndpointName } from '../../veskos/api/contract/index';
import { DeviceReportTag } from '../../veskos/foundation/enums/reportTags';
import type { PageReport } from '../../veskos/foundation/types/pageReport';
import type { RequestOptions } from '../client/request';
import type { SmallDesk } from '../stores/miniPageStore';
import { resetDesk, resumeTask, upgradeDesk, useDeskTasks } from './deskTasks';
import { FactoryResetMode } from './resetOptions';

const DESK = 'SIM29711A';

const joined = vi.hoisted(() => ({
  request: vi.fn(),
  listeners: new Map<number, Set<(report: PageReport) => void>>(),
}));
vi.mock('../client/request', () => ({ request: joined.request }));
vi.mock('../client/consolePage', () => ({ askDeviceToken: async () => '' }));
vi.mock('../link/serviceLink', () => ({
  onReport(tag: number, listener: (report: PageReport) => void) {
    const listeners = joined.listeners.get(tag) ?? new Set();
    joined.listeners.set(tag, listeners.add(listener));
    return () => listeners.delete(listener);
  },
}));

let model: ReturnType<typeof startModel>;
let losesReports: boolean;

beforeEach(() => {
  vi.useFakeTimers();
  useDeskTasks.setState({}, true);
  joined.listeners.clear();
  losesReports = false;
  model = startModel();
  joined.request.mockImplementation(
    async <Name extends EndpointName>(name: Name, { device, body, query }: RequestOptions<Name>) => {
      const content =
        body instanceof FormData
          ? { form: { fields: Object.fromEntries(body) as Record<string, string>, files: [] } }
          : { body };
      const { reports, ...reply } = model.send(name, { sn: device?.sn, query, ...content });
      deliver(reports);
      return reply;
    },
  );
});
afterEach(() => void vi.useRealTimers());

function deliver(reports: ReturnType<typeof model.advance>): void {
  if (losesReports) return;
  for (const { tag, header, body } of reports) {
    for (const listener of joined.listeners.get(tag) ?? []) listener({ protocolHeader: header, protocolData: body });
  }
}

const desk = () => ({ ...model.device(DESK).baseInfo }) as SmallDesk;
const readTask = () => useDeskTasks.getState()[DESK];

/** Watches for this time, and gives what was shown, each state once. */
async function watch(seconds: number): Promise<string[]> {
  const seen = new Set<string>();
  for (let second = 0; second < seconds; second += 1) {
    deliver(model.advance(1000));
    await vi.advanceTimersByTimeAsync(1000);
    const { result, isAway = false } = readTask() ?? {};
    seen.add(`${isAway ? 'away' : 'there'} ${result}`);
  }
  return [...seen];
}

const savePackage = (modelId = 29711) => {
  const folder = makeFolder({ 'desk.img': writeUpgradePackage({ version: 'V2.0.0', modelId }) });
  return join(folder, 'desk.img');
};

test.for([true, false])('an upgrade is followed through the restart, with lost reports: %s', async (isLost) => {
  const path = savePackage();
  expect(await upgradeDesk(desk(), path)).toBeUndefined();
  losesReports = isLost;
  expect(await watch(10)).toEqual(['there 1']);
  expect(readTask()?.rate).toBeGreaterThan(20);
  expect((await watch(50)).slice(0, 3)).toEqual(['there 1', 'away 1', 'there 2']);
  expect(desk().version).toBe('V2.0.0');

  // The next upgrade begins anew, although the desk still tells of the last one.
  await upgradeDesk(desk(), path);
  expect(await watch(5)).toEqual(['there 1']);
});

test('the outcome of the last upgrade does not count for the next one, even after a lost answer', async () => {
  await upgradeDesk(desk(), savePackage());
  await watch(60);
  await upgradeDesk(desk(), savePackage());
  joined.request
    .mockResolvedValueOnce({ code: 500, message: '', data: '' })
    .mockResolvedValueOnce({ code: 0, message: '', data: { list: [{ result: 2, rate: 100 }] } });
  losesReports = true;
  expect(await watch(5)).toEqual(['away 1', 'there 1']);
});

test('an upgrade that has ended is not taken up again, though the desk is still listed as upgrading', async () => {
  await upgradeDesk(desk(), savePackage());
  const listed = desk();
  await watch(60);
  expect(readTask()?.result).toBe(2);
  await resumeTask(listed);
  expect(await watch(5)).toEqual(['there 2']);

  // One that somebody else has begun meanwhile is.
  const body = { deviceConfigList: JSON.stringify([{ sn: DESK }]), packPath: savePackage() };
  model.send('POST vexhub/device/upgrade', { form: { fields: body, files: [] } });
  await resumeTask(desk());
  expect(await watch(5)).toEqual(['there 1']);
});

test.for([2, 3])('an upgrade that ends with %i before its request is answered is not waited for', async (result) => {
  const carryOut = joined.request.getMockImplementation();
  joined.request.mockImplementationOnce(async (...request) => {
    const reply = await carryOut?.(...request);
    const header = { sn: DESK } as ReturnType<typeof model.advance>[number]['header'];
    deliver([{ tag: DeviceReportTag.upgradeProgressTag, header, body: { list: [{ result, rate: 100 }] } }]);
    return reply;
  });
  await upgradeDesk(desk(), savePackage());
  losesReports = true;
  expect(await watch(5)).toEqual([`there ${result}`]);
});

test('an upgrade counts as running while its package is on the way, and ends with a refusal', async () => {
  let answer = (_: object) => {};
  joined.request.mockReturnValueOnce(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  const upgrade = upgradeDesk(desk(), savePackage());
  expect(readTask()).toEqual({ kind: 'upgrade', result: 1 });
  await vi.advanceTimersByTimeAsync(1000);
  answer({ code: 8257, message: '', data: '' });
  expect(await upgrade).toMatchObject({ code: 8257 });
  expect(readTask()).toBeUndefined();
});

test('a late answer about an upgrade does not end the reset that follows it', async () => {
  await upgradeDesk(desk(), savePackage());
  const answers: (() => void)[] = [];
  const done = { code: 0, message: '', data: { list: [{ result: 2, rate: 100 }] } };
  const carryOut = joined.request.getMockImplementation();
  joined.request.mockImplementation((name, ...others) =>
    name === 'GET node/upgrade/progress'
      ? new Promise((resolve) => answers.push(() => resolve(done)))
      : carryOut?.(name, ...others),
  );
  await watch(60);
  expect(readTask()).toMatchObject({ kind: 'upgrade', result: 2 });
  await resetDesk(desk(), FactoryResetMode.SAVE_IP);
  for (const answer of answers) answer();
  await vi.advanceTimersByTimeAsync(0);
  expect(readTask()).toMatchObject({ kind: 'reset', result: 1 });
});

test('what a desk refuses is no task', async () => {
  expect(await upgradeDesk(desk(), savePackage(30006))).toMatchObject({ code: 8210 });
  model.send('POST node/selfcheck', { sn: DESK, body: {} });
  expect(await resetDesk(desk(), FactoryResetMode.SAVE_IP)).toMatchObject({ code: 8257 });
  expect(readTask()).toBeUndefined();
});

test.for([
  [FactoryResetMode.SAVE_IP, ['there 1', 'away 1', 'there 2']],
  [FactoryResetMode.CLEAR_ALL, ['there 1', 'there 2']],
] as const)('a reset with mode %i ends when the desk is free again', async ([mode, states]) => {
  await resetDesk(desk(), mode);
  expect(await watch(30)).toEqual(states);
});

test('a reset whose answer is lost is followed if the desk has begun it, and else told as in doubt', async () => {
  const unanswered = { code: 500, message: '', data: '', isUnanswered: true };
  joined.request.mockResolvedValueOnce(unanswered);
  expect(await resetDesk(desk(), FactoryResetMode.SAVE_IP)).toEqual({ ...unanswered, isInDoubt: true });
  expect(readTask()).toBeUndefined();

  joined.request.mockImplementationOnce(async () => {
    model.send('POST node/factory-reset', { sn: DESK, body: { mode: FactoryResetMode.SAVE_IP } });
    return unanswered;
  });
  expect(await resetDesk(desk(), FactoryResetMode.SAVE_IP)).toBeUndefined();
  expect(readTask()).toEqual({ kind: 'reset', result: 1 });
});

test('a reset that was under way is taken up, and its failure is told', async () => {
  model.send('POST node/factory-reset', { sn: DESK, body: { mode: FactoryResetMode.SAVE_IP } });
  void resumeTask(desk());
  expect(readTask()).toEqual({ kind: 'reset', result: 1 });
  model.cause(DESK, 'condition', { online: 0 });
  expect(await watch(10)).toEqual(['away 1', 'there 3']);
});

test('a desk that never comes back is not waited for without end, nor again while it stays silent', async () => {
  await resetDesk(desk(), FactoryResetMode.SAVE_IP);
  const listed = desk();
  joined.request.mockResolvedValue({ code: 500, message: '', data: '' });
  losesReports = true;
  expect(await watch(250)).toEqual(['away 1', 'away 3']);
  await resumeTask(listed);
  expect(await watch(5)).toEqual(['away 3']);
});
