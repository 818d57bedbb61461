import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import { isEqual } from '../../../common/isEqual';
import type { InterfaceType, SourceType } from '../../model/enums';
import { getConnectorType } from '../cards/describeSignal';
import type { SignalRecord } from '../model/records';
import { parseSourceTreeKey, signalTreeKey } from '../model/sourceKeys';

/** A source in one group. The same source in another group is another selection. */
export interface SelectedSource {
  groupId: number;
  /** The id of the source, or of the crop. */
  id: number;
  type: SourceType;
  sn?: string;
}

/**
 * The source that is selected on the page. Each card asks only whether that is its own, and is drawn anew for that
 * alone.
 */
export const SourceSelectionStore = createStore<{ selected: SelectedSource | null }>(() => ({ selected: null }));

export function setSelected(selected: SelectedSource): void {
  if (!isEqual(SourceSelectionStore.getState().selected, selected)) SourceSelectionStore.setState({ selected });
}

export function clearSelected(): void {
  if (SourceSelectionStore.getState().selected) SourceSelectionStore.setState({ selected: null });
}

function toSelectedSource(signal: SignalRecord, groupId: number): SelectedSource | undefined {
  const parsed = parseSourceTreeKey(signalTreeKey(groupId, signal));
  return parsed && { groupId, id: parsed.sourceId, type: parsed.sourceType, sn: signal.sn };
}

export function selectSource(signal: SignalRecord, groupId: number): void {
  const selected = toSelectedSource(signal, groupId);
  if (selected) setSelected(selected);
}

/** Whether two selections are the same. One without a serial number fits any device. */
export const sameSelectedSource = (a: SelectedSource, b: SelectedSource): boolean =>
  a.groupId === b.groupId && a.id === b.id && a.type === b.type && (!a.sn || !b.sn || a.sn === b.sn);

export const useIsSourceSelected = (signal: SignalRecord, groupId: number | undefined): boolean =>
  useStore(SourceSelectionStore, ({ selected }) => {
    const own = selected && groupId !== undefined ? toSelectedSource(signal, groupId) : undefined;
    return !!selected && !!own && sameSelectedSource(selected, own);
  });

/** Whether a card looks selected. Only sources with one of these connectors can. */
export function useIsSourceActive(
  signal: SignalRecord,
  groupId: number | undefined,
  supportSelectedInterfaceType: readonly InterfaceType[] = [],
): boolean {
  const isSelected = useIsSourceSelected(signal, groupId);
  const type = getConnectorType(signal);
  return isSelected && type !== undefined && supportSelectedInterfaceType.includes(type);
}
