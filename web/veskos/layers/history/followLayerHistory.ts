import { useProjectDeviceStore } from '../../api/stores/projectDevices';
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { deviceManager } from '../../device/core/DeviceManager';
import { isDeviceAcceptedForLoading } from '../../device/project/projectMembers';
import { DEVICE_REPORT_CHANNEL, deviceReportBus, isOwnReport } from '../../device/reports/reportBus';
import { DeviceOnlineState, PROJECT_REPLACING_STATES } from '../../foundation/enums/device';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceLayerList } from '../../foundation/stores/readDeviceSections';
import { watchFields } from '../../foundation/stores/storeFields';
import type { LayerRecord } from '../../foundation/types/layer';
import type { PageReport } from '../../foundation/types/pageReport';
import { stopAll } from '../../foundation/utils/stopAll';
import { endRefs } from '../actions/layerRefs';
import { useEditorStore } from '../layerEditorStore';
import { identifyLayer } from '../lookups/identifyLayer';
import { clearLayerHistory, forgetLayersOf, publishLayerHistory } from './layerHistory';

/**
 * Reports of takes and of loaded presets. After them the ids of a device name other layers, whoever has asked for the
 * change.
 */
const EXCHANGE_TAGS = [Tag.vexhubLayerCutTag, Tag.screenTakeTag, Tag.scenePlayTag];

/**
 * Reports of a new list of layers and of an applied layout, after which the ids may name other layers. Only what others
 * have caused counts: this console knows what its own requests have done.
 */
const LIST_TAGS = [Tag.layerListTag, Tag.screenTemplateTag];

/** Reports of changed and deleted screens. The layers there have moved, or are gone. */
const SCREEN_TAGS = [Tag.screenMosaicTag, Tag.deleteNormalScreenTag];

/** Tells the reports about single layers from others. Their tags differ in the last byte only. */
const isLayerTag = (tag: number) => tag >> 8 === Tag.createLayerTag >> 8;

/**
 * Empties the history when its steps no longer fit the look that is there, for example after an edit from another
 * console. Gives the function that ends this.
 */
export function followLayerHistory(): () => void {
  return stopAll(
    forgetAll,
    followDevicesLosingLayers(),
    watchFields(useEditorStore, ['viewScreenList'], publishLayerHistory),
    deviceReportBus.on(DEVICE_REPORT_CHANNEL, onReport),
    deviceReportBus.on('layers-corrected', onCorrection),
    serviceConnectionAtom.subscribe(({ state }) => state === 'lost' && forgetAll()),
    useProjectDeviceStore.subscribe(({ project }, old) => project?.identify !== old.project?.identify && forgetAll()),
  );
}

/**
 * Forgets the layers of a device that goes offline, since it may come back with another look, and of one whose project a
 * file or a backup replaces.
 */
function followDevicesLosingLayers(): () => void {
  const steady = new Set<string>();
  return deviceManager.watchSection(DeviceStoreKey.baseInfo, (sn, device) => {
    const isSteady =
      device && device.online !== DeviceOnlineState.offline && !PROJECT_REPLACING_STATES.includes(device.status);
    if (isSteady) steady.add(sn);
    else if (steady.delete(sn) && isDeviceAcceptedForLoading(sn)) forgetLayersOf([sn]);
  });
}

/** Handles layers that turned out to be gone when the device was read again. The report of that was lost. */
function onCorrection({ sn, shownLayers }: { sn: string; shownLayers: readonly LayerRecord[] }): void {
  const present = new Set(readDeviceLayerList(sn).map(identifyLayer));
  const goneIds = shownLayers.flatMap((layer) => (present.has(identifyLayer(layer)) ? [] : layer.layerId));
  if (goneIds.length === 0) return;
  endRefs((ref) => ref.sn === sn && goneIds.includes(ref.layerId));
  clearLayerHistory();
}

function forgetAll(): void {
  endRefs(() => true);
  clearLayerHistory();
}

function onReport({ tag = 0, protocolHeader, protocolData }: PageReport): void {
  const sn = protocolHeader?.sn;
  const isOfOthers = (isLayerTag(tag) || tag === Tag.screenTemplateTag) && !isOwnReport(protocolHeader);
  const isExchange = EXCHANGE_TAGS.includes(tag) || (isOfOthers && LIST_TAGS.includes(tag));
  if (!(isOfOthers || isExchange || SCREEN_TAGS.includes(tag)) || !isDeviceAcceptedForLoading(sn)) return;

  const deletedIds = tag === Tag.deleteLayerTag ? [protocolData].flat().map(readLayerId) : [];
  endRefs((ref) => ref.sn === sn && (isExchange || deletedIds.includes(ref.layerId)));
  clearLayerHistory();
}

const readLayerId = (entry: unknown) => (entry as { layerId?: number } | null | undefined)?.layerId;
