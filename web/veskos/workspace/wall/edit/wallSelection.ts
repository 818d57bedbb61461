import { useLedScreenStore } from '../../../api/stores/ledScreenStore';
import { isEmptyPlace, toCabinetKey, type WallCabinet } from '../diagram/wallScene';

/** Chooses exactly these, cabinets and empty places alike. */
export function selectOnWall(chosen: readonly WallCabinet[]): void {
  const currentCabinetIdsMap = new Map<string, number[]>();
  for (const { sn, cabinetID } of chosen) {
    if (cabinetID === undefined) continue;
    const ids = currentCabinetIdsMap.get(sn);
    if (ids) ids.push(cabinetID);
    else currentCabinetIdsMap.set(sn, [cabinetID]);
  }
  const currentEmptyCabinetIds = chosen.filter(isEmptyPlace).map(({ key }) => key);
  useLedScreenStore.setState({ currentCabinetIdsMap, currentEmptyCabinetIds });
}

export const clearWallSelection = () =>
  useLedScreenStore.setState({
    currentCanvas: new Map(),
    currentCabinetIdsMap: new Map(),
    currentEmptyCabinetIds: [],
    selectNetworkRow: undefined,
  });

/** The keys of all that is chosen, as the diagram marks them. */
export const toSelectedKeys = (ids: ReadonlyMap<string, readonly number[]>, places: readonly string[]) =>
  new Set([...places, ...[...ids].flatMap(([sn, list]) => list.map((id) => toCabinetKey(sn, id)))]);
