import { isEqual } from '../../../common/isEqual';
import { deviceManager } from '../../device/core/DeviceManager';
import type { ReportCause } from '../../device/reports/NewestValues';
import { deviceReportBus, findReportUnderWay } from '../../device/reports/reportBus';
import { noteOthersHolds } from '../../device/screenRules/othersHolds';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceLayerList, readDeviceScreenList } from '../../foundation/stores/readDeviceSections';
import type { LayerRecord } from '../../foundation/types/layer';
import { stopAll } from '../../foundation/utils/stopAll';
import { noteChangeBegin } from '../../layers/actions/changeBegins';
import { hasUnfinishedEdits } from '../../layers/actions/editsUnderWay';
import { getPresetListCache } from '../list/presets';
import { othersHoldsAtom } from './holdScreens';
import { toVisible } from './noteLook';
import { devicesOf, findScreens } from './switchTargets';
import { listTurns } from './Turn';

/** So long a press is on its way to a page that is not busy. */
const PRESS_WAY_MS = 50;

/** Whether a change that nobody claims can be the operator's own work, of which a report was lost or says little. */
function mayBeOwn(sn: string): boolean {
  const turns = listTurns().filter(({ guids }) => devicesOf(findScreens(guids)).includes(sn));
  return (hasUnfinishedEdits(sn) || turns.length > 0) && turns.every(({ isOwn }) => isOwn);
}

/** Lists the layers of a device that others do not show in the same way. */
const listOther = (layers: readonly LayerRecord[], others: readonly LayerRecord[], by?: ReportCause['by']) =>
  layers.filter((layer) => {
    const other = others.find(({ layerId }) => layerId === layer.layerId);
    return other !== layer && !(other && isEqual(toVisible(other, by), toVisible(layer, by)));
  });

const listPresets = (sn: string) => getPresetListCache(sn).map(({ guid }) => guid);

/**
 * Notes in which regions somebody else has changed what is to be seen, which screens they have frozen or blacked, and when
 * presets have gone from the list, where others then have their places. Who pressed something before does not know of it.
 * Gives the function that ends it.
 */
export function followForeignChanges(): () => void {
  const last = new Map(deviceManager.getDeviceSNList().map((sn) => [sn, readDeviceLayerList(sn)]));
  const lastPresets = new Map(deviceManager.getDeviceSNList().map((sn) => [sn, listPresets(sn)]));
  const lastScreens = new Map(deviceManager.getDeviceSNList().map((sn) => [sn, readDeviceScreenList(sn)]));
  const note = (before: readonly LayerRecord[], now: readonly LayerRecord[], by?: ReportCause['by']) =>
    noteChangeBegin(
      [...listOther(before, now, by), ...listOther(now, before, by)].map(({ layerIdObj }) => layerIdObj),
      performance.now() - PRESS_WAY_MS,
    );
  return stopAll(
    deviceManager.watchSection(DeviceStoreKey.layerList, (sn) => {
      const [before, now] = [last.get(sn) ?? [], readDeviceLayerList(sn)];
      last.set(sn, now);
      const by = findReportUnderWay()?.by;
      if (by === 'another console' || (by === 'nobody' && !mayBeOwn(sn))) note(before, now, by);
    }),
    deviceManager.watchSection(DeviceStoreKey.screenList, (sn) => {
      const [before, now] = [lastScreens.get(sn) ?? [], readDeviceScreenList(sn)];
      lastScreens.set(sn, now);
      if (findReportUnderWay()?.by === 'another console')
        othersHoldsAtom.set(noteOthersHolds(othersHoldsAtom.get(), before, now));
    }),
    deviceManager.watchSection(DeviceStoreKey.presetList, (sn) => {
      const [before, now] = [lastPresets.get(sn) ?? [], listPresets(sn)];
      lastPresets.set(sn, now);
      const isAnyGone = before.some((guid) => !now.includes(guid));
      if (isAnyGone && findReportUnderWay()?.by !== 'this console')
        noteChangeBegin(['list of presets'], performance.now() - PRESS_WAY_MS);
    }),
    deviceReportBus.on('layers-corrected', ({ sn, shownLayers }) => {
      if (!mayBeOwn(sn)) note(shownLayers, readDeviceLayerList(sn));
    }),
  );
}
