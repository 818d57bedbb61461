// Joins two areas of the same type into one with twice the keys, and splits them. All functions here change what they
// are given.
import { AreaCombination, ConsoleType } from '../../foundation/enums/deskConfig';
import type { CommandCategory } from '../../foundation/enums/keyArea';
import type { KeyAreaConfig, KeyConfig } from '../../foundation/types/deskConfig';
import type { KeyArea } from '../../foundation/types/deskKeys';
import { assignAreaKeyModes, getSiblingKeyNumbers, pairedAreaId, resetLastKeyMode } from '../keys/paging';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';

/** A key of the area that is to have another type, and that type. */
interface ChangedKey {
  key: number;
  areaType: CommandCategory;
}

/** Gives the odd area of a pair another type, and joins it with the next one when that has the same. */
export function joinWithNextArea(
  areas: readonly KeyArea[],
  { areaType }: ChangedKey,
  areaList: KeyAreaConfig[],
  area: KeyAreaConfig,
  areaId: number,
): void {
  area.areaType = areaType;
  const count = area.keyList.length;
  assignAreaKeyModes(area.keyList, areaType);
  const isMini = useConsoleConfigStore.getState().consoleType === ConsoleType.orlanmini;
  const partner = areaId % 2 === 1 && !isMini ? findPartner(areas, areaType, areaList, area, areaId) : undefined;
  if (!partner) return;
  const keyList = assignAreaKeyModes(partner.keyList, areaType, count);
  replacePair(areaList, area, partner, [...resetLastKeyMode(area.keyList, areaType), ...keyList]);
}

/** Gives the even area of a pair another type, and joins it with the one before it when that has the same. */
export function joinWithPreviousArea(
  areas: readonly KeyArea[],
  { areaType }: ChangedKey,
  areaList: KeyAreaConfig[],
  area: KeyAreaConfig,
  areaId: number,
): void {
  area.areaType = areaType;
  const partner = areaId % 2 === 0 ? findPartner(areas, areaType, areaList, area, areaId) : undefined;
  assignAreaKeyModes(area.keyList, areaType, partner ? area.keyList.length : 0);
  if (partner) replacePair(areaList, partner, area, [...resetLastKeyMode(partner.keyList, areaType), ...area.keyList]);
}

/**
 * Finds the other area of the pair, if it shows the same. The panel tells its type, and the configuration has its keys.
 */
function findPartner(
  areas: readonly KeyArea[],
  areaType: CommandCategory,
  areaList: readonly KeyAreaConfig[],
  { areaFixId }: KeyAreaConfig,
  areaId: number,
): KeyAreaConfig | undefined {
  const neighbour = areas.find(({ screenId }) => screenId === pairedAreaId(areaId));
  if (neighbour?.areaType !== areaType) return undefined;
  return areaList.find((one) => one.areaFixId === pairedAreaId(areaFixId));
}

/**
 * Puts one area in the place of two. The odd one keeps its id, by which habits know the objects that they have laid on
 * it.
 */
function replacePair(areaList: KeyAreaConfig[], odd: KeyAreaConfig, even: KeyAreaConfig, keyList: KeyConfig[]): void {
  areaList.splice(areaList.indexOf(odd), 1, { ...odd, keyList, combination: AreaCombination.combination });
  areaList.splice(areaList.indexOf(even), 1);
}

/**
 * Splits a joined area, one half of which gets another type. The changed key tells which half. Gives both areas, and
 * the caller puts them into the configuration.
 */
export function splitCombinedArea(
  area: KeyAreaConfig,
  { key, areaType: newType }: ChangedKey,
  areaId: number,
): [KeyAreaConfig, KeyAreaConfig] {
  const siblings = getSiblingKeyNumbers(key);
  const changed = area.keyList.filter(({ keyCode }) => siblings.includes(keyCode));
  const kept = area.keyList.filter(({ keyCode }) => !siblings.includes(keyCode));
  const { areaType: oldType } = area;
  const isEven = areaId % 2 === 0;

  const [ownType, ownKeys, otherType, otherKeys] = isEven
    ? [oldType, kept, newType, changed]
    : [newType, changed, oldType, kept];
  Object.assign(area, {
    areaType: ownType,
    keyList: assignAreaKeyModes(ownKeys, ownType),
    combination: AreaCombination.non_combination,
  });
  const other = {
    areaFixId: pairedAreaId(area.areaFixId),
    areaType: otherType,
    keyList: assignAreaKeyModes(otherKeys, otherType),
    combination: AreaCombination.non_combination,
  };
  return [area, other];
}
