import { createAtom } from '../../../foundation/stores/atom';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import { useTestedDevice } from '../shell/testedDevice';
import { clearInterfaceIdListsStaggered, type InterfaceListName } from './interfaceTools';

/**
 * What the interface tests have got to. `inputIds` and `outputIds` are what the picture goes through now, the other two
 * what was seen before. They outlive their test, so that the operator finds out which connectors are left.
 */
export type InterfaceLists = Readonly<Record<InterfaceListName, readonly number[]>> & { sn: string };

const NOTHING_SEEN: InterfaceLists = { sn: '', inputIds: [], overInputIds: [], outputIds: [], overOutputIds: [] };

export const interfaceListsAtom = createAtom<InterfaceLists>('production-interface-lists', NOTHING_SEEN);

/** What was seen on the device under test. The same ids on another device are other connectors. */
export function useInterfaceLists(): InterfaceLists {
  const lists = useAtomValue(interfaceListsAtom);
  return lists.sn === useTestedDevice()?.sn ? lists : NOTHING_SEEN;
}

export const setInterfaceList = (name: InterfaceListName, ids: readonly number[]) =>
  interfaceListsAtom.set({ ...interfaceListsAtom.get(), [name]: ids });

/**
 * Empties the lists for a new test of the inputs, or of the outputs. Ids are unique per device only, so another one
 * starts afresh.
 */
export function beginInterfaceLists(sn: string, direction: 'input' | 'output'): void {
  if (interfaceListsAtom.get().sn !== sn) interfaceListsAtom.set({ ...NOTHING_SEEN, sn });
  clearInterfaceIdListsStaggered(direction, setInterfaceList);
}

/** Notes what a connector test shows now. What it has shown stays noted as seen. */
export function noteShown(direction: 'input' | 'output', ids: readonly number[]): void {
  const [now, over] =
    direction === 'input' ? (['inputIds', 'overInputIds'] as const) : (['outputIds', 'overOutputIds'] as const);
  setInterfaceList(now, ids);
  setInterfaceList(over, [...new Set([...interfaceListsAtom.get()[over], ...ids])]);
}
