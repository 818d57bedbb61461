import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';
import type { InterfaceType } from '../../model/enums';
import { getConnectorType } from '../cards/describeSignal';
import type { SignalRecord } from '../model/records';
import { signalTreeKey } from '../model/sourceKeys';

/** A source in one group. The same source in another group is another selection. */
interface SelectedSource {
  /** The tree key of the source or crop. */
  key: string;
  sn?: string;
}

/**
 * The source that is selected on the page. Each card asks only whether that is its own, and is drawn anew for that
 * alone.
 */
const SourceSelectionStore = createStore<{ selected?: SelectedSource }>(() => ({}));

export const clearSelected = (): void => SourceSelectionStore.setState({ selected: undefined });

export const selectSource = (signal: SignalRecord, groupId: number): void =>
  SourceSelectionStore.setState({ selected: { key: signalTreeKey(groupId, signal), sn: signal.sn } });

/** Whether a card looks selected. Only sources with one of these connectors can. */
export function useIsSourceActive(
  signal: SignalRecord,
  groupId: number,
  supportSelectedInterfaceType: readonly InterfaceType[] = [],
): boolean {
  const isSelected = useStore(
    SourceSelectionStore,
    ({ selected }) =>
      selected?.key === signalTreeKey(groupId, signal) && (!selected.sn || !signal.sn || selected.sn === signal.sn),
  );
  const type = getConnectorType(signal);
  return isSelected && type !== undefined && supportSelectedInterfaceType.includes(type);
}
