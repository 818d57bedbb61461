// The sources of a device as objects for keys. They come from the same lists as what the desk itself shows.

import { keepIfEqual } from '../../../common/isEqual';
import { newestOnly } from '../../../common/newestOnly';
import { deviceManager } from '../../device/core/DeviceManager';
import { ConsoleModelTag } from '../../foundation/enums/messages';
import { ScreenType } from '../../foundation/enums/screen';
import { LayerSourceTabLabel as Tab } from '../../foundation/enums/source';
import { logger } from '../../foundation/logging/logger';
import { readDeviceBaseInfo, readDeviceXml } from '../../foundation/stores/readDeviceSections';
import { writeChangedFields } from '../../foundation/stores/storeFields';
import type { PanelInputRecord } from '../../foundation/types/businessSnapshot';
import { useEditorStore } from '../../layers/layerEditorStore';
import { toProgrammeSources } from '../../sync/payload/programmeSources';
import { hasMultiviewerConnector, listTabSources } from '../feeders/panelSources';
import { readPanelScreens } from '../feeders/readPanel';
import { type KeyBusinessItem, toInputKeyItems } from '../keys/businessItems';
import { useBizModelStore } from '../stores/bizModelStore';

const KINDS = [Tab.InputSource, Tab.Gallery, Tab.Screen, Tab.Bkg, Tab.LogoPicture] as const;

type InputSourceMap = Record<(typeof KINDS)[number], KeyBusinessItem[]>;

/** Loads the sources of one kind. Fails when the device's data cannot be loaded. */
export async function loadSourceItems(sn: string | undefined, kind: Tab): Promise<KeyBusinessItem[]> {
  if (!sn) return [];
  const known = KINDS.find((one) => one === kind) ?? Tab.InputSource;
  if (!(await deviceManager.requestDeviceDataLoad(sn))) throw new Error(`The sources of ${sn} cannot be loaded.`);
  return toInputKeyItems(listSources(sn, known), known);
}

/** Loads the sources of several kinds, in the order of the kinds. */
export async function loadSourceItemsOfKinds(sn: string | undefined, kinds: Tab | readonly Tab[]) {
  const items: KeyBusinessItem[] = [];
  for (const kind of [kinds].flat()) items.push(...(await loadSourceItems(sn, kind)));
  return items;
}

function listSources(sn: string, kind: Tab): PanelInputRecord[] {
  const device = readDeviceBaseInfo(sn);
  if (!device) return [];
  if (kind !== Tab.Screen) return listTabSources(device, kind);
  const screens = readPanelScreens();
  const { activatedScreen } = useEditorStore.getState();
  const active = screens.find(({ guid }) => guid === activatedScreen?.guid);
  return toProgrammeSources(screens, active?.type ?? ScreenType.normal, {
    sn,
    modelId: device.modelId,
    description: readDeviceXml(sn),
    isMvrInterfaceChosen: hasMultiviewerConnector(sn),
  });
}

const mapLoads = newestOnly();

/** Loads the sources of all kinds, and lists them for the desk's pages. */
export async function loadInputSourceMap(sn: string): Promise<InputSourceMap> {
  const isNewest = mapLoads.begin();
  const lists = await Promise.all(KINDS.map((kind) => loadSourceItems(sn, kind)));
  const map = Object.fromEntries(KINDS.map((kind, at) => [kind, lists[at]])) as InputSourceMap;
  // Another device may have been chosen since, whose sources are loaded later.
  if (isNewest()) {
    const { inputSourceMapModel: old } = useBizModelStore.getState();
    writeChangedFields(useBizModelStore, { inputSourceMapModel: keepIfEqual(old, map) });
  }
  return map;
}

const listLoads = newestOnly();

/**
 * Lists the sources of a device for the desk's pages. The list of another device goes at once: a source of it that is
 * laid on a key meanwhile would count as the one with the same id here. While the device is offline those that are
 * listed stay, as their keys would pass for free ones.
 */
export async function loadDeviceInputList(sn: string, kinds: Tab | readonly Tab[]): Promise<void> {
  const isNewest = listLoads.begin();
  const { inputListModel: listed, setter } = useBizModelStore.getState();
  if (listed.some(({ deviceSn }) => deviceSn !== sn)) setter({ tag: ConsoleModelTag.inputTag, data: [] });
  const data = await loadSourceItemsOfKinds(sn, kinds).catch((error) => {
    logger.warn('[desk] 加载设备输入源失败', sn, error);
    const { inputListModel } = useBizModelStore.getState();
    return inputListModel.filter(
      ({ deviceSn, signalType }) => deviceSn === sn && signalType && [kinds].flat().includes(signalType),
    );
  });
  if (isNewest()) setter({ tag: ConsoleModelTag.inputTag, data });
}
