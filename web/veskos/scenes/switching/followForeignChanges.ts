import { isEqual } from '../../../common/isEqual';
import { deviceManager } from '../../device/core/DeviceManager';
import type { ReportCause } from '../../device/reports/NewestValues';
import { deviceReportBus, findReportUnderWay } from '../../device/reports/reportBus';
import { noteOthersHolds } from '../../device/screenRules/othersHolds';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import {
  readDeviceLayerList,
  readDeviceLiveBkgSourceList,
  readDeviceScreenList,
} from '../../foundation/stores/readDeviceSections';
import type { LayerRecord } from '../../foundation/types/layer';
import { stopAll } from '../../foundation/utils/stopAll';
import { noteChangeBegin } from '../../layers/actions/changeBegins';
import { hasUnfinishedEdits } from '../../layers/actions/editsUnderWay';
import { getPresetListCache } from '../list/presets';
import { othersHoldsAtom } from './holdScreens';
import { findLiveSources, mayBeOwn, toVisible } from './noteLook';
import { findScreens } from './switchTargets';
import { listTurnsAhead } from './Turn';

/** So long a press is on its way to a page that is not busy. */
const PRESS_WAY_MS = 50;

/** Whether what nobody claims to have changed in a layer can be the operator's own work on its screen. */
function isPerhapsOwn(sn: string, { layerIdObj: { screenGuid } }: LayerRecord): boolean {
  const guids = [screenGuid];
  return mayBeOwn(guids, hasUnfinishedEdits(sn, guids) || listTurnsAhead(findScreens(guids)).length > 0);
}

/** Lists the layers of a device that others do not show in the same way. */
const listOther = (layers: readonly LayerRecord[], others: readonly LayerRecord[], by?: ReportCause['by']) =>
  layers.filter((layer) => {
    const other = others.find(({ layerId }) => layerId === layer.layerId);
    return other !== layer && !(other && isEqual(toVisible(other, by), toVisible(layer, by)));
  });

const listPresets = (sn: string) => getPresetListCache(sn).map(({ guid }) => guid);

/** Calls back with a list of a device before and after each change. */
function followList<Item>(
  key: DeviceStoreKey,
  read: (sn: string) => readonly Item[],
  onChange: (sn: string, before: readonly Item[], now: readonly Item[]) => void,
): () => void {
  const last = new Map(deviceManager.getDeviceSNList().map((sn) => [sn, read(sn)]));
  return deviceManager.watchSection(key, (sn) => {
    const [before, now] = [last.get(sn) ?? [], read(sn)];
    last.set(sn, now);
    onChange(sn, before, now);
  });
}

/**
 * Notes in which regions somebody else has changed what is to be seen, which screens they have frozen or blacked, and when
 * presets have gone from the list, where others then have their places. Who pressed something before does not know of it.
 * Gives the function that ends it.
 */
export function followForeignChanges(): () => void {
  const note = (...subjects: Parameters<typeof noteChangeBegin>[0]) =>
    noteChangeBegin(subjects, performance.now() - PRESS_WAY_MS);
  const noteLayers = (layers: readonly LayerRecord[]) => note(...layers.map(({ layerIdObj }) => layerIdObj));
  const isForeign = () => findReportUnderWay()?.by === 'another console';
  return stopAll(
    followList(DeviceStoreKey.layerList, readDeviceLayerList, (sn, before, now) => {
      const by = findReportUnderWay()?.by;
      if (by !== 'another console' && by !== 'nobody') return;
      const changed = [...listOther(before, now, by), ...listOther(now, before, by)];
      noteLayers(changed.filter((layer) => by === 'another console' || !isPerhapsOwn(sn, layer)));
    }),
    followList(DeviceStoreKey.liveBkgSourceList, readDeviceLiveBkgSourceList, (sn, before, now) => {
      const isOther = (layer: LayerRecord) => !isEqual(findLiveSources(layer, before), findLiveSources(layer, now));
      if (isForeign()) noteLayers(readDeviceLayerList(sn).filter(isOther));
    }),
    followList(DeviceStoreKey.screenList, readDeviceScreenList, (_sn, before, now) => {
      if (isForeign()) othersHoldsAtom.set(noteOthersHolds(othersHoldsAtom.get(), before, now));
    }),
    followList(DeviceStoreKey.presetList, listPresets, (_sn, before, now) => {
      const isAnyGone = before.some((guid) => !now.includes(guid));
      if (isAnyGone && findReportUnderWay()?.by !== 'this console') note('list of presets');
    }),
    deviceReportBus.on('layers-corrected', ({ sn, shownLayers }) => {
      const now = readDeviceLayerList(sn);
      const changed = [...listOther(shownLayers, now), ...listOther(now, shownLayers)];
      noteLayers(changed.filter((layer) => !isPerhapsOwn(sn, layer)));
    }),
  );
}
