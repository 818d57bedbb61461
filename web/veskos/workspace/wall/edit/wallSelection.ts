import { useLedScreenStore } from '../../../api/stores/ledScreenStore';
import { isEmptyPlace, toCabinetKey, type WallCabinet, type WallScene } from '../diagram/wallScene';
import type { CabinetIds } from './wallEdits';

/** Gives the ids of these cabinets. Empty places have none. */
export function toCabinetIds(cabinets: readonly WallCabinet[]): CabinetIds {
  const idsBySn = new Map<string, number[]>();
  for (const { sn, cabinetID } of cabinets) {
    if (cabinetID === undefined) continue;
    const ids = idsBySn.get(sn);
    if (ids) ids.push(cabinetID);
    else idsBySn.set(sn, [cabinetID]);
  }
  return idsBySn;
}

/** Chooses exactly these places, cabinets and empty ones alike. */
export function selectOnWall(chosen: readonly WallCabinet[]): void {
  const currentEmptyCabinetIds = chosen.filter(isEmptyPlace).map(({ key }) => key);
  useLedScreenStore.setState({ currentCabinetIdsMap: toCabinetIds(chosen), currentEmptyCabinetIds });
}

export const clearWallSelection = () =>
  useLedScreenStore.setState({
    currentCanvas: new Map(),
    currentCabinetIdsMap: new Map(),
    currentEmptyCabinetIds: [],
    selectNetworkRow: undefined,
  });

/** Gives the keys of all that is chosen, as the diagram marks them. */
export const toSelectedKeys = (ids: ReadonlyMap<string, readonly number[]>, places: readonly string[]) =>
  new Set([...places, ...[...ids].flatMap(([sn, list]) => list.map((id) => toCabinetKey(sn, id)))]);

/** Whether all of these are chosen now. */
export function areSelected(cabinets: readonly WallCabinet[]): boolean {
  const { currentCabinetIdsMap, currentEmptyCabinetIds } = useLedScreenStore.getState();
  const keys = toSelectedKeys(currentCabinetIdsMap, currentEmptyCabinetIds);
  return cabinets.every(({ key }) => keys.has(key));
}

/** Gives what is chosen, in the order in which it was chosen: the arrow keys move only the first of it. */
export const listSelected = (scene: WallScene, selection: ReadonlySet<string>): WallCabinet[] =>
  [...selection].flatMap((key) => scene.find(key) ?? []);
