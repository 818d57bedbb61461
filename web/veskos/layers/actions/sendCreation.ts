import { isEqual } from '../../../common/isEqual';
import { readAnswer } from '../../api/changes/confirmChange';
import type { Body } from '../../api/contract/index';
import { putLayersCreate } from '../../api/endpoints/layers';
import { lasting } from '../../api/stores/terms';
import { putItems } from '../../device/reports/listChanges';
import { readAgain } from '../../device/reports/readReport';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceScreenList } from '../../foundation/stores/readDeviceSections';
import type { LayerRecord } from '../../foundation/types/layer';
import { updateDeviceLayerList } from '../changeLayers';
import { isStillThere } from '../history/replaceLayers';
import { makeLayersOnce, readLayersBack, tellFailure, untilFree } from './editRequests';
import { noteRegion } from './layerRefs';

export type NewLayerEntry = Exclude<Body<'PUT layers/create'>, unknown[]>;

/** Gives the region in which a new layer will lie. */
export function toPlace(sn: string, { layerIdObj: { attachScreenId, sceneType } }: NewLayerEntry) {
  const screenGuid = readDeviceScreenList(sn).find(({ screenId }) => screenId === attachScreenId)?.guid ?? '';
  return { sn, layerIdObj: { screenGuid, sceneType } };
}

/**
 * Asks a device to create layers, and draws those that it has made. They are taken from the reply, so that the next
 * edit finds them even if their report is late. Gives nothing when the device has refused or may never have made them, and
 * no layers when they cannot be told from others any more, because another look has come before the reply or the device
 * was given up.
 */
export async function sendCreation(sn: string, entries: readonly NewLayerEntry[]): Promise<LayerRecord[] | undefined> {
  const isOpen = lasting(sn);
  const places = entries.map((entry) => toPlace(sn, entry));
  const findEnds = places.map(noteRegion);
  const seq = tagSequence.next(DeviceReportTag.createLayerTag);
  const listEnds = () => findEnds.flatMap((findEnd) => findEnd() ?? []);
  const hasEnded = () => listEnds().length > 0;
  let request: ReturnType<typeof putLayersCreate> | undefined;
  function send() {
    if (!hasEnded()) request = putLayersCreate([...entries], { sn, seq });
    return request;
  }
  const what = entries.map(({ layerIdObj, source }) => [layerIdObj, source.general]);
  const { failure, listMade } = await makeLayersOnce(sn, what, entries, send);
  if (failure) {
    tellFailure(sn, failure);
    return undefined;
  }
  const told = request && (await readAnswer(request));
  await untilFree(places);
  if (hasEnded()) {
    // Only the device can tell whether the layers went with the old look or lie in the new one.
    await readLayersBack(sn);
    if (!isOpen()) return [];
  }
  const created = told?.map(({ components: _, ...layer }) => layer) ?? listMade();
  if (hasEnded()) {
    const isOtherLook = listEnds().includes('replaced');
    // Another look may have layers with the same source. Of a device that was given up nobody knows whether one has come,
    // so then the place must be the same too.
    const isAsAsked = ({ window }: LayerRecord) => entries.some((entry) => isEqual(entry.window, window));
    const isOwn = told
      ? created.every((layer) => isStillThere(sn, layer, isOtherLook))
      : !isOtherLook && created.length === entries.length && created.every(isAsAsked);
    if (isOwn) return created;
    // Without a reply nobody knows whether there was ever a layer, and `runLayerEdits` tells what has come between.
    return told ? [] : undefined;
  }
  if (!told) return created;
  updateDeviceLayerList(sn, (layers) => putItems(layers, 'layerId', created));
  // The reply may be late, and somebody may have changed one of the layers since.
  readAgain(sn, DeviceStoreKey.layerList);
  return created;
}
