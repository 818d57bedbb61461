/*
 * Presses backup keys on a worker and checks which sources its requests ask the device to put on
 * air. `start` tells the worker the same setting for two devices, and `readAsked` turns each
 * request into a row such as `['ip-A', 12, 102, 13]`: the device, then the source in use of each
 * pair in order. The tests poll these rows, since requests and failures come asynchronously.
 */
import { expect, test, vi } from 'vitest';
import { startCommandWorker } from '../../../../tests/support/commandWorker';
import { InputCommandCode } from '../../foundation/enums/commands';
import { BizDataTag } from '../../foundation/enums/messages';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { LayerSourceType, LINKED_SOURCE_TYPE, SourceLinkMode } from '../../foundation/enums/source';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { SourceBackupRecord } from '../../foundation/types/sourceBackup';
import { WorkerMessageType } from '../protocol';

const { input, crop } = LayerSourceType;

/**
 * Builds a pair with its primary source on air. A `parentId` makes it a pair of crops; it is the
 * id of the parent pair, not of a source.
 */
const pair = (id: number, primary: number, backup: number, change: Partial<SourceBackupRecord> = {}) => {
  const type = change.parentId ? crop : input;
  const ends = { primarySourceId: primary, primarySourceType: type, backupSourceId: backup, backupSourceType: type };
  const rules = { switchMode: 0, usingSourceId: primary, usingSourceType: type, primaryFirst: 1 } as const;
  return { id, ...ends, ...rules, ...change } as SourceBackupRecord;
};

const PAIRS = [pair(1, 11, 12), pair(2, 101, 102, { parentId: 1 }), pair(3, 13, 14)];

function start(backup = PAIRS, enable: 0 | 1 = 1) {
  const worker = startCommandWorker();
  // `futureField` stands for a field the worker does not know, which must still go back to the
  // device.
  const setting = { sourceBackup: { enable, backup, futureField: 7 } };
  worker.tell(BizDataTag.deviceManager, { sourceBackup: ['A', 'B'].map((sn) => ({ sn, data: setting })) });
  const { requests } = worker.service;
  return {
    ...worker,
    key: (id: number, deviceSN = 'A', type: number = input) =>
      worker.press(InputCommandCode.backupSwitch, { payload: { id, type, deviceSN } }),
    /** Reads the sources on air that each request asks for, by device. */
    readAsked: () =>
      requests
        .filter(({ path }) => path === 'system/ctrl/source-backup')
        .map(({ headers, body }) => {
          const { sourceBackup } = body as { sourceBackup: { backup: SourceBackupRecord[] } };
          return [headers.ip, ...sourceBackup.backup.map(({ usingSourceId }) => usingSourceId)];
        }),
  };
}

test('a key sends the whole setting, with its pair and the crops below it on the other side', async () => {
  const { key, readAsked, service } = start();
  key(11);
  await expect.poll(readAsked).toEqual([['ip-A', 12, 102, 13]]);
  // Only the pair of the pressed key names its device, and the third pair goes out unchanged.
  expect(service.requests[0]?.body).toMatchObject({
    sourceBackup: { futureField: 7, backup: [{ deviceSN: 'A', primaryFirst: 0 }, { primaryFirst: 0 }, PAIRS[2]] },
  });
});

test('keys that come while a request is under way go out together, each built on the one before', async () => {
  const { key, readAsked } = start();
  // The first key goes out alone. The second turns 12 and 102 back to 11 and 101, the third turns
  // 13 to 14, and both share one request. Device B has its own queue, so its request does not wait
  // for them.
  for (const id of [11, 11, 13]) key(id);
  key(13, 'B');
  await expect.poll(readAsked).toEqual([
    ['ip-A', 12, 102, 13],
    ['ip-B', 11, 101, 14],
    ['ip-A', 11, 101, 14],
  ]);
});

