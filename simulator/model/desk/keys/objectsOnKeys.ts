import { ConsoleKeyCode as Key } from '../../../../web/veskos/foundation/enums/desk';
import { ConfigUseState, ConsoleDeviceModel } from '../../../../web/veskos/foundation/enums/deskConfig';
import { CommandCategory } from '../../../../web/veskos/foundation/enums/keyArea';
import { LayerSourceType } from '../../../../web/veskos/foundation/enums/source';
import type { Desk } from '../sections';
import type { KeyMeaning, ObjectKeys, PlacedObject } from './keyMeaning';
import { listLayerKeys, listPresetKeys, listScreenKeys, listSourceKeys } from './objectKeys';
import { findActiveConfig, type PanelKey } from './panel';

const OBJECT_MODES: readonly (Key | undefined)[] = [
  undefined,
  Key.screen,
  Key.layer,
  Key.input,
  Key.preset,
  Key.device,
];

/** The type of source that an area holds alone. An area of inputs holds those of the tab in use. */
const TYPE_OF_AREA: Readonly<Partial<Record<CommandCategory, LayerSourceType>>> = {
  [CommandCategory.screenPgm]: LayerSourceType.PGM,
  [CommandCategory.galleryBkg]: LayerSourceType.BKG,
  [CommandCategory.logo]: LayerSourceType.Logo,
  [CommandCategory.bkg]: LayerSourceType.bkgPicture,
};

/** Whether a key stands for whatever lies at its position. All other keys have a function of their own. */
export const isObjectKey = ({ area, entry }: PanelKey) =>
  area.areaType !== CommandCategory.custom && !entry?.isMulKey && OBJECT_MODES.includes(entry?.keyMode);

/** Gives the function that tells what a key with an object means at present. It reads each area's objects once. */
export function createObjectFinder(desk: Desk): (key: PanelKey) => KeyMeaning {
  const areas = new Map<CommandCategory, (position: number) => KeyMeaning>();
  return ({ area: { areaType }, position }) => {
    const find = areas.get(areaType) ?? indexObjects(listObjects(desk, areaType));
    areas.set(areaType, find);
    return find(position);
  };
}

export function listObjects(desk: Desk, areaType: CommandCategory): ObjectKeys {
  const snapshot = desk.businessSnapshot;
  const isSmall = findActiveConfig(desk)?.deviceModel === ConsoleDeviceModel.orlanmini;
  const placed = ({ objects, ...free }: ObjectKeys, isFree: boolean) =>
    isFree ? { objects: placeOnFreeKeys(objects), ...free } : { objects, ...free };
  // A small console places its layers itself, and its screens as long as nobody has laid them out.
  if (areaType === CommandCategory.screen) return placed(listScreenKeys(snapshot), isSmall && usesDefaultHabit(desk));
  if (areaType === CommandCategory.layer) return placed(listLayerKeys(snapshot), isSmall);
  if (areaType === CommandCategory.preset) return listPresetKeys(snapshot);
  const { objects } = listSourceKeys(snapshot);
  const type = TYPE_OF_AREA[areaType];
  const shown = areaType === CommandCategory.input ? objects : objects.filter(({ sourceType }) => sourceType === type);
  return { objects: usesDefaultHabit(desk) ? placeOnFreeKeys(shown) : shown };
}

/** Whether the default habit is in use. Any other habit is laid out by the operator alone. */
const usesDefaultHabit = (desk: Desk) => {
  const configId = findActiveConfig(desk)?.configID;
  return desk.habits.some(
    (habit) => habit.configId === configId && habit.state === ConfigUseState.used && habit.defaultHabit,
  );
};

/** Gives the next free key to each object without one. A console leaves the sources to the desk, in their order. */
function placeOnFreeKeys(objects: readonly PlacedObject[]): PlacedObject[] {
  const taken = new Set(objects.flatMap(({ index = [] }) => index));
  let position = 0;
  return objects.map((object) => {
    if (object.index?.length) return object;
    do position++;
    while (taken.has(position));
    return { ...object, index: [position] };
  });
}

function indexObjects({ objects, freeKeyCommand }: ObjectKeys): (position: number) => KeyMeaning {
  const byPosition = new Map<number, KeyMeaning>();
  for (const { index = [], ...meaning } of objects) {
    for (const position of index) if (!byPosition.has(position)) byPosition.set(position, meaning);
  }
  const free: KeyMeaning = { light: 'off', notes: [], command: freeKeyCommand };
  return (position) => byPosition.get(position) ?? free;
}

/** The last position of an area at which something lies. */
export function findLastPosition(desk: Desk, areaType: CommandCategory): number {
  return Math.max(0, ...listObjects(desk, areaType).objects.flatMap(({ index }) => index ?? []));
}
