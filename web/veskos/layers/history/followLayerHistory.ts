import * as v from 'valibot';
import { atEnd } from '../../api/stores/owners';
import { deviceManager } from '../../device/core/DeviceManager';
import { isDeviceAcceptedForLoading } from '../../device/project/projectMembers';
import { DEVICE_REPORT_CHANNEL, deviceReportBus, isGivenUp, isOwnReport } from '../../device/reports/reportBus';
import { DeviceOnlineState } from '../../foundation/enums/device';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { watchFields } from '../../foundation/stores/storeFields';
import type { PageReport } from '../../foundation/types/pageReport';
import { stopAll } from '../../foundation/utils/stopAll';
import { useEditorStore } from '../layerEditorStore';
import { clearLayerHistory, forgetLayersOf, publishLayerHistory } from './layerHistory';
import { endReplaced } from './replaceLayers';

/** Reports of takes, of loaded presets and of applied layouts, after which the ids of a device may name other layers. */
const EXCHANGE_TAGS = [Tag.vexhubLayerCutTag, Tag.screenTakeTag, Tag.scenePlayTag, Tag.screenTemplateTag];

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
    forgetLayersOf,
    followOfflineDevices(),
    atEnd('device', forgetLayersOf),
    atEnd('project', () => forgetLayersOf()),
    atEnd('connection', () => forgetLayersOf()),
    watchFields(useEditorStore, ['viewScreenList'], publishLayerHistory),
    deviceReportBus.on(DEVICE_REPORT_CHANNEL, onReport),
    deviceReportBus.on('layers-corrected', ({ sn, shownLayers }) => endReplaced(sn, shownLayers)),
  );
}

/** Forgets the layers of a device that goes offline, since it may come back with another look. */
function followOfflineDevices(): () => void {
  const online = new Set<string>();
  return deviceManager.watchSection(DeviceStoreKey.baseInfo, (sn, device) => {
    if (device && device.online !== DeviceOnlineState.offline) online.add(sn);
    else if (online.delete(sn) && isDeviceAcceptedForLoading(sn)) forgetLayersOf(sn);
  });
}

/** The screens that a cut or take names. Any other exchange may be about all screens of its device. */
const SWITCHED_SCREENS = v.union([
  v.pipe(
    v.array(v.object({ screenGuid: v.string() })),
    v.transform((entries) => entries.map(({ screenGuid }) => screenGuid)),
  ),
  v.pipe(
    v.object({ screenGuids: v.array(v.string()) }),
    v.transform(({ screenGuids }) => screenGuids),
  ),
]);

function listSwitchedScreens(data: unknown): string[] | undefined {
  const { success, output } = v.safeParse(SWITCHED_SCREENS, data);
  return success && output.length > 0 ? output : undefined;
}

function onReport({ tag = 0, protocolHeader, protocolData }: PageReport): void {
  const sn = protocolHeader?.sn;
  const isExchange = EXCHANGE_TAGS.includes(tag);
  // Of its own edits and switches this console knows what they have done, unless it has given them up.
  const isKnown = isOwnReport(protocolHeader) && !isGivenUp(protocolHeader);
  const isOfOthers = (isExchange || isLayerTag(tag)) && !isKnown;
  if (!(isOfOthers || SCREEN_TAGS.includes(tag)) || !isDeviceAcceptedForLoading(sn)) return;
  // Until the new layers are known, nothing that waits may be sent to them.
  if (isExchange) forgetLayersOf(sn, 'replaced', listSwitchedScreens(protocolData));
  else clearLayerHistory();
}
