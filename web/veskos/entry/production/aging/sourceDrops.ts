import { isInputConnector, isOutputConnector } from '../../../device/connectors/connectorDirection';
import { deviceManager } from '../../../device/core/DeviceManager';
import { LinkState } from '../../../foundation/enums/interface';
import { DeviceStoreKey as Key } from '../../../foundation/stores/deviceStoreKey';
import { readDeviceInterfaceList } from '../../../foundation/stores/readDeviceSections';
import type { InterfaceRecord } from '../../../foundation/types/interface';
import { hasSignal } from '../device/interfaceTools';
import { useBenchSession } from '../runner/benchSession';
import type { TestRun } from '../runner/productionTest';

/** How often a connector has lost its signal in the ageing run that was started last. */
export interface SourceDrop {
  interfaceId: number;
  name: string;
  count: number;
  /** When the signal was last lost. */
  atMs: number;
}

/** An output sends a timing also with nothing plugged in, so only its link tells whether a display is there. */
const isAlive = (record: InterfaceRecord) =>
  isInputConnector(record) ? hasSignal(record) : isOutputConnector(record) && record.linkState !== LinkState.noLink;

export const listLiveInputs = (sn: string) =>
  readDeviceInterfaceList(sn).filter((record) => isInputConnector(record) && isAlive(record));

/** What is printed at the connector, without its "IN" or "OUT", which the texts say themselves. */
const placeOf = ({ auxiliaryInfo: { alias } }: InterfaceRecord) => alias.replace(/^\D+/, '');

export const nameConnector = ({ auxiliaryInfo, general }: InterfaceRecord) =>
  [auxiliaryInfo.alias, general.name].filter(Boolean).join(' · ');

const listAlive = (interfaces: readonly InterfaceRecord[]) =>
  new Map(interfaces.filter(isAlive).map((record) => [record.interfaceId, record]));

/** Counts the connectors that lose their signal for as long as the run goes on. */
export function followSourceDrops({ sn, log, settle, atEnd }: TestRun<never>): void {
  useBenchSession.setState({ drops: [] });
  let alive = listAlive(readDeviceInterfaceList(sn));
  const stop = deviceManager.watchSection(Key.interfaceList, (changed, interfaces = []) => {
    // A device that is gone has no list, and is told of by other means.
    if (changed !== sn || interfaces.length === 0) return;
    const stillAlive = listAlive(interfaces);
    // The connectors of a card that fails may be gone from the list.
    for (const [interfaceId, record] of alive) {
      if (stillAlive.has(interfaceId)) continue;
      log(isInputConnector(record) ? 'production-log5' : 'production-log6', { slotId: placeOf(record) });
      noteDrop(record);
      settle(false, describeDrops());
    }
    alive = stillAlive;
  });
  atEnd(stop);
}

function noteDrop(record: InterfaceRecord): void {
  const { interfaceId } = record;
  const { drops } = useBenchSession.getState();
  const count = (drops.find((drop) => drop.interfaceId === interfaceId)?.count ?? 0) + 1;
  const drop = { interfaceId, name: nameConnector(record), count, atMs: Date.now() };
  useBenchSession.setState({ drops: [...drops.filter((other) => other.interfaceId !== interfaceId), drop] });
}

export const countDrops = () => useBenchSession.getState().drops.reduce((sum, { count }) => sum + count, 0);

export const describeDrops = () =>
  useBenchSession
    .getState()
    .drops.map(({ name, count }) => `${name} (${count})`)
    .join(', ');
