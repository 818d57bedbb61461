import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { useProjectDeviceStore } from '../../api/stores/projectDevices';
import { deviceReportBus } from '../../device/reports/reportBus';
import { ConsoleType } from '../../foundation/enums/deskConfig';
import { ConsoleModelTag } from '../../foundation/enums/messages';
import { ScreenType } from '../../foundation/enums/screen';
import type { LayerSourceTabLabel } from '../../foundation/enums/source';
import { logger } from '../../foundation/logging/logger';
import { SWITCHER_MODELS } from '../../foundation/tables/modelLists';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { loadDeviceInputList, loadInputSourceMap } from '../areas/loadSourceItems';
import { toDeviceKeyItems, toPresetKeyItems, toScreenKeyItems } from '../keys/businessItems';
import { readSmallConsoles } from '../mirror/mirrorDevices';
import { readWorkerPresets } from '../mirror/mirrorPresets';
import { takeChangedFields } from '../mirror/sendChanges';
import { useBizModelStore } from '../stores/bizModelStore';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { EMPTY_BUSINESS_LISTS, readModelByTag } from '../stores/modelTags';
import { listPanelScreens } from './readPanel';

/** The device whose sources of every kind are listed. Without a choice it is the first one. @owner stores */
let sourceMapSn: string | undefined;

export const getSourceMapSn = () => sourceMapSn;

/** Lists all objects anew. A project without a switcher has nothing for the keys. */
export async function pushFullBusinessData(): Promise<void> {
  const { deviceList } = useDeviceListStore.getState();
  const snList = deviceList.map(({ sn }) => sn);
  if (!hasSwitcher()) {
    useBizModelStore.setState(EMPTY_BUSINESS_LISTS);
    pushLists();
    return;
  }
  const { selectDeviceSn, setSelectDeviceSn } = useConsoleConfigStore.getState();
  if (selectDeviceSn && !snList.includes(selectDeviceSn)) setSelectDeviceSn(snList[0]);

  pushLists();
  deviceReportBus.emit('project-devices', useProjectDeviceStore.getState().project ? snList : []);
  await Promise.all([
    reloadSelectedInputs(),
    refreshInputSourceMap(snList.find((sn) => sn === sourceMapSn) ?? snList[0]),
  ]);
}

const hasSwitcher = () =>
  useDeviceListStore.getState().deviceList.some(({ modelId }) => SWITCHER_MODELS.includes(modelId));

/**
 * Lists the objects of which every device has a part. Sources are listed for one device at a time. Small consoles are
 * listed for every project, as they can also be laid out without a switcher.
 */
export function pushLists(): void {
  const { project } = useProjectDeviceStore.getState();
  const { minis, features } = readSmallConsoles();
  const isListed = project && hasSwitcher();
  const data = {
    [ConsoleModelTag.deviceTag]: isListed ? toDeviceKeyItems(useDeviceListStore.getState().deviceList) : [],
    [ConsoleModelTag.screenTag]: isListed ? toScreenKeyItems(listPanelScreens().filter(hasKeys)) : [],
    [ConsoleModelTag.presetTag]: isListed ? toPresetKeyItems(readWorkerPresets().sort(bySerial)) : [],
    [ConsoleModelTag.engineCommonDataTag]: project && { identify: project.identify, name: project.name },
    [ConsoleModelTag.miniDeviceListTag]: minis.map(({ sn, ip, port, protocol, deviceName, modelId }) => ({
      sn,
      ip,
      port,
      protocol,
      deviceName,
      modelId,
    })),
    [ConsoleModelTag.miniFeatureXmlMapTag]: features,
  };
  const changed = takeChangedFields<object>(readModelByTag(useBizModelStore.getState()), data);
  if (changed) useBizModelStore.getState().setter({ tag: ConsoleModelTag.fullDataTag, data: changed });
}

/** Whether a screen has keys. No key chooses a multiviewer. */
const hasKeys = ({ type }: ScreenRecord) => type !== ScreenType.MVR;

const bySerial = (a: { serial: number }, b: { serial: number }) => a.serial - b.serial;

export async function reloadSelectedInputs(): Promise<void> {
  const { selectDeviceSn, currentAttrIndex } = useConsoleConfigStore.getState();
  if (selectDeviceSn) await loadDeviceInputList(selectDeviceSn, currentAttrIndex);
}

/** Lists the sources of another device, or another kind of them. The small console lists all kinds at once. */
export function changeInputDevice(
  sn: string,
  kinds: LayerSourceTabLabel | readonly LayerSourceTabLabel[],
  consoleType: string | undefined,
): Promise<void> {
  if (consoleType === ConsoleType.orlanmini) void refreshInputSourceMap(sn);
  return loadDeviceInputList(sn, kinds);
}

/** Lists the sources of every kind of this device, also for a small console that works it. */
export async function refreshInputSourceMap(sn: string | undefined): Promise<void> {
  if (!sn) return;
  // The old list goes at once, so that the sources of another device are not taken for those of this one.
  if (sn !== sourceMapSn) useBizModelStore.setState({ inputSourceMapModel: EMPTY_BUSINESS_LISTS.inputSourceMapModel });
  sourceMapSn = sn;
  try {
    await loadInputSourceMap(sn);
  } catch (error) {
    // When a device has gone offline, the sources that are listed stay.
    logger.info('[desk] 加载设备输入源失败', sn, error);
  }
}
