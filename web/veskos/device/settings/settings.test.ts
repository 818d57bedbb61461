// The rules that every setting keeps, whatever it lies on, against simulated devices.
import { expect, onTestFinished, test, vi } from 'vitest';
import { findDevice } from '../../../../simulator/model/applyCommand';
import type { Command } from '../../../../simulator/model/command';
import { SimulatedService } from '../../../../simulator/SimulatedService';
import { A, B, MAIN, shown, startLiveLayers } from '../../../../tests/support/liveLayers';
import type { Change, Setting } from '../../../kit/form/setting';
import { putInterfaceImageQuality } from '../../api/endpoints/interfaceTiming';
import { putLayersBorder } from '../../api/endpoints/layers';
import { postNodeBitRate } from '../../api/endpoints/nodeCards';
import { putScreenImageQuality } from '../../api/endpoints/screenOutput';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceInterfaceList, readDeviceScreenList } from '../../foundation/stores/readDeviceSections';
import { layerSetting } from '../../layers/attributes/layerSetting';
import { screenSetting } from '../../screens/model/screenSetting';
import { noteMissedReports } from '../reread/missedReports';
import { deviceSetting, findDeviceSection } from './deviceSetting';
import { type InterfaceEntry, interfaceSetting } from './interfaceSetting';

type Device = SimulatedService['state']['devices'][string];

/**
 * One kind of setting to run the shared tests on. The endpoint must be the one that its send
 * function calls, because faults are set and requests are counted by that name.
 */
interface Case {
  endpoint: 'PUT layers/border' | 'PUT interface/image-quality' | 'POST node/bit/rate' | 'PUT screen/image-quality';
  /** Gives two things whose settings are sent separately, the first on device A and the second on device B. */
  start(options: { check?: () => Promise<boolean> }): Bench;
}

interface Bench {
  set(amount: number): Promise<boolean>;
  /**
   * A drag over both things. A move gives false once the drag is cancelled, and the end gives
   * false when even one of the two devices refuses.
   */
  begin(): { move(amount: number): boolean; end(): Promise<boolean>; cancel(): void };
  /** What the page shows for the two things, and what their devices hold. */
  readShown(): (number | undefined)[];
  /**
   * The devices come in the order A, B, and the values must come back in the same order, since the
   * tests compare them by position.
   */
  readHeld(devices: Device[]): (number | undefined)[];
}

/** Reduces a setting to one of its numbers. */
function toBench<Thing, Value>(
  setting: Setting<Thing, Value>,
  find: () => Thing[],
  read: (value: Value) => number | undefined,
  toChange: (amount: number) => Change<Thing, Value>,
  readHeld: Bench['readHeld'],
): Bench {
  // The things are looked up again for each call, so that a gesture starts from what the stores
  // hold then, and a reading shows what was drawn or reported since.
  return {
    set: (amount) => setting.set(find(), toChange(amount)),
    begin() {
      const { move, end, cancel } = setting.begin(find());
      return { move: (amount) => move(toChange(amount)), end, cancel };
    },
    readShown: () => find().map((thing) => read(setting.read(thing))),
    readHeld,
  };
}

const present = <Item>(item: Item | undefined): Item => item ?? expect.unreachable('it is there');
const hueOf = (value: { hue: number } | undefined) => value?.hue;
/**
 * Gives a change as a function of the old value, so that the other members of the picture's values
 * stay as they are.
 */
const toHue =
  (hue: number) =>
  <Value extends { hue: number }>(old: Value) => ({ ...old, hue });

/** The first interface with a picture of its own, which not every interface has. */
const withQuality = ({ interfaceId, imageQuality }: InterfaceEntry<'imageQuality'>) => ({
  interfaceId,
  imageQuality: present(imageQuality),
});

const findInput = (sn: string) => ({
  ...present(readDeviceInterfaceList(sn).find(({ imageQuality }) => imageQuality)),
  sn,
});

