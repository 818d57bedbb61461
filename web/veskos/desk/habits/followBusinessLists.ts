// Lists the project's objects with the keys on which the chosen habit lays them, and says whose sources are among them.
import { isEqual, keepIfEqual } from '../../../common/isEqual';
import { OrlanMiniControlModel } from '../../api/stores/miniControlStore';
import { deviceReportBus } from '../../device/reports/reportBus';
import { listSourceTabs } from '../../device/sources/sourceTabs';
import { ConsoleType } from '../../foundation/enums/deskConfig';
import { DeviceSort } from '../../foundation/enums/device';
import { CommandCategory } from '../../foundation/enums/keyArea';
import { VirtualConsoleTag } from '../../foundation/enums/messages';
import { LayerSourceTabLabel as Tab } from '../../foundation/enums/source';
import { watchFields, writeChangedFields } from '../../foundation/stores/storeFields';
import { stopAll } from '../../foundation/utils/stopAll';
import { AREA_OF_SOURCE_TAB } from '../../sync/payload/additionInfos';
import { areaItemsOf, attachKeyPositions, smallDeviceCapabilities } from '../areas/bindableItems';
import { MINI_SOURCE_KIND_DETAIL_TYPES, SOURCE_KIND_DETAIL_TYPES } from '../constants';
import { askForSourceMap, askForSources, isDeskWindow } from '../keyboard/switchSources';
import { type DeviceKeyItem, filterKeyPositions } from '../keys/businessItems';
import { useBizModelStore } from '../stores/bizModelStore';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { CustomConfigStore } from '../stores/customConfigStore';
import type { BusinessItem, BusinessLists } from '../stores/modelTags';
import { crossWindowMessenger, listenToVesko } from '../windows/windowMessengers';

const isMini = () => useConsoleConfigStore.getState().consoleType === ConsoleType.orlanmini;

/** Gives the area of the keys that show this kind of sources. Only a small desk has one for each kind. */
export const getSourceArea = (tab: Tab): CommandCategory =>
  (isMini() ? AREA_OF_SOURCE_TAB[tab] : undefined) ?? CommandCategory.input;

/** Lists what the chosen habit has on the keys of an area. */
export function listAreaBindings(areaType: CommandCategory, tab: Tab, originId: string | undefined) {
  const { keyPositions = [] } = useConsoleConfigStore.getState().selectedHabitConfig ?? {};
  const detailTypes = isMini() ? MINI_SOURCE_KIND_DETAIL_TYPES : SOURCE_KIND_DETAIL_TYPES;
  return filterKeyPositions(areaType, keyPositions, tab, originId, detailTypes);
}

/** Copies objects, with the keys that the chosen habit gives them. */
const withKeys = (items: readonly BusinessItem[], areaType: CommandCategory, tab = Tab.InputSource): BusinessItem[] =>
  attachKeyPositions(items, listAreaBindings(areaType, tab, useConsoleConfigStore.getState().selectDeviceSn));

/** Lists the objects anew. A list in which nothing differs stays the same, so that no view draws it again. */
export function refreshBusinessLists(): void {
  const { screenListModel, inputListModel, presetListModel } = useBizModelStore.getState();
  const old = useConsoleConfigStore.getState();
  const tab = isMini() ? Tab.InputSource : old.currentAttrIndex;
  writeChangedFields(useConsoleConfigStore, {
    screenListModel: keepIfEqual(old.screenListModel, withKeys(screenListModel, CommandCategory.screen)),
    inputListModel: keepIfEqual(old.inputListModel, withKeys(inputListModel, CommandCategory.input, tab)),
    presetListModel: keepIfEqual(old.presetListModel, withKeys(presetListModel, CommandCategory.preset)),
    ...(isMini() && { inputSourceMapModel: keepIfEqual(old.inputSourceMapModel, buildMiniSourceMap()) }),
  });
  dropLostPick();
}

/**
 * Drops an object that waits for a key once it is gone. The next new one may get its id, and would come onto the key that
 * is pressed next.
 */
function dropLostPick(): void {
  const { waitBindList } = CustomConfigStore.getState();
  const isThere = (item: (typeof waitBindList)[number]) =>
    !('keyPosition' in item) || areaItemsOf(item.areaType).some(({ id, type }) => id === item.id && type === item.type);
  if (!waitBindList.every(isThere)) CustomConfigStore.setState({ waitBindList: [] });
}

/** Lists the sources of every kind for a small desk. One that has no keys for logos shows them in the gallery. */
function buildMiniSourceMap(): BusinessLists['inputSourceMapModel'] {
  const { inputSourceMapModel: sources } = useBizModelStore.getState();
  const { isSupportLogo } = smallDeviceCapabilities(useConsoleConfigStore.getState().orlanminiSelectedSn);
  const gallery = [...(sources[Tab.Gallery] ?? []), ...(isSupportLogo ? [] : (sources[Tab.LogoPicture] ?? []))];
  const lists = { ...sources, [Tab.Gallery]: gallery };
  const kinds = [Tab.InputSource, Tab.Gallery, Tab.Screen, Tab.Bkg, Tab.LogoPicture] as const;
  return Object.fromEntries(kinds.map((tab) => [tab, withKeys(lists[tab] ?? [], CommandCategory.input, tab)]));
}