test('a key does not undo what the device has switched by itself since the last key', async () => {
  const { key, readAsked, report, service } = start();
  const { reply } = service;
  // Reports the first pair with its crops on the matching side: 11 goes with 101, 12 with 102.
  const onAir = (usingSourceId: number) => {
    const backup = PAIRS.map((row) => (row.id === 1 ? { ...row, usingSourceId } : row)).with(1, {
      ...pair(2, 101, 102, { parentId: 1 }),
      usingSourceId: usingSourceId + 90,
    });
    report({
      tag: DeviceReportTag.sourceBackupTag,
      header: { sn: 'A' },
      data: { sourceBackup: { enable: 1, backup } },
    });
  };
  // The report of the new setting arrives before the reply to the request.
  service.reply = (signal) => {
    onAir(12);
    return reply(signal);
  };
  key(11);
  await expect.poll(readAsked).toHaveLength(1);
  // The poll only shows that the request was sent. Its reply must be handled too, or the next key
  // could still build on 12 and 102.
  await new Promise((resolve) => setTimeout(resolve, 20));
  // The backup has no signal.
  onAir(11);
  key(13);
  await expect.poll(readAsked).toEqual([
    ['ip-A', 12, 102, 13],
    ['ip-A', 11, 101, 14],
  ]);
});

test('after a refusal the next key starts from what the device has, and the operator hears of it', async () => {
  const { key, readAsked, service, posted } = start();
  const failed = () => posted.filter(({ type }) => type === WorkerMessageType.KeyFailed).length;
  const { reply } = service;
  service.reply = () => Promise.reject(new Error('no network'));
  key(11);
  await expect.poll(failed).toBe(1);
  service.reply = reply;
  key(11);
  // Had the failed switch been kept, the second press would have asked for 11 and 101.
  await expect.poll(readAsked).toEqual(Array(2).fill(['ip-A', 12, 102, 13]));
});

test('keys that waited for seconds behind a request that fails do so too, and switch nothing later', async () => {
  const { key, readAsked, service, posted } = start();
  const failed = () => posted.filter(({ type }) => type === WorkerMessageType.KeyFailed).length;
  const { reply } = service;
  service.reply = () => Promise.reject(new Error('no answer'));
  for (const id of [11, 13, 11]) key(id);
  service.reply = reply;
  const now = performance.now();
  // Makes the waiting keys seem three seconds old without a real delay.
  vi.spyOn(performance, 'now').mockReturnValue(now + 3000);
  // Each of the three keys reports its failure, though only the first was sent.
  await expect.poll(failed).toBe(3);
  expect(readAsked()).toHaveLength(1);
  key(13);
  await expect.poll(readAsked).toHaveLength(2);
  // The 11 and 101 show that nothing of the failed keys is left.
  expect(readAsked()[1]).toEqual(['ip-A', 11, 101, 14]);
});

test('a linked input and a linked crop of the same number are told apart', async () => {
  // Source 11 is both a crop cut from input 21 and an input of its own.
  const { press, readAsked, tell } = start([pair(1, 21, 22), pair(2, 11, 102, { parentId: 1 }), pair(3, 11, 12)]);
  const switchLinked = (parentId?: number) =>
    press(InputCommandCode.backupSwitch, { payload: { id: 11, type: LINKED_SOURCE_TYPE, deviceSN: 'A', parentId } });
  switchLinked();
  await expect.poll(readAsked).toEqual([['ip-A', 21, 11, 12]]);
  // Naming input 21 picks the crop pair, which goes to 102, while the third pair keeps 12 from the
  // key before.
  switchLinked(21);
  await expect.poll(readAsked).toHaveLength(2);
  expect(readAsked()[1]).toEqual(['ip-A', 21, 102, 12]);

  // A desk may leave out from which input a crop is cut.
  const linked = { interfaceId: 21, linkInfo: { isLink: SourceLinkMode.link }, crops: [{ cropId: 11 }] };
  tell(BizDataTag.deviceManager, { interfaceList: [{ sn: 'A', data: [linked as InterfaceRecord] }] });
  // The same key without a parent now means the crop, because the interface list shows it below
  // input 21. So 102 goes back to 11.
  switchLinked();
  await expect.poll(readAsked).toHaveLength(3);
  expect(readAsked()[2]).toEqual(['ip-A', 21, 11, 12]);
});

// The last column is the number of requests expected. Source 12 is only a backup, and pairs are
// found by their primary source.
test.for([
  ['a linked source', start, 11, LINKED_SOURCE_TYPE, 1],
  ['a source without a pair', start, 12, input, 0],
  ['a function that is off', () => start(PAIRS, 0), 11, input, 0],
] as const)('%s', async ([, begin, id, type, count]) => {
  const { key, readAsked } = begin();
  key(id, 'A', type);
  // A poll for no requests would pass at once, so a wrong one gets time to appear.
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(readAsked()).toHaveLength(count);
});
