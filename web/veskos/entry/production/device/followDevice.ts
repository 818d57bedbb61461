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

/** A device answers within this time, also for its largest lists. */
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

/** Asks again and again until an answer will do, or the time is up. Gives the last answer in either case. */
export async function readUntil<Reading>(
  { wait }: Pick<TestRun, 'wait'>,
  read: () => Promise<Reading>,
  isEnough: (reading: Reading) => boolean,
  limitMs: number,
): Promise<Reading> {
  const end = performance.now() + limitMs;
  for (;;) {
    const reading = await read();
    if (isEnough(reading) || performance.now() >= end) return reading;
    await wait(POLLING_MS);
  }
}

/** A cable has come or gone, or the operator has chosen a connector. */
export type ConnectorEvent = 'pluggedIn' | 'pulledOut' | 'chosen';

interface CableWatch {
  /** The connectors that can be plugged in. */
  list(): readonly InterfaceRecord[];
  isPluggedIn(record: InterfaceRecord): boolean;
  /** Answers one event after the other. */
  onEvent(record: InterfaceRecord, event: ConnectorEvent): unknown;
  /** What is plugged in already is told like a cable that comes now. */
  tellsOfFirst?: boolean;
  /** Is given the function by which the view says what the operator has chosen. */
  offerChoice?(choose: (id: number) => void): void;
}

/** Follows the cables of a device until the run ends. */
export async function followCables({ sn, until }: TestRun, watch: CableWatch): Promise<never> {
  const { list, isPluggedIn, onEvent, tellsOfFirst, offerChoice } = watch;
  const known = new Map(list().map((record) => [record.interfaceId, !tellsOfFirst && isPluggedIn(record)]));
  let chosenId: number | undefined;
  let wake = () => {};
  offerChoice?.((id) => {
    chosenId = id;
    wake();
  });
  const findChosen = () => list().find(({ interfaceId }) => interfaceId === chosenId);
  const findChanged = () => list().find((record) => (known.get(record.interfaceId) ?? false) !== isPluggedIn(record));
  const follow: Follow<void> = (onChange) => {
    wake = onChange;
    return followDevice(sn)(onChange);
  };
  for (;;) {
    await until(follow, () => Boolean(findChosen() ?? findChanged()));
    const chosen = findChosen();
    chosenId = undefined;
    const record = chosen ?? findChanged();
    if (!record) continue;
    const isIn = isPluggedIn(record);
    if (!chosen) known.set(record.interfaceId, isIn);
    await onEvent(record, chosen ? 'chosen' : isIn ? 'pluggedIn' : 'pulledOut');
  }
}

export const readInterface = (sn: string, id: number) =>
  readDeviceInterfaceList(sn).find(({ interfaceId }) => interfaceId === id);
