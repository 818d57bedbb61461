import { ConsoleKeyCode as Key } from '../../../../web/veskos/foundation/enums/desk';
import { CommandCategory } from '../../../../web/veskos/foundation/enums/keyArea';
import { LayerSourceType } from '../../../../web/veskos/foundation/enums/source';
import type { Desk } from '../sections';
import type { KeyMeaning, ObjectKeys } from './keyMeaning';
import { listLayerKeys, listPresetKeys, listScreenKeys, listSourceKeys } from './objectKeys';
import type { PanelKey } from './panel';

type Snapshot = Desk['businessSnapshot'];

const OBJECT_MODES: readonly (Key | undefined)[] = [
  undefined,
  Key.screen,
  Key.layer,
  Key.input,
  Key.preset,
  Key.device,
];

/** An area of one of these holds sources of this type alone. One of inputs holds those of the tab in use. */
const TYPE_OF_AREA: Readonly<Partial<Record<CommandCategory, LayerSourceType>>> = {
  [CommandCategory.screenPgm]: LayerSourceType.PGM,
  [CommandCategory.galleryBkg]: LayerSourceType.BKG,
  [CommandCategory.logo]: LayerSourceType.Logo,
  [CommandCategory.bkg]: LayerSourceType.bkgPicture,
};

/** The key stands for whatever lies at its position. All other keys have a function of their own. */
export const isObjectKey = ({ area, entry }: PanelKey) =>
  area.areaType !== CommandCategory.custom && !entry?.isMulKey && OBJECT_MODES.includes(entry?.keyMode);

/** Gives the function that tells what a key of objects means at present. It reads each area's objects once. */
export function createObjectFinder({ businessSnapshot }: Desk): (key: PanelKey) => KeyMeaning {
  const areas = new Map<CommandCategory, (position: number) => KeyMeaning>();
  return ({ area: { areaType }, position }) => {
    const find = areas.get(areaType) ?? indexObjects(listObjects(businessSnapshot, areaType));
    areas.set(areaType, find);
    return find(position);
  };
}

function listObjects(snapshot: Snapshot, areaType: CommandCategory): ObjectKeys {
  if (areaType === CommandCategory.screen) return listScreenKeys(snapshot);
  if (areaType === CommandCategory.layer) return listLayerKeys(snapshot);
  if (areaType === CommandCategory.preset) return listPresetKeys(snapshot);
  if (areaType === CommandCategory.input) return listSourceKeys(snapshot);
  const type = TYPE_OF_AREA[areaType];
  return { objects: listSourceKeys(snapshot).objects.filter(({ sourceType }) => sourceType === type) };
}

function indexObjects({ objects, freeKeyCommand }: ObjectKeys): (position: number) => KeyMeaning {
  const byPosition = new Map<number, KeyMeaning>();
  for (const { index = [], ...meaning } of objects) {
    for (const position of index) if (!byPosition.has(position)) byPosition.set(position, meaning);
  }
  const free: KeyMeaning = { light: 'off', notes: [], command: freeKeyCommand };
  return (position) => byPosition.get(position) ?? free;
}

/** The last position of an area that holds something. */
export function findLastPosition({ businessSnapshot }: Desk, areaType: CommandCategory): number {
  return Math.max(0, ...listObjects(businessSnapshot, areaType).objects.flatMap(({ index }) => index ?? []));
}
