// The objects that the keys of an area can show, and to which project or device a binding of one of them belongs.
import { ConsoleType, KeyBindState } from '../../foundation/enums/deskConfig';
import { CommandCategory } from '../../foundation/enums/keyArea';
import { LayerSourceTabLabel as Tab } from '../../foundation/enums/source';
import { logger } from '../../foundation/logging/logger';
import type { KeyPositionBinding } from '../../foundation/types/deskConfig';
import { AREA_MODEL_KEYS, INPUT_AREA_TYPES, TAB_OF_SOURCE_AREA } from '../constants';
import type { KeyBusinessItem } from '../keys/businessItems';
import { useBizModelStore } from '../stores/bizModelStore';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import type { BusinessLists } from '../stores/modelTags';

type AreaType = CommandCategory | undefined;

/** Gives the switcher for which a small console is being set up, or nothing for every other desk. */
function getMiniSwitcherSn(): string | undefined {
  const { consoleType, selectDeviceSn } = useConsoleConfigStore.getState();
  return consoleType === ConsoleType.orlanmini ? selectDeviceSn || undefined : undefined;
}

/** Gives what a small console can show. Its description lists the kinds of areas that it has. */
export function smallDeviceCapabilities(sn: string | undefined) {
  const { miniFeatureXmlMap } = useBizModelStore.getState();
  const kinds = (sn ? miniFeatureXmlMap[sn] : undefined)?.SupportModules?.Enum.map(({ Value }) => Number(Value)) ?? [];
  return { isSupportLogo: kinds.includes(CommandCategory.logo), isSupportBkg: kinds.includes(CommandCategory.bkg) };
}

/** The sources of a switcher for a small console. One that has no logos shows them in the gallery. */
export function smallConsoleSourceItems(kind: Tab, sn: string): readonly KeyBusinessItem[] {
  const { inputSourceMapModel: sources } = useBizModelStore.getState();
  const { orlanminiSelectedSn } = useConsoleConfigStore.getState();
  const hasLogosToo = kind === Tab.Gallery && !smallDeviceCapabilities(orlanminiSelectedSn).isSupportLogo;
  return [...(sources[kind] ?? []), ...(hasLogosToo ? (sources[Tab.LogoPicture] ?? []) : [])].filter(
    ({ deviceSn }) => deviceSn === sn,
  );
}

/** Copies of the items with the positions on which they lie. */
export const attachKeyPositions = <Item extends KeyBusinessItem>(
  items: readonly Item[],
  positions: readonly KeyPositionBinding[],
): Item[] =>
  items.map((item) => ({
    ...item,
    keyPosition: [...(positions.find((binding) => isBindingOf(binding, item))?.positions ?? [])],
  }));

/** Says whether a binding of an area is that of this object, which lies in the same area. */
export function isBindingOf(binding: KeyPositionBinding, { id, deviceSn, type }: KeyBusinessItem): boolean {
  const { projectId, businessId, businessType, businessDetailType, originId } = binding;
  if (!projectId || businessId !== String(id)) return false;
  if (businessType === CommandCategory.screen || businessType === CommandCategory.preset) return true;
  if (originId !== deviceSn) return false;
  return (
    businessType === CommandCategory.layer || (INPUT_AREA_TYPES.includes(businessType) && businessDetailType === type)
  );
}

/** The objects that can be laid on the keys of an area. */
export const bindableItemsOf = (areaType: AreaType): KeyBusinessItem[] =>
  listAreaItems(areaType, useBizModelStore.getState());

/** The objects of an area, with the positions that they have on the desk. */
export const areaItemsOf = (areaType: AreaType): KeyBusinessItem[] =>
  listAreaItems(areaType, useConsoleConfigStore.getState());

function listAreaItems(areaType: AreaType, lists: BusinessLists): KeyBusinessItem[] {
  const sn = getMiniSwitcherSn();
  if (sn && INPUT_AREA_TYPES.includes(areaType)) return listSourceItems(areaType, lists);
  const key = AREA_MODEL_KEYS[areaType ?? CommandCategory.printing];
  const items = copyItems(key && lists[key]);
  return sn ? items.filter((item) => isOnDevice(item, areaType, sn)) : items;
}

/** The sources of the kind that an area shows, with the positions that they have on the desk. */
export const listSourceItems = (
  areaType: AreaType,
  { inputSourceMapModel }: BusinessLists = useConsoleConfigStore.getState(),
): KeyBusinessItem[] => copyItems(inputSourceMapModel[getTabOfArea(areaType)]);

/** The tab whose sources an area shows. */
export function getTabOfArea(areaType: AreaType): Tab {
  if (areaType === CommandCategory.screenPvw) return Tab.Screen;
  return TAB_OF_SOURCE_AREA[areaType ?? CommandCategory.input] ?? Tab.InputSource;
}

/** Copies objects, because keys use up the positions of those that they are given. */
const copyItems = (items: readonly KeyBusinessItem[] | undefined): KeyBusinessItem[] =>
  (items ?? []).map((item) => ({ ...item, keyPosition: [...(item.keyPosition ?? [])] }));

const isOnDevice = ({ snList, deviceSn }: KeyBusinessItem, areaType: AreaType, sn: string) =>
  Boolean(snList?.includes(sn)) || (areaType === CommandCategory.preset && deviceSn === sn);

/** Says to what a binding belongs: the project or, for what only a device has, that device. */
export function bindingOriginId(areaType: AreaType): string {
  const isOfProject = areaType === CommandCategory.screen || areaType === CommandCategory.preset;
  const switcherSn = getMiniSwitcherSn();
  if (switcherSn && (isOfProject || INPUT_AREA_TYPES.includes(areaType))) return switcherSn;
  if (isOfProject) return String(useBizModelStore.getState().engineData?.identify ?? '');
  return areaType === CommandCategory.input ? (useConsoleConfigStore.getState().selectDeviceSn ?? '') : '';
}

interface BindingRange {
  min: number;
  max: number;
  boundLength: number | undefined;
  list: readonly KeyBusinessItem[] | undefined;
}

/**
 * Lists what can be laid on the keys of an area all at once. The list is empty for an area whose objects are not
 * listed.
 */
export function getAreaBindingRange(
  area: CommandCategory | readonly [CommandCategory, Tab],
  label: string,
): BindingRange | Record<string, never> {
  logger.info(`${label} 批量绑定sn`);
  const [areaType, kind = Tab.InputSource] = typeof area === 'number' ? [area] : area;
  const key = AREA_MODEL_KEYS[areaType];
  if (!key) return {};

  const lists = useBizModelStore.getState();
  const sn = getMiniSwitcherSn();
  const list =
    areaType === CommandCategory.input
      ? sn
        ? smallConsoleSourceItems(kind, sn)
        : lists.inputSourceMapModel[kind]
      : lists[key].filter((item) => !sn || isOnDevice(item, areaType, sn));
  const boundLength = list?.filter(({ state }) => state === KeyBindState.bind).length;
  return { min: 1, max: list?.length ?? 1, boundLength, list };
}
