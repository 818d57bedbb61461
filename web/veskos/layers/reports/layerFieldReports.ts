import * as v from 'valibot';
import { isEqual } from '../../../common/isEqual';
import { id, recordOf } from '../../api/contract/fields';
import { changeNamed } from '../../device/reports/listChanges';
import { mergeReported, type Patch } from '../../device/reports/mergeReported';
import { aboutSection, type BodySchema, readAgain, wholeRecord } from '../../device/reports/readReport';
import { isOwnReport, type ReportHandlers, type SignedReport } from '../../device/reports/reportBus';
import { CutoutType } from '../../foundation/enums/layer';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import { logger } from '../../foundation/logging/logger';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import { readDeviceLayerList } from '../../foundation/stores/readDeviceSections';
import type { LayerRecord } from '../../foundation/types/layer';
import { untilGesturesSettled } from '../actions/editsUnderWay';
import { selectLayers } from '../actions/selectLayers';
import { updateDeviceLayerList } from '../changeLayers';
import { useEditorStore } from '../layerEditorStore';
import { findActiveBackground } from '../lookups/findActiveBackground';
import { awaitsOwnEcho, skipsOwnEcho } from '../ownEdits';
import { withWindow } from '../withWindow';

type Field = keyof LayerRecord;
type Entry = { layerId: number };

const named = { layerId: id };
const record = recordOf();
const amount = v.number();

/**
 * The fields that a device also changes by itself when a layer gets another window. A report of them may tell something
 * new, even when it answers an edit of this console.
 */
const FOLLOWING_FIELDS: readonly Field[] = ['general', 'scale'];

/** The devices whose layers are to be read once no gesture is open on them. */
const awaitingReading = new Set<string>();

/**
 * Reads the layers of a device again, but not under the operator's hand: the device does not have the newest value yet,
 * so the reading would draw an older one.
 */
async function readAfterGestures(sn: string): Promise<void> {
  if (awaitingReading.has(sn)) return;
  awaitingReading.add(sn);
  await untilGesturesSettled(sn);
  awaitingReading.delete(sn);
  readAgain(sn, Key.layerList);
}

/**
 * Makes the handler for a report whose entries each change one layer. `field` is the field that this console may have
 * drawn ahead: echoes of its own older edits are then skipped.
 */
export const changesEachLayer = <One extends Entry>(
  field: Field,
  entry: BodySchema<One>,
  change: (layer: LayerRecord, entry: One, sn: string) => LayerRecord,
) =>
  aboutSection(Key.layerList, v.array(entry), (sn, entries, { protocolHeader }) => {
    const isOvertaken = (one: One) => {
      const layer = readDeviceLayerList(sn).find(({ layerId }) => layerId === one.layerId);
      if (!layer) return false;
      const value = change(layer, one, sn)[field];
      // An echo may name a part of the field only, such as the flip among the general settings. The other parts may
      // have been drawn anew since.
      const isTold = (drawn: unknown) => isEqual(change({ ...layer, [field]: drawn }, one, sn)[field], drawn);
      const isOfEdit = !FOLLOWING_FIELDS.includes(field) && (protocolHeader?.seq ?? 0) > 0;
      if (!isOfEdit || awaitsOwnEcho(field, sn, one.layerId)) {
        return skipsOwnEcho(field, sn, one.layerId, value, isTold);
      }
      // The page has drawn its own edits already. An echo with another value may be late or doubled, so the device is
      // asked.
      if (!isEqual(value, layer[field])) void readAfterGestures(sn);
      return true;
    };
    const fresh = isOwnReport(protocolHeader) ? entries.filter((one) => !isOvertaken(one)) : entries;
    updateDeviceLayerList(sn, (layers) =>
      changeNamed(layers, 'layerId', fresh, (layer, one) => change(layer, one, sn)),
    );
  });

const patches = <One extends Entry>(
  field: Field,
  entry: BodySchema<One>,
  toPatch: (entry: One, layer: LayerRecord) => Patch<LayerRecord>,
) => changesEachLayer(field, entry, (layer, one) => mergeReported(layer, toPatch(one, layer)));

/** Makes the handler for a report whose entries have the field under the same name as the layer. */
const setsField = (field: Field, value: v.GenericSchema = record) =>
  patches(field, wholeRecord<Entry & Patch<LayerRecord>>({ ...named, [field]: value }), (one) => ({
    [field]: one[field],
  }));

