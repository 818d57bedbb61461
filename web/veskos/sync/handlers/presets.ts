import { getDeleteIdentifiers, isDeletedBy } from '../../device/presets/presetList';
import { CommandCategory } from '../../foundation/enums/keyArea';
import type { KeyPositionBinding } from '../../foundation/types/deskConfig';
import type { DataChangeManager } from '../DataChangeManager';
import { replaceHabitBindings } from '../keyBindings/changeHabit';
import type { PresetShare } from '../payload/presetRecords';
import type { Reporter } from './reporter';

type SignedShare = PresetShare & { sn?: string };

/** A preset of the project, with the share of each device that holds it. */
export type ListedPreset = SignedShare & { sceneInfoList?: readonly SignedShare[] };

export function syncPresetsFromSceneList(manager: DataChangeManager, presets: readonly ListedPreset[]): void {
  manager.state.presets = groupByDevice(presets, manager.state.projectSnList);
  manager.startDataChange();
}

/** Lists what each device holds of the presets, in the order of the project's devices. */
export function groupByDevice(presets: readonly ListedPreset[], snList: readonly string[]): Map<string, PresetShare[]> {
  const byDevice = new Map<string, PresetShare[]>();
  for (const preset of presets) {
    for (const share of preset.sceneInfoList?.length ? preset.sceneInfoList : [preset]) {
      const sn = share.sn || preset.sn;
      if (sn) byDevice.set(sn, [...(byDevice.get(sn) ?? []), share]);
    }
  }
  // A preset has the name that the first of its devices in the project gives it.
  return new Map([...byDevice].sort(([a], [b]) => snList.indexOf(a) - snList.indexOf(b)));
}

export function sceneSortTag(manager: DataChangeManager, { storList = [] }: { storList?: readonly number[] }): void {
  manager.state.sceneListSort = storList;
  manager.startDataChange();
}

/** The operator has saved a preset onto a key. */
export function appendSceneBindDataTag(manager: DataChangeManager, binding: KeyPositionBinding): void {
  replaceHabitBindings(manager, [binding]);
  manager.startDataChange();
}

/** Takes a new preset, also of a device that had none so far and is therefore missing in the page's lists. */
export function sceneCreateTag(manager: DataChangeManager, preset: PresetShare, { sn }: Reporter): void {
  changePresets(manager, sn, (shares) => [...shares.filter(({ serial }) => serial !== preset.serial), preset]);
}

export function sceneRenameTag(
  manager: DataChangeManager,
  items: readonly Pick<PresetShare, 'guid' | 'name'>[],
  { sn }: Reporter,
): void {
  const names = new Map(items.map(({ guid, name }) => [guid, name]));
  changePresets(manager, sn, (shares) =>
    shares.map((share) => ({ ...share, name: names.get(share.guid) ?? share.name })),
  );
}

/**
 * Takes where a device shows its presets. A share without a region has no screens any more: it is shown nowhere, and
 * must not put out the key of a preset that the other devices show.
 */
export function sceneOnScreenDisplayTag(
  manager: DataChangeManager,
  { list }: { list?: readonly Pick<PresetShare, 'serial' | 'currentRegion'>[] | null },
  { sn }: Reporter,
): void {
  const regions = new Map(list?.map(({ serial, currentRegion }) => [serial, currentRegion]));
  changePresets(manager, sn, (shares) =>
    shares.map((share) =>
      share.currentRegion !== undefined && regions.has(share.serial)
        ? { ...share, currentRegion: regions.get(share.serial) }
        : share,
    ),
  );
}

/** Takes a preset off its key as soon as one device has lost it, because it cannot be loaded whole any more. */
export function sceneDeleteTag(manager: DataChangeManager, body: unknown, { sn }: Reporter): void {
  const { presets } = manager.state;
  const isDeleted = isDeletedBy(getDeleteIdentifiers(body));
  const serials = (presets.get(sn) ?? []).filter(isDeleted).map(({ serial }) => serial);
  if (serials.length === 0) return;
  for (const device of presets.keys()) {
    changePresets(manager, device, (shares) => shares.filter(({ serial }) => !serials.includes(serial)));
  }
  const objects = serials.map((serial) => ({ id: String(serial), originId: manager.projectId }));
  void manager.emptyBizBind(CommandCategory.preset, objects);
}

function changePresets(
  manager: DataChangeManager,
  sn: string,
  change: (shares: readonly PresetShare[]) => readonly PresetShare[],
): void {
  const { presets } = manager.state;
  presets.set(sn, change(presets.get(sn) ?? []));
  manager.startDataChange();
}
