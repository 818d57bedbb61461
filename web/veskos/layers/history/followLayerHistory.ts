import * as v from 'valibot';
import { atEnd } from '../../api/stores/owners';
import { isDeviceAcceptedForLoading } from '../../device/project/projectMembers';
import { DEVICE_REPORT_CHANNEL, deviceReportBus, isOwnReport } from '../../device/reports/reportBus';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { watchFields } from '../../foundation/stores/storeFields';
import type { PageReport } from '../../foundation/types/pageReport';
import { stopAll } from '../../foundation/utils/stopAll';
import { noteOthersEdit, renewRefs } from '../actions/layerRefs';
import { useEditorStore } from '../layerEditorStore';
import { clearLayerHistory, publishLayerHistory } from './layerHistory';
import { endReplaced } from './replaceLayers';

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
    atEnd('device', (sn) => renewRefs(sn)),
    atEnd('project', forgetAll),
    watchFields(useEditorStore, ['viewScreenList'], publishLayerHistory),
    deviceReportBus.on(DEVICE_REPORT_CHANNEL, onReport),
    deviceReportBus.on('layers-corrected', ({ sn, shownLayers }) => endReplaced(sn, shownLayers)),
  );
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
  // Of its own edits this console knows what they have done.
  if (!sn || isOwnReport(protocolHeader) || !isLayerTag(tag) || !isDeviceAcceptedForLoading(sn)) return;
  const { success, output } = v.safeParse(NAMED_LAYERS, protocolData);
  if (success) noteOthersEdit(output.map(({ layerId }) => ({ sn, layerId })));
}