/** Finds a screen that only this device shows, or else the first one that the device has. */
const findShare = (sn: string) => {
  const shares = readDeviceScreenList(sn);
  return { ...present(shares.find(({ guid }) => (sn === A ? guid === MAIN : guid.startsWith(B)))), sn };
};

const CASES: Record<string, Case> = {
  layers: {
    endpoint: 'PUT layers/border',
    start: ({ check }) =>
      toBench(
        layerSetting('border', {
          send: putLayersBorder,
          tag: DeviceReportTag.layerBorderTag,
          check,
        }),
        () => ['Keynote', 'Panel'].map(shown),
        ({ size }) => size.hWidth,
        (hWidth) => (old) => ({ ...old, size: { ...old.size, hWidth } }),
        (devices) =>
          ['Keynote', 'Panel'].map(
            (name, at) => devices[at]?.layerList.find(({ general }) => general.name === name)?.border.size.hWidth,
          ),
      ),
  },
  interfaces: {
    endpoint: 'PUT interface/image-quality',
    start: ({ check }) =>
      toBench(
        interfaceSetting('imageQuality', {
          send: (entries, device) => putInterfaceImageQuality(entries.map(withQuality), device),
          check,
        }),
        () => [A, B].map(findInput),
        hueOf,
        (hue) => (old) => old && toHue(hue)(old),
        (devices) =>
          devices.map(({ interfaceList }) => interfaceList.find(({ imageQuality }) => imageQuality)?.imageQuality?.hue),
      ),
  },
  devices: {
    endpoint: 'POST node/bit/rate',
    start: ({ check }) =>
      toBench(
        deviceSetting(DeviceStoreKey.baseInfo, 'bitRate', {
          // The default stands in for a bit rate that is undefined, because the request needs a
          // number.
          send: (bitRate = 0, device) => postNodeBitRate({ bitRate }, device),
          check,
        }),
        () => [A, B].map((sn) => present(findDeviceSection(sn, DeviceStoreKey.baseInfo))),
        (bitRate) => bitRate,
        (bitRate) => () => bitRate,
        (devices) => devices.map(({ baseInfo }) => baseInfo.bitRate),
      ),
  },
  screens: {
    endpoint: 'PUT screen/image-quality',
    start: ({ check }) =>
      toBench(
        screenSetting('imageQuality', {
          serves: 'screen',
          send: ([{ guid, imageQuality }], device) =>
            putScreenImageQuality(imageQuality, { ...device, screenGuid: guid }),
          tag: DeviceReportTag.screenImageQualityTag,
          check,
        }),
        () => [A, B].map(findShare),
        hueOf,
        toHue,
        (devices) =>
          devices.map(({ screenList }, at) => {
            // The guid is looked up in the page's store and then searched for on the device, so
            // that both readings are about the same screen.
            const { guid } = findShare([A, B][at] as string);
            return screenList.find((share) => share.guid === guid)?.imageQuality.hue;
          }),
      ),
  },
};

const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

async function startCase({ endpoint, start }: Case, check?: () => Promise<boolean>) {
  const page = await startLiveLayers();
  for (const sn of [A, B]) {
    // Gives both devices a known bit rate below the amounts that the tests set, the lowest of
    // which is 11. A value that went back can thus be told from one that was set. The report is
    // awaited so that the page knows it too.
    page.send(sn, 'POST node/bit/rate', { bitRate: 5 });
    await page.untilReported(sn);
  }
  const bench = start({ check });
  const seen: (number | undefined)[] = [];
  // Notes about every millisecond what the page shows for the thing on device A. A value that
  // jumps back for a moment is found this way, where a look at the end would miss it.
  const watch = setInterval(() => seen.push(bench.readShown()[0]), 1);
  onTestFinished(() => clearInterval(watch));
  // This readHeld must come after the spread bench, whose own one needs the devices handed in.
  return { ...page, ...bench, endpoint, seen, readHeld: () => bench.readHeld([A, B].map(page.device)) };
}

