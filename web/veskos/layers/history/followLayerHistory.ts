import * as v from 'valibot';
import { atEnd } from '../../api/stores/owners';
import { deviceManager } from '../../device/core/DeviceManager';
import { isDeviceAcceptedForLoading } from '../../device/project/projectMembers';
import { DEVICE_REPORT_CHANNEL, deviceReportBus, isGivenUp, isOwnReport } from '../../device/reports/reportBus';
import { DeviceOnlineState } from '../../foundation/enums/device';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceLayerList, readDeviceScreenList } from '../../foundation/stores/readDeviceSections';
import { watchFields } from '../../foundation/stores/storeFields';
import type { PageReport } from '../../foundation/types/pageReport';
import { stopAll } from '../../foundation/utils/stopAll';
import { noteOthersEdit, renewRefs } from '../actions/layerRefs';
import { useEditorStore } from '../layerEditorStore';
import { clearLayerHistory, publishLayerHistory } from './layerHistory';
import { endReplaced } from './replaceLayers';

/** Reports of takes, of loaded presets and of applied layouts, after which the ids of a device may name other layers. */
const EXCHANGE_TAGS = [Tag.vexhubLayerCutTag, Tag.screenTakeTag, Tag.scenePlayTag, Tag.screenTemplateTag];

/**
 * Tells the reports about changed layers from others. Their tags differ in the last byte only. That of a new order names
 * all layers of a region, also those that nobody has touched.
 */
const isLayerTag = (tag: number) => tag >> 8 === Tag.createLayerTag >> 8 && tag !== Tag.layerZOrderTag;

function forgetAll(): void {
  renewRefs();
  clearLayerHistory();
}

/**
 * Notes which layers others have changed or replaced, so that Undo leaves those alone. The history itself lasts as long as
 * the project. Gives the function that ends this.
 */
export function followLayerHistory(): () => void {
  return stopAll(
    forgetAll,
    followOfflineDevices(),
    atEnd('device', (sn) => renewRefs(sn)),
    atEnd('project', forgetAll),
    atEnd('connection', () => renewRefs()),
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
    else if (online.delete(sn) && isDeviceAcceptedForLoading(sn)) renewRefs(sn);
  });
}

/** The screens that a cut, take, preset or layout names, by their guid or by the device's own number. */
const EXCHANGED_SCREENS = v.union([
  v.pipe(
    v.array(v.object({ screenGuid: v.string() })),
    v.transform((entries) => entries.map(({ screenGuid }) => screenGuid)),
  ),
  v.pipe(
    v.object({ screenGuids: v.array(v.string()) }),
    v.transform(({ screenGuids }) => screenGuids),
  ),
  v.pipe(
    v.object({ selectScreens: v.array(v.object({ guid: v.string() })) }),
    v.transform(({ selectScreens }) => selectScreens.map(({ guid }) => guid)),
  ),
  v.pipe(
    v.object({ screenId: v.number() }),
    v.transform(({ screenId }) => [screenId]),
  ),
]);

/** Lists the screens of an exchange. Where it names none that is known, it may be about all screens of its device. */
function listExchangedScreens(sn: string, data: unknown): string[] | undefined {
  const { success, output } = v.safeParse(EXCHANGED_SCREENS, data);
  const guids = success
    ? output.flatMap((name) =>
        typeof name === 'string'
          ? name
          : (readDeviceScreenList(sn).find(({ screenId }) => screenId === name)?.guid ?? []),
      )
    : [];
  return guids.length > 0 ? guids : undefined;
}

/** What a report about single layers names. */
const NAMED_LAYERS = v.union([
  v.array(v.object({ layerId: v.number() })),
  v.pipe(
    v.object({ layerId: v.number() }),
    v.transform((one) => [one]),
  ),
]);

function onReport({ tag = 0, protocolHeader, protocolData }: PageReport): void {
  const sn = protocolHeader?.sn;
  // Of its own edits and switches this console knows what they have done, unless it has given them up.
  const isKnown = isOwnReport(protocolHeader) && !isGivenUp(protocolHeader);
  if (!sn || isKnown || !isDeviceAcceptedForLoading(sn)) return;
  // After another console's cut, edits wait for the new layers, and go on with those that are still there.
  if (tag === Tag.vexhubLayerCutTag && !isOwnReport(protocolHeader)) return;
  // Until the new layers are known, nothing that waits may be sent to them.
  if (EXCHANGE_TAGS.includes(tag)) {
    const guids = listExchangedScreens(sn, protocolData);
    noteOthersEdit(
      readDeviceLayerList(sn).flatMap(({ layerId, layerIdObj }) =>
        guids?.includes(layerIdObj.screenGuid) === false ? [] : { sn, layerId },
      ),
    );
    renewRefs(sn, 'replaced', guids);
  }
  const { success, output } = v.safeParse(NAMED_LAYERS, protocolData);
  if (isLayerTag(tag) && success) noteOthersEdit(output.map(({ layerId }) => ({ sn, layerId })));
}