/** Has the sources of this device listed. A small desk also works it from now on. */
export function selectSwitcher(sn: string): void {
  const { deviceListModel } = useBizModelStore.getState();
  const { setSelectDeviceSn, currentAttrIndex, orlanminiSelectedSn } = useConsoleConfigStore.getState();
  const isListed = deviceListModel.some(({ id }) => id === sn);
  if (isListed) setSelectDeviceSn(sn);
  if (isListed || isDeskWindow()) askForSources(VirtualConsoleTag.changeDeviceTag, sn, currentAttrIndex);
  if (!isDeskWindow() || !isMini() || !orlanminiSelectedSn) return;
  void crossWindowMessenger.sendMessageToVesko({
    tag: VirtualConsoleTag.orlanminiDataChangeTag,
    data: { consoleType: ConsoleType.orlanmini, miniSn: orlanminiSelectedSn, switcherSn: sn },
  });
}

const listDevices = () => useBizModelStore.getState().deviceListModel as readonly DeviceKeyItem[];

/** Gives the switcher that the chosen small console works. Its keys do nothing with the objects of another one. */
function findMiniSwitcher(): string | undefined {
  const { orlanminiSelectedSn = '' } = useConsoleConfigStore.getState();
  const { miniBindingConfigMap } = OrlanMiniControlModel.getState();
  return isMini() ? miniBindingConfigMap[orlanminiSelectedSn]?.switcherBinding?.deviceSn : undefined;
}

/** Sees to it that a device is chosen whose sources are listed, while the project has a switcher. */
function chooseSwitcher(): void {
  const devices = listDevices();
  const { selectDeviceSn } = useConsoleConfigStore.getState();
  if (!devices.some(({ sort }) => sort === DeviceSort.videoSwitch)) return;
  const isListed = (sn: string | undefined) => devices.some(({ id }) => id === sn);
  const next = [findMiniSwitcher(), selectDeviceSn, devices[0]?.id].find(isListed);
  if (next && next !== selectDeviceSn) selectSwitcher(next);
}

/** Lists the kinds of sources of the device whose sources are listed. Without a choice that is the first one. */
export function refreshSignalTypeList(devices = listDevices()): void {
  const { signalTypeList, selectDeviceSn } = useConsoleConfigStore.getState();
  const device = devices.find(({ id }) => id === selectDeviceSn) ?? devices[0];
  if (!device?.id) return;
  const next = listSourceTabs({ sn: device.id, modelId: device.modelId });
  writeChangedFields(useConsoleConfigStore, { signalTypeList: keepIfEqual(signalTypeList, next) });
}

/** Keeps all lists of this file current. Gives the function that ends it. */
export function followBusinessLists(): () => void {
  const getProject = () => useBizModelStore.getState().engineData?.identify;
  let project = getProject();
  let devices = listDevices();

  function followProject(): void {
    if (getProject() !== project && project) {
      useConsoleConfigStore.setState({ selectDeviceSn: undefined });
      CustomConfigStore.setState({ waitBindList: [] });
    }
    project = getProject();
    if (!isEqual(listDevices(), devices)) refreshSignalTypeList();
    devices = listDevices();
    chooseSwitcher();
  }
  /** Asks for the sources again, as a main page that has been reloaded no longer knows whose are wanted here. */
  function askAgain(): void {
    const { selectDeviceSn } = useConsoleConfigStore.getState();
    if (!selectDeviceSn) return;
    selectSwitcher(selectDeviceSn);
    askForSourceMap(selectDeviceSn);
  }

  /**
   * Follows the choice of the device. The page may also make it by itself, for the switcher that a small console works.
   */
  function followSwitcher(): void {
    const { selectDeviceSn } = useConsoleConfigStore.getState();
    refreshSignalTypeList();
    if (isMini() && selectDeviceSn) askForSourceMap(selectDeviceSn);
  }

  chooseSwitcher();
  followSwitcher();
  refreshBusinessLists();
  const lists = ['screenListModel', 'inputListModel', 'presetListModel', 'inputSourceMapModel'] as const;
  const choices = ['selectedHabitConfig', 'consoleType', 'orlanminiSelectedSn', 'selectDeviceSn'] as const;
  return stopAll(
    watchFields(useBizModelStore, [...lists, 'miniFeatureXmlMap'], refreshBusinessLists),
    watchFields(useConsoleConfigStore, [...choices, 'currentAttrIndex'], refreshBusinessLists),
    watchFields(useBizModelStore, ['engineData', 'deviceListModel'], followProject),
    watchFields(useConsoleConfigStore, ['consoleType', 'orlanminiSelectedSn'], chooseSwitcher),
    watchFields(OrlanMiniControlModel, ['miniBindingConfigMap'], chooseSwitcher),
    watchFields(useBizModelStore, ['xmlCacheVersion'], () => refreshSignalTypeList()),
    watchFields(useConsoleConfigStore, ['selectDeviceSn', 'consoleType'], followSwitcher),
    deviceReportBus.on('device-xml-cache', () => refreshSignalTypeList()),
    listenToVesko({ [VirtualConsoleTag.pcVeskoReload]: askAgain }),
  );
}