test.each(Object.entries(CASES))('%s follow the hand, and a slow device has the last value at once', async (_, one) => {
  const { service, endpoint, begin, seen, readShown, readHeld, readSent, toasts } = await startCase(one);
  // Each answer takes far longer than the 10 ms between two moves, so many values come up while
  // one request is under way.
  service.faults.add({ kind: 'delay', endpoint, delayMs: 250 });
  const gesture = begin();
  seen.length = 0;
  const begunAt = Date.now();
  for (let amount = 11; amount <= 70; amount++) {
    expect(gesture.move(amount)).toBe(true);
    // The value shows right after the move, long before a device could have answered.
    expect(readShown()).toEqual([amount, amount]);
    await wait(10);
  }
  // Taken before the end is awaited, so that the limit on requests below counts the drag alone. If
  // the 60 moves take 600 ms, a device may get fewer than 600 / 250 + 4.25 = 6.65 requests.
  const endedAt = Date.now();
  // Two round trips and some time beside them. On a busy machine each of these waits is as late as a trip.
  const tooLong = [250, 250, 300].reduce((before, ms) => before.then(() => wait(ms)), Promise.resolve<unknown>(0));
  // The three waits run one after the other, 800 ms in all, and then give undefined. An end that
  // takes longer therefore loses the race and fails here.
  expect(await Promise.race([gesture.end(), tooLong])).toBe(true);
  expect(readHeld()).toEqual([70, 70]);
  // Each of the two devices gets one request per round trip, and some more at the begin and the end.
  expect(readSent(endpoint).length / 2).toBeLessThan((endedAt - begunAt) / 250 + 4.25);
  // Leaves time for late reports, which could still draw an older value over the last one.
  await wait(400);
  const moved = seen.slice(seen.indexOf(11));
  // The amounts only grew during the drag, so the samples must equal their sorted copy. A sequence
  // such as 30, 28, 31 would show that an old value came back.
  expect(moved).toEqual([...moved].sort((a = 0, b = 0) => a - b));
  expect([readShown(), toasts]).toEqual([[70, 70], []]);
});

test.each(Object.entries(CASES))('of %s only the refused one goes back, and is told once', async (_, one) => {
  const { service, endpoint, begin, readShown, readHeld, toasts, readSent } = await startCase(one);
  const before = readHeld();
  // Only device A refuses. B takes the same values, which shows that a refusal on one device
  // leaves the other alone.
  service.faults.add({ kind: 'refusal', endpoint, sn: A, code: 8210 });
  const gesture = begin();
  for (let amount = 11; amount <= 40; amount++) {
    gesture.move(amount);
    await wait(10);
  }
  expect(await gesture.end()).toBe(false);
  expect(readHeld()).toEqual([before[0], 40]);
  await expect.poll(readShown).toEqual([before[0], 40]);
  expect(toasts).toHaveLength(1);
  // Once the drag has ended with a refusal, nothing may be sent again by itself, so the count has
  // to stay the same.
  const count = readSent(endpoint).length;
  await wait(200);
  expect(readSent(endpoint)).toHaveLength(count);
});

test.each(Object.entries(CASES))('a click on %s is drawn after its check, and not when that fails', async (_, one) => {
  let decision = Promise.resolve(false);
  const check = vi.fn(() => decision);
  const { set, readShown, readHeld, readSent, endpoint } = await startCase(one, check);
  const before = readShown();
  // The failing check comes first, because it leaves everything as it was and the values from
  // before still hold for the second round.
  for (const isAllowed of [false, true]) {
    let decide = (_: boolean) => {};
    // The check stays open until the test decides, so that the time between the click and the
    // answer can be looked at. The mock reads the variable when it is called, so the new promise
    // must be in place before the click.
    decision = new Promise((resolve) => {
      decide = resolve;
    });
    check.mockClear();
    const outcome = set(33);
    await expect.poll(() => check).toHaveBeenCalled();
    expect([readShown(), readSent(endpoint)]).toEqual([before, []]);
    decide(isAllowed);
    expect(await outcome).toBe(isAllowed);
    expect(readHeld()).toEqual(isAllowed ? [33, 33] : before);
    expect(readShown()).toEqual(isAllowed ? [33, 33] : before);
  }
});