const setsGeneral = (fields: v.ObjectEntries) =>
  patches('general', v.object({ ...fields, ...named }) as BodySchema<Entry>, ({ layerId: _, ...general }) => ({
    general,
  }));

const outputs = v.array(v.object({ interfaceId: id }));

const setsPickedColour = patches('cutout', v.object({ ...named, cursor: record }), ({ cursor }, { cutout }) => ({
  cutout: cutout?.type === CutoutType.intelligent ? { intelligence: cursor } : { cursor },
}));

const setsImageQuality = setsField('imageQuality');

const setsSwitch = setsField('enable', id);

const BACKGROUND_SWITCHES = v.array(v.object({ ...named, enable: id }));

/** Whoever switches a background on wants to work on it next. */
function selectSwitchedBackground({ protocolHeader: { sn }, protocolData: entries }: SignedReport<unknown>): void {
  const layer = findActiveBackground(useEditorStore.getState());
  const isOn =
    layer?.sn === sn &&
    v.is(BACKGROUND_SWITCHES, entries) &&
    entries.some(({ layerId, enable }) => layerId === layer.layerId && enable === OnOff.on);
  if (isOn) selectLayers([{ sn, id: layer.layerId }]);
}

/** Handles the switching of layers. A background has a tag of its own, but may also come among the other layers. */
function onLayerSwitches(report: SignedReport<unknown>): void {
  setsSwitch(report);
  if (isOwnReport(report.protocolHeader)) selectSwitchedBackground(report);
}

export const layerFieldReportHandlers: ReportHandlers = {
  [Tag.layerWindowTag]: changesEachLayer(
    'window',
    v.object({ ...named, window: v.object({ x: amount, y: amount, width: amount, height: amount }) }),
    (layer, { window }) => withWindow(layer, window),
  ),
  [Tag.layerZOrderTag]: patches('zorder', v.object({ ...named, zorder: v.object({ para: amount }) }), ({ zorder }) => ({
    zorder: zorder.para,
  })),
  [Tag.layerScaleModeTag]: patches('scale', v.object({ ...named, mode: id }), ({ mode }) => ({ scale: { mode } })),
  [Tag.layerAspectRatioTag]: setsField('aspectRatio'),
  [Tag.layerLockTag]: setsField('isLock', id),
  [Tag.layerEnableTag]: onLayerSwitches,
  [Tag.selectBkgLayerTag]: onLayerSwitches,
  [Tag.layerSerialTag]: setsField('serial', id),
  [Tag.renameLayerTag]: setsField('general', v.object({ name: v.string() })),

  [Tag.layerOpacityTag]: setsField('opacity', amount),
  [Tag.layerMaskTag]: setsField('mask'),
  [Tag.layerBorderTag]: setsField('border'),
  [Tag.layerCropTag]: setsField('crop'),
  [Tag.layerImageQualityTag](report) {
    setsImageQuality(report);
    logger.info(`[perf][layer-imageQuality]: imageQuality end ${JSON.stringify(report.protocolData)}`);
  },
  [Tag.layerShadowTag]: setsField('shadow'),
  [Tag.layerThreeDTag]: setsField('threeD'),
  [Tag.layerKeyFrameTag]: setsField('keyFrame'),
  [Tag.layerCutoutTag]: setsField('cutout'),
  [Tag.layerCutoutCursorTag](report: SignedReport<unknown>) {
    setsPickedColour(report);
    // The report does not say where the colour was picked. Only the console that has picked it knows that, so the
    // others read the layers again.
    if (!isOwnReport(report.protocolHeader)) readAgain(report.protocolHeader.sn, Key.layerList);
  },

  [Tag.layerCutFillTag]: setsField('cutFill'),
  [Tag.layerCutFillSwitchTag]: patches(
    'cutFill',
    v.object({ ...named, cutFill: record, cutId: v.optional(id), fillId: v.optional(id) }),
    (fields) => fields,
  ),

  [Tag.layerFlipTag]: setsGeneral({ flipType: id }),
  [Tag.layerInverseTag]: setsGeneral({ isInverse: id }),
  [Tag.layerMonochromeTag]: setsGeneral({ isMonochrome: id }),
  // Where a number is missing it may be zero, and the layers are read.
  [Tag.layerResourceTag]: setsGeneral({ capacity: id, resource: id, interfaces: v.optional(outputs) }),
  [Tag.layerInterfaceTag]: setsGeneral({ interfaces: outputs }),
};
