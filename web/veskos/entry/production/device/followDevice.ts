import { useProjectDeviceStore } from '../../../api/stores/projectDevices';
import { deviceManager } from '../../../device/core/DeviceManager';
import { readDeviceInterfaceList } from '../../../foundation/stores/readDeviceSections';
import type { InterfaceRecord } from '../../../foundation/types/interface';
import type { Follow, TestRun } from '../runner/productionTest';

/** Calls back at once, and whenever something of the device has changed. */
export const followDevice =
  (sn: string): Follow<void> =>
  (onChange) => {
    const stop = deviceManager.watchDevice(sn, onChange);
    onChange();
    return stop;
  };

/** How long a device may take to give its data, also its largest lists. */
const LOADING_LIMIT_MS = 60_000;

/** Waits until the page has the whole device. Before that, one with screens looks like one without. */
export const untilDeviceIsLoaded = ({ sn, until }: Pick<TestRun, 'sn' | 'until'>) =>
  until<boolean>(
    (onStage) => {
      const tell = () => onStage(useProjectDeviceStore.getState().readiness[sn]?.stage === 'ready');
      const stop = useProjectDeviceStore.subscribe(tell);
      tell();
      return stop;
    },
    (isReady) => isReady,
    LOADING_LIMIT_MS,
  );

const POLLING_MS = 500;

/**
 * Asks again and again until an answer will do, or the time is up. Gives the last answer in either case. A single answer
 * that is missing says nothing of the device.
 */
export async function readUntil<Reading>(
  { wait }: Pick<TestRun, 'wait'>,
  read: () => Promise<Reading>,
  isEnough: (reading: Reading) => boolean,
  limitMs: number,
): Promise<Reading> {
  const end = performance.now() + limitMs;
  for (let wasMissing = false; ; ) {
    try {
      const reading = await read();
      if (isEnough(reading) || performance.now() >= end) return reading;
      wasMissing = false;
    } catch (error) {
      if (wasMissing) throw error;
      wasMissing = true;
    }
    await wait(POLLING_MS);
  }
}

/** What has happened to a connector: a cable has come or gone, or the operator has chosen it. */
export type ConnectorEvent = 'pluggedIn' | 'pulledOut' | 'chosen';

interface CableWatch {
  /** The connectors that can be plugged in. */
  list(): readonly InterfaceRecord[];
  isPluggedIn(record: InterfaceRecord): boolean;
  /** Answers one event after the other. */
  onEvent(record: InterfaceRecord, event: ConnectorEvent): unknown;
  /** The connectors that count as plugged in at the start. Every cable that has come or gone since is told. */
  before: readonly InterfaceRecord[];
  /** Is called with the function by which the view says what the operator has chosen. */
  offerChoice?(choose: (id: number) => void): void;
}

/** Follows the cables of a device until the run ends. */
export async function followCables({ sn, until }: TestRun, watch: CableWatch): Promise<never> {
  const { list, isPluggedIn, onEvent, before, offerChoice } = watch;
  const pluggedIn = new Map(before.filter(isPluggedIn).map((record) => [record.interfaceId, record]));
  let chosenId: number | undefined;
  let wake = () => {};
  offerChoice?.((id) => {
    chosenId = id;
    wake();
  });
  const findChosen = () => list().find(({ interfaceId }) => interfaceId === chosenId);
  const findNew = () => list().find((record) => isPluggedIn(record) && !pluggedIn.has(record.interfaceId));
  // With a card that is pulled out, its connectors are gone from the list.
  const findGone = () => {
    const isStillIn = (id: number) => list().some((record) => record.interfaceId === id && isPluggedIn(record));
    return [...pluggedIn.values()].find(({ interfaceId }) => !isStillIn(interfaceId));
  };
  const follow: Follow<void> = (onChange) => {
    wake = onChange;
    return followDevice(sn)(onChange);
  };
  for (;;) {
    await until(follow, () => Boolean(findChosen() ?? findGone() ?? findNew()));
    const chosen = findChosen();
    chosenId = undefined;
    if (chosen) {
      await onEvent(chosen, 'chosen');
      continue;
    }
    const gone = findGone();
    const record = gone ?? findNew();
    if (!record) continue;
    if (gone) pluggedIn.delete(gone.interfaceId);
    else pluggedIn.set(record.interfaceId, record);
    await onEvent(record, gone ? 'pulledOut' : 'pluggedIn');
  }
}

export const readInterface = (sn: string, id: number) =>
  readDeviceInterfaceList(sn).find(({ interfaceId }) => interfaceId === id);