test.each(Object.entries(CASES))('a cancelled drag of %s leaves nothing behind', async (_, one) => {
  const { begin, readShown, readHeld } = await startCase(one);
  const before = readShown();
  const gesture = begin();
  for (const amount of [20, 30, 40]) {
    gesture.move(amount);
    // Leaves time for some values to reach the devices. Otherwise the cancelling would have
    // nothing to undo there, which the check after the loop rules out.
    await wait(60);
  }
  expect(readHeld()).not.toEqual(before);
  gesture.cancel();
  // The page goes back at once, while the devices need another request and are polled for below.
  expect(readShown()).toEqual(before);
  expect(gesture.move(50)).toBe(false);
  await expect.poll(readHeld).toEqual(before);
});

test.each(Object.entries(CASES))('%s whose answers got lost count when the device holds them', async (_, one) => {
  const { service, endpoint, set, readShown, readHeld } = await startCase(one);
  service.faults.add({ kind: 'cutOff', endpoint, sn: A, times: 2 });
  // The entries are evaluated from left to right, so both readings happen after the change has
  // been settled.
  expect([await set(33), readHeld(), readShown()]).toEqual([true, [33, 33], [33, 33]]);
});

test.each(Object.entries(CASES))(
  '%s that a device takes after it was given up are shown as it has them',
  async (_, one) => {
    const { service, answer, endpoint, set, readShown, readHeld } = await startCase(one);
    const before = readShown();
    const late: Command[] = [];
    // Calls the method on the prototype, because the one on the service is replaced by the mock
    // below and would end up in it again.
    const carryOut = (command: Command) => SimulatedService.prototype.answer.call(service, command);
    answer.mockImplementation(async (command) => {
      const isForB = findDevice(service.state, command)?.baseInfo.sn === B;
      if (command.name !== endpoint || !isForB) return carryOut(command);
      // The command is put aside and answered with a failure. For the page the change on B has
      // failed, while the device can still take it later.
      late.push(command);
      return { reply: { code: 1, message: 'no', data: '' } };
    });
    expect(await set(33)).toBe(false);
    // A has taken the value, and B is shown with its old one again.
    expect(readShown()).toEqual([33, before[1]]);
    // The page reads the device once more after the refusal, and finds the old value.
    await wait(300);
    // B takes the value only now, when no request waits for it any more, so the page has to learn
    // of it from the device.
    for (const command of late) await carryOut(command);
    expect(readHeld()).toEqual([33, 33]);
    await expect.poll(readShown).toEqual([33, 33]);
  },
);

test.each([
  ['interfaces', DeviceStoreKey.interfaceList, 'GET interface/list-detail', []],
  ['screens', DeviceStoreKey.screenList, 'GET screen/detail', { list: [] }],
] as const)('a change of %s that turn out to be gone says so', async (name, key, reading, data) => {
  const { service, answer, toasts } = await startLiveLayers();
  const { set } = present(CASES[name]).start({});
  // Reading the list succeeds but finds nothing, as if the things had been removed. Other commands
  // are carried out as usual.
  answer.mockImplementation(async (command) =>
    command.name === reading
      ? { reply: { code: 0, message: '', data } }
      : SimulatedService.prototype.answer.call(service, command),
  );
  // Marks the list of A as possibly out of date, so that it is read again and the change meets the
  // empty answer. B is not marked, and a single message is expected.
  noteMissedReports(A, [key]);
  expect([await set(33), toasts]).toEqual([false, ['What you last changed on Stage left no longer exists.']]);
});
