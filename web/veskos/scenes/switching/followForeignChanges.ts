import { isEqual } from '../../../common/isEqual';
import { deviceManager } from '../../device/core/DeviceManager';
import { uniqueLayerScreens } from '../../device/layerRules/layersByDevice';
import type { ReportCause } from '../../device/reports/NewestValues';
import { deviceReportBus, findReportUnderWay } from '../../device/reports/reportBus';
import { noteOthersHolds } from '../../device/screenRules/othersHolds';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { ScreenLoadingType } from '../../foundation/enums/screen';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import {
  readDeviceInterfaceList,
  readDeviceLayerList,
  readDeviceLiveBkgSourceList,
  readDeviceScreenList,
} from '../../foundation/stores/readDeviceSections';
import type { LayerRecord } from '../../foundation/types/layer';
import { REACTION_MS } from '../../foundation/utils/readInputTime';
import { stopAll } from '../../foundation/utils/stopAll';
import { noteChangeBegin, noteOthersChange, regionsOf } from '../../layers/actions/changeBegins';
import { isReadingBack } from '../../layers/actions/editRequests';
import { isChangingLiveBkg } from '../../layers/liveBkg/saveLiveBkg';
import { getPresetListCache } from '../list/presets';
import { othersHoldsAtom } from './holdScreens';
import { endMove } from './moveTBar';
import { findCrop, findLiveSources, isExchange, toVisible } from './noteLook';
import { findScreens } from './switchTargets';
import { listTurnsAhead } from './Turn';

type Layers = readonly LayerRecord[];

function isExchangeOn(guid: string, before: Layers, now: Layers): boolean {
  const isOn = ({ layerIdObj }: LayerRecord) => layerIdObj.screenGuid === guid;
  return isExchange(before.filter(isOn), now.filter(isOn));
}

/**
 * Whether the operator's own work can have changed the layers of a device on a screen, also where a report of it was lost
 * or says little. A cut or take only exchanges or copies the looks there. What a load brings is not known here. An edit
 * explains nothing more than what is drawn ahead, reported as one of this console, or read back for it.
 */
function isPerhapsOwn(sn: string, guid: string, before: Layers, now: Layers, by?: ReportCause['by']): boolean {
  // What still waits for its turn has changed nothing.
  const running = listTurnsAhead(findScreens([guid])).filter(({ isOwn, seq }) => !isOwn || seq > 0);
  if (by === 'another console' || (by === 'nobody' && running.some(({ isOwn }) => !isOwn))) return false;
  if (running.some(({ kind }) => kind === ScreenLoadingType.load)) return true;
  return running.length > 0
    ? isExchangeOn(guid, before, now)
    : by === 'this console' || (!findReportUnderWay() && isReadingBack(sn));
}

/** Lists the layers of a device that others do not show in the same way. */
const listOther = (layers: Layers, others: Layers, by?: ReportCause['by']) =>
  layers.filter((layer) => {
    const other = others.find(({ layerId }) => layerId === layer.layerId);
    return other !== layer && !(other && isEqual(toVisible(other, by), toVisible(layer, by)));
  });

const noteRegions = (layers: Layers) => noteOthersChange(layers.map(({ layerIdObj }) => layerIdObj));

/**
 * Notes in which regions of a device others have changed what is to be seen. Where that was a switch, it ends a move of the
 * T-bar.
 */
function noteLayers(sn: string, before: Layers, now: Layers, by?: ReportCause['by']): void {
  const changed = [...listOther(before, now, by), ...listOther(now, before, by)];
  const switched: string[] = [];
  const isWholeList = (findReportUnderWay()?.tag ?? Tag.layerListTag) === Tag.layerListTag;
  for (const guid of uniqueLayerScreens(changed)) {
    if (isPerhapsOwn(sn, guid, before, now, by)) continue;
    const layers = changed.filter(({ layerIdObj }) => layerIdObj.screenGuid === guid);
    noteRegions(layers);
    const isCut = listTurnsAhead(findScreens([guid])).some(
      ({ isOwn, kind }) => !isOwn && kind === ScreenLoadingType.cut,
    );
    // The report of a switch may come late or be lost. An edit of the preview, such as of its background, can look like one,
    // and so can the deletion of the last layer on air. But a switch brings a new list of all layers.
    const isOnAir = layers.some(({ layerIdObj }) => layerIdObj.sceneType === RegionFlag.PGM);
    if (!isCut && !(isOnAir && isWholeList && isExchangeOn(guid, before, now))) continue;
    switched.push(guid);
    // A press that comes before its operator can have seen the cut of others would bring the old look back.
    noteChangeBegin(regionsOf([guid]), performance.now() + REACTION_MS);
  }
  void endMove(switched);
}

/** Whether somebody else has done what a report tells. What a small console does, or a device by itself, has no source. */
const isByOthers = () => ['another console', 'nobody'].includes(findReportUnderWay()?.by ?? '');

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
  return stopAll(
    followList(DeviceStoreKey.layerList, readDeviceLayerList, (sn, before, now) => {
      const { by, tag } = findReportUnderWay() ?? {};
      // Of its own changes to single layers this console knows what they do.
      if (isByOthers() || tag === Tag.layerListTag) noteLayers(sn, before, now, by);
    }),
    followList(DeviceStoreKey.liveBkgSourceList, readDeviceLiveBkgSourceList, (sn, before, now) => {
      const isOther = (layer: LayerRecord) => !isEqual(findLiveSources(layer, before), findLiveSources(layer, now));
      const isForeign = findReportUnderWay()?.by === 'another console';
      const isOwn = ({ source }: LayerRecord) => !isForeign && isChangingLiveBkg(sn, source.general.sourceId);
      noteRegions(readDeviceLayerList(sn).filter((layer) => isOther(layer) && !isOwn(layer)));
    }),
    followList(DeviceStoreKey.interfaceList, readDeviceInterfaceList, (sn, before, now) => {
      // This console makes, names and deletes crops, but never moves one.
      const isMoved = (layer: LayerRecord) => {
        const [old, current] = [before, now].map((inputs) => findCrop(layer, inputs));
        return old && current && !isEqual(old, current);
      };
      noteRegions(readDeviceLayerList(sn).filter(isMoved));
    }),
    followList(DeviceStoreKey.screenList, readDeviceScreenList, (_sn, before, now) => {
      if (isByOthers()) othersHoldsAtom.set(noteOthersHolds(othersHoldsAtom.get(), before, now));
    }),
    followList(DeviceStoreKey.presetList, listPresets, (_sn, before, now) => {
      const report = findReportUnderWay();
      if (report?.by === 'this console' || before.every((guid) => now.includes(guid))) return;
      noteOthersChange(['list of presets']);
      // A reading may also tell what the operator has deleted.
      if (report) noteChangeBegin(['list of presets'], performance.now() + REACTION_MS);
    }),
    deviceReportBus.on('layers-corrected', ({ sn, shownLayers }) =>
      noteLayers(sn, shownLayers, readDeviceLayerList(sn), 'nobody'),
    ),
  );
}
