/*
 * Finds the one SignalState to show for a source, an end of a backup row, a group of connectors or
 * a single connector. Sources and backup rows are looked up as interfaces and give the state
 * stored there, with noSignal when none is found. The two functions that start from a LinkState
 * translate it through a table instead, and differ in that table and in their fallback.
 */
import { ConnectorBackupRole } from '../../foundation/enums/deviceData';
import { InterfaceType, LinkState, SignalState } from '../../foundation/enums/interface';
import type { LayerSourceType } from '../../foundation/enums/source';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { findSourceInterface } from '../sources/findSourceInterface';
import type { BackupRow } from './sourceCapacity';

type Interfaces = readonly InterfaceRecord[];

/** Gives the signal of an input, or of the input that a crop is cut out of. */
export const getSourceSignalState = (
  sourceId: number,
  sourceType: LayerSourceType,
  interfaces: Interfaces,
): SignalState => findSourceInterface(sourceId, sourceType, interfaces)?.state ?? SignalState.noSignal;

export const getBackupSourceSignalState = (role: 'main' | 'backup', row: BackupRow, interfaces: Interfaces) =>
  role === 'main'
    ? getSourceSignalState(row.primarySourceId, row.primarySourceType, interfaces)
    : getSourceSignalState(row.backupSourceId, row.backupSourceType, interfaces);

const FIBRES: readonly InterfaceType[] = [
  InterfaceType.Fiber_10G,
  InterfaceType.Fiber_25G,
  InterfaceType.Fiber_40G,
  InterfaceType.Fiber_100G,
];

/** Gives one signal for several connectors: that of the first that has one. Fibres carry too much to say anything. */
export function summarizeInterfaceSignal(
  interfaces: Interfaces,
): Pick<InterfaceRecord, 'state'> & Partial<Pick<InterfaceRecord, 'actualTiming'>> {
  const others = interfaces.filter(({ type }) => !FIBRES.includes(type));
  const live = others.find(({ state }) => state === SignalState.haveSignal);
  if (live) return { state: SignalState.haveSignal, actualTiming: live.actualTiming };
  // Reached only when none of the others is at haveSignal. A single noSignal decides the result;
  // without one, as with an empty list or fibres alone, it is superLoad.
  const isDead = others.some(({ state }) => state === SignalState.noSignal);
  return { state: isDead ? SignalState.noSignal : SignalState.superLoad };
}

type Connector = Pick<InterfaceRecord, 'auxiliaryInfo'>;

const { haveSignal, haveSignalCopy, noSignal, noSignalCopy, superLoad, superLoadCopy, disabled } = SignalState;
const { astableSignal, astableSignalCopy } = SignalState;

type States = Partial<Record<LinkState, [own: SignalState, copy: SignalState]>>;

const BY_CONNECTION: States = {
  [LinkState.normalLink]: [haveSignal, haveSignalCopy],
  [LinkState.noLink]: [noSignal, noSignalCopy],
};

const BY_LINK: States = {
  ...BY_CONNECTION,
  [LinkState.superLoadLink]: [superLoad, superLoadCopy],
  [LinkState.superLoadNoLink]: [superLoad, superLoadCopy],
  [LinkState.astableSignal]: [astableSignal, astableSignalCopy],
};

function readState(states: States, state: LinkState | undefined, { auxiliaryInfo }: Connector) {
  const isCopy = auxiliaryInfo.connectorInfo.workMode === ConnectorBackupRole.copy;
  // Position 0 is the state of the connector itself, position 1 that of a copy. An undefined link
  // state and one without an entry in the table both give undefined, so that the caller's fallback
  // applies.
  return state === undefined ? undefined : states[state]?.[isCopy ? 1 : 0];
}

/** Gives what to show of a connector that only tells whether something is plugged in. */
export const signalStateFromConnection = (record: Connector & { connectionState?: LinkState }): SignalState =>
  readState(BY_CONNECTION, record.connectionState, record) ?? noSignal;

/**
 * For a copy at superLoadLink this gives superLoadCopy, whereas signalStateFromConnection has no
 * entry for that and gives noSignal. A link state that is not told gives disabled here.
 */
export const signalStateFromLink = (record: Connector & { linkState?: LinkState }): SignalState =>
  readState(BY_LINK, record.linkState, record) ?? disabled;
