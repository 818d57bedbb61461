// Tells of interlaced sources in live backgrounds. Devices refuse them, but a source may become interlaced later.
import { isEqual } from '../../../common/isEqual';
import { withOriginSignal } from '../../device/connectors/withOriginSignal';
import { deviceManager } from '../../device/core/DeviceManager';
import { isBackgroundLayer } from '../../device/layerRules/layerLookup';
import { findSourceInterface } from '../../device/sources/findSourceInterface';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import { InterlaceMode } from '../../foundation/enums/timing';
import { businessLogger } from '../../foundation/logging/logger';
import { AlertMessageKey, toLivingMessage, useAlertStore } from '../../foundation/stores/alerts';
import { eachAfterBatch } from '../../foundation/stores/changeBatch';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import {
  readDeviceInterfaceList,
  readDeviceLayerList,
  readDeviceLiveBkgSourceList,
} from '../../foundation/stores/readDeviceSections';
import { watchFields } from '../../foundation/stores/storeFields';
import type { LiveBkgItem } from '../../foundation/types/source';
import { stopAll } from '../../foundation/utils/stopAll';
import { readScreen, useScreenStore } from '../../screens/stores/screenStore';

/** True for an input, or a part of one, whose signal is interlaced and is not made progressive. */
export function isInterlacedSourceUnsupported(sn: string, type: LayerSourceType, id: number): boolean {
  if (type !== LayerSourceType.input && type !== LayerSourceType.crop) return false;
  const input = findSourceInterface(id, type, readDeviceInterfaceList(sn));
  if (!input) return false;
  const { removeInterlace, actualThumbTiming: timing } = withOriginSignal(input);
  const hasSignal = Boolean(timing?.width && timing.height && timing.frame);
  return removeInterlace?.enable !== OnOff.on && hasSignal && timing.interlaced === InterlaceMode.Interlaced;
}

export const hasInterlacedLiveBkgSource = ({ sourceList }: Pick<LiveBkgItem, 'sourceList'>, sn: string) =>
  sourceList.some(({ type, id }) => isInterlacedSourceUnsupported(sn, type, id));

/** Lists the screens whose backgrounds show an interlaced source of this device. */
function listAffectedScreens(sn: string): string[] {
  const items = readDeviceLiveBkgSourceList(sn);
  if (items.length === 0) return [];
  const guids = readDeviceLayerList(sn).flatMap((layer) => {
    const { enable, source, layerIdObj } = layer;
    const { sourceId, sourceType } = source.general;
    if (!isBackgroundLayer(layer) || enable !== OnOff.on || sourceType !== LayerSourceType.liveBKG) return [];
    const item = items.find(({ id, screenGuid }) => id === sourceId && screenGuid === layerIdObj.screenGuid);
    return item && hasInterlacedLiveBkgSource(item, sn) ? layerIdObj.screenGuid : [];
  });
  return [...new Set(guids)];
}

const msgKey = AlertMessageKey.liveBKGInterlacedSourceAlert;
const toAlert = (guid: string) => ({ id: `${msgKey}_${guid}`, msgKey });

/**
 * Keeps one alert for each screen whose background shows an interlaced source, on every page. Gives the function that
 * ends this.
 */
export function followInterlacedLiveBkgs(): () => void {
  const affected = new Map<string, readonly string[]>();
  let alerted: readonly string[] = [];

  function check(sn: string): void {
    const guids = listAffectedScreens(sn);
    if (isEqual(guids, affected.get(sn) ?? [])) return;
    affected.set(sn, guids);
    showAlerts([...new Set([...affected.values()].flat())]);
  }

  function showAlerts(guids: readonly string[]): void {
    for (const guid of guids) if (!alerted.includes(guid)) logAlert(guid, writeAlert(guid));
    for (const guid of alerted) {
      if (guids.includes(guid)) continue;
      useAlertStore.getState().spliceAlertList(toAlert(guid));
      businessLogger.info('移除 LiveBKG 隔行源提示');
    }
    alerted = guids;
  }

  const checkLater = eachAfterBatch(check);
  return stopAll(
    ...[Key.layerList, Key.liveBkgSourceList].map((key) => deviceManager.watchSection(key, checkLater)),
    // Other devices may share this one's inputs.
    deviceManager.watchSection(Key.interfaceList, () => deviceManager.getDeviceSNList().forEach(checkLater)),
    // The layers may be known before the name of their screen.
    watchFields(useScreenStore, ['allScreen'], () => alerted.forEach(writeAlert)),
    () => showAlerts([]),
  );
}

/** Adds the alert or corrects its text, and gives the name that it has for the screen. */
function writeAlert(guid: string): string {
  const alert = toAlert(guid);
  const screenName = readScreen(guid)?.name ?? guid;
  const message = toLivingMessage((formatMessage) =>
    formatMessage({ id: 'livebkg-interlaced-not-supported-global' }, { screenName }),
  );
  const { updataAlertList, removeAlertList } = useAlertStore.getState();
  const onClose = () => removeAlertList(alert);
  updataAlertList({ ...alert, data: { ...message, type: 'warning', onClose } });
  return screenName;
}

const logAlert = (screenGuid: string, screenName: string) =>
  businessLogger.warn(`检测到屏幕包含隔行源的 LiveBKG 图层: screenGuid=${screenGuid}, screenName=${screenName}`);
