import { type BenchSession, useBenchSession } from '../runner/benchSession';
import { clearInterfaceIdListsStaggered, type InterfaceListName } from './interfaceTools';

/**
 * What the interface tests have got to. `inputIds` and `outputIds` are what the picture goes through now, the other two
 * what was seen before. They outlive their test, so that the operator finds out which connectors are left.
 */
export const readInterfaceLists = (): BenchSession['connectors'] => useBenchSession.getState().connectors;
export const useInterfaceLists = () => useBenchSession(({ connectors }) => connectors);

export const setInterfaceList = (name: InterfaceListName, ids: readonly number[]) =>
  useBenchSession.setState({ connectors: { ...readInterfaceLists(), [name]: ids } });

/** Empties the lists for a new test of the inputs, or of the outputs. */
export const beginInterfaceLists = (direction: 'input' | 'output') =>
  clearInterfaceIdListsStaggered(direction, setInterfaceList);

/** Notes what a connector test shows now. What it has shown stays noted as seen. */
export function noteShown(direction: 'input' | 'output', ids: readonly number[]): void {
  const [now, over] =
    direction === 'input' ? (['inputIds', 'overInputIds'] as const) : (['outputIds', 'overOutputIds'] as const);
  setInterfaceList(now, ids);
  setInterfaceList(over, [...new Set([...readInterfaceLists()[over], ...ids])]);
}
