// Loses the answer to each change that an operator makes, and compares what the page then shows with what the devices
// hold.
import { beforeAll, expect, test } from 'vitest';
import { isEqual } from '../../../web/common/isEqual';
import { isRecord } from '../../../web/common/isRecord';
import { changeField } from '../../../web/kit/form/changeField';
import { toastStore } from '../../../web/kit/toast/toast';
import type { ChangeName } from '../../../web/veskos/api/contract/lostAnswers';
import { deviceManager } from '../../../web/veskos/device/core/DeviceManager';
import { DeviceBusinessState } from '../../../web/veskos/foundation/enums/device';
import type { DeviceStoreKey } from '../../../web/veskos/foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../../web/veskos/foundation/stores/readDeviceSections';
import { loadWithoutStoring } from '../liveReports';
import { type AnyField, type AnySection, listControls, listValues } from '../sectionControls';
import { startVirtualPage } from '../virtual/virtualPage';
import { pass, passUntil, runOut } from '../virtual/virtualTime';

/** What the operator does to send a change. It gives what he is told: nothing or true when it has worked. */
export type Act = () => unknown;
export type Acts = Partial<Record<ChangeName, Act>>;

/** Something that the page shows beside the data of the devices, and how it reads that anew. */
export interface View {
  read(): unknown;
  load(): Promise<unknown>;
}

/** Something that is put on air for a moment, and taken off again. */
export interface Moment {
  endpoint: ChangeName;
  put: Act;
  takeOff: Act;
  /** What the body of the request says that takes it off. */
  off: RegExp;
}

/** Until then every report has come, and the page has read again what it doubts. */
const REST_MS = 4000;

/** Changes the first value that a section offers, for the things that are found when it is done. */
export const set = (section: object, find: () => readonly object[], path?: string) => async () => {
  const any = section as AnySection;
  const things = find() as never[];
  const controls = listControls(any, things);
  const control = path === undefined ? controls[0] : controls.find(({ field }) => field.path === path);
  if (!control) throw new Error(`nothing to change: ${any.titleId} ${path ?? ''}`);
  const value = listValues(control).find((one) => !isEqual(one, control.value));
  const change = changeField(control.field as AnyField, value) ?? expect.unreachable();
  await any.setting.set(things, change);
};

/** For so long a report is on its way that comes after that of the next change. */
const LATE_MS = 3000;

interface Surroundings {
  /** The devices that these changes need beside the usual ones. */
  others?: readonly string[];
  views?: readonly View[];
  moments?: Readonly<Record<string, Moment>>;
}

const areFree = () =>
  deviceManager.getDeviceSNList().every((sn) => readDeviceBaseInfo(sn)?.status === DeviceBusinessState.businessFree);

/** What has made something may also give its number. */
const hasWorked = (told: unknown) => told === undefined || told === true || typeof told === 'number';

/** Whether the operator hears that a change has failed, and may try again, although the devices have made it. */
const isPlainFailure = (told: unknown) =>
  typeof told === 'string' ? /timed out/i.test(told) : isRecord(told) && told.isUnanswered === true && !told.isInDoubt;

/**
 * Tries each change three times: first its request is lost, then the answer to it, and then that to its repetition too.
 * The operator must never hear that it was refused although it was made, since he would then make it again. At last two
 * changes are answered, and the report of the first one comes after that of the second.
 */
export function testLostAnswers(acts: Acts, { others = [], views = [], moments = {} }: Surroundings = {}): void {
  let page: Awaited<ReturnType<typeof startVirtualPage>>;
  const arrived: { name: string; body: string }[] = [];
  const hasArrived = (wanted: string) => arrived.some(({ name }) => name === wanted);
  const lastReplies = new Map<string, boolean>();
  beforeAll(async () => {
    page = await startVirtualPage(others);
    page.onArrival((name, isFromOther, body) => {
      if (isFromOther) return;
      arrived.push({ name, body: JSON.stringify(body) });
    });
    page.onReply((name, isAccepted) => lastReplies.set(name, isAccepted));
    for (const { load } of views) await runOut(load());
  }, 120_000);

  async function expectTruth(when: string): Promise<void> {
    for (const sn of deviceManager.getDeviceSNList()) {
      const held = await runOut(loadWithoutStoring(sn));
      for (const key of Object.keys(held) as DeviceStoreKey[])
        expect.soft(deviceManager.getDeviceStoreByKey(sn, key), `${when}: ${key} of ${sn}`).toEqual(held[key]);
    }
    for (const { read, load } of views) {
      const shown = structuredClone(read());
      await runOut(load());
      expect.soft(shown, `${when}: what the page shows`).toEqual(read());
    }
  }

  test.each(Object.entries(acts))('%s', async (name, act) => {
    const meet = async (kind: 'disconnect' | 'cutOff', times = 1) => {
      arrived.length = 0;
      page.service.faults.add({ kind, endpoint: name, times });
      const errors: string[] = [];
      const stop = toastStore.subscribe(({ newest }) => newest?.kind === 'error' && errors.push(newest.text));
      const told = await runOut(Promise.resolve(act()));
      await pass(REST_MS);
      await passUntil('the devices are free', areFree, 60_000);
      stop();
      page.service.faults.clear();
      return errors[0] ?? told;
    };
    const toldFirst = await meet('disconnect');
    expect.soft(hasWorked(toldFirst) && !hasArrived(name), 'it claims to have worked').toBe(false);
    await expectTruth('without the request');

    const told = await meet('cutOff');
    expect(hasArrived(name), 'whether it is sent').toBe(true);
    expect(lastReplies.get(name), 'whether the devices take it').toBe(true);
    expect.soft(hasWorked(told) || told, 'what the operator is told').toBe(true);
    await expectTruth('without the answer');

    // What acts anew is sent only once.
    if (arrived.filter((one) => one.name === name).length < 2) return;
    const toldLast = await meet('cutOff', 2);
    expect.soft(isPlainFailure(toldLast), 'it claims to have failed').toBe(false);
    await expectTruth('without the second answer');
    // A switch is left as the second time has left it, so the number of further times is odd.
    for (const delayMs of [0, LATE_MS, 0]) {
      page.service.faults.takeReportDelaysMs = () => [delayMs];
      await runOut(Promise.resolve(act()));
    }
    await pass(LATE_MS + REST_MS);
    await passUntil('the devices are free', areFree, 60_000);
    await expectTruth('with an old report');
  });

  // Even the second answer is lost, so nobody knows whether it is on air. The first request that takes it off is lost too.
  test.each(Object.entries(moments))('%s does not stay on air', async (_, { endpoint, put, takeOff, off }) => {
    const meet = async (kind: 'disconnect' | 'cutOff', times: number, act: Act) => {
      page.service.faults.add({ kind, endpoint, times });
      await runOut(Promise.resolve(act()));
      await pass(REST_MS);
      page.service.faults.clear();
    };
    arrived.length = 0;
    await meet('cutOff', 2, put);
    await meet('disconnect', 1, takeOff);
    const bodies = arrived.filter(({ name }) => name === endpoint).map(({ body }) => body);
    expect(bodies[0]).not.toMatch(off);
    expect(bodies.at(-1)).toMatch(off);
  });
}
