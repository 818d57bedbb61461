import * as v from 'valibot';
import { id, recordOf } from '../../api/contract/fields';
import { changeNamed } from '../../device/reports/listChanges';
import { mergeReported, type Patch } from '../../device/reports/mergeReported';
import { aboutSection, type BodySchema, readAgain, wholeRecord } from '../../device/reports/readReport';
import { isOwnReport, type ReportHandlers, type SignedReport } from '../../device/reports/reportBus';
import { CutoutType } from '../../foundation/enums/layer';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { logger } from '../../foundation/logging/logger';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import type { LayerRecord } from '../../foundation/types/layer';
import { updateDeviceLayerList } from '../changeLayers';
import { withWindow } from '../withWindow';

type Entry = { layerId: number };

const named = { layerId: id };
const record = recordOf();
const amount = v.number();

/** Makes the handler for a report whose entries each change one layer. */
export const changesEachLayer = <One extends Entry>(
  entry: BodySchema<One>,
  change: (layer: LayerRecord, entry: One, sn: string) => LayerRecord,
) =>
  aboutSection(Key.layerList, v.array(entry), (sn, entries) =>
    updateDeviceLayerList(sn, (layers) =>
      changeNamed(layers, 'layerId', entries, (layer, one) => change(layer, one, sn)),
    ),
  );

const patches = <One extends Entry>(
  entry: BodySchema<One>,
  toPatch: (entry: One, layer: LayerRecord) => Patch<LayerRecord>,
) => changesEachLayer(entry, (layer, one) => mergeReported(layer, toPatch(one, layer)));

/** Makes the handler for a report whose entries have the field under the same name as the layer. */
const setsField = (field: keyof LayerRecord, value: v.GenericSchema = record) =>
  patches(wholeRecord<Entry & Patch<LayerRecord>>({ ...named, [field]: value }), (one) => ({
    [field]: one[field],
  }));

const setsGeneral = (fields: v.ObjectEntries) =>
  patches(v.object({ ...fields, ...named }) as BodySchema<Entry>, ({ layerId: _, ...general }) => ({
    general,
  }));

const outputs = v.array(v.object({ interfaceId: id }));

const setsPickedColour = patches(v.object({ ...named, cursor: record }), ({ cursor }, { cutout }) => ({
  cutout: cutout?.type === CutoutType.intelligent ? { intelligence: cursor } : { cursor },
}));

const setsImageQuality = setsField('imageQuality');

const setsSwitch = setsField('enable', id);

export const layerFieldReportHandlers: ReportHandlers = {
  [Tag.layerWindowTag]: changesEachLayer(
    v.object({ ...named, window: v.object({ x: amount, y: amount, width: amount, height: amount }) }),
    (layer, { window }) => withWindow(layer, window),
  ),
  [Tag.layerZOrderTag]: patches(v.object({ ...named, zorder: v.object({ para: amount }) }), ({ zorder }) => ({
    zorder: zorder.para,
  })),
  [Tag.layerScaleModeTag]: patches(v.object({ ...named, mode: id }), ({ mode }) => ({ scale: { mode } })),
  [Tag.layerAspectRatioTag]: setsField('aspectRatio'),
  [Tag.layerLockTag]: setsField('isLock', id),
  [Tag.layerEnableTag]: setsSwitch,
  [Tag.selectBkgLayerTag]: setsSwitch,
  [Tag.layerSerialTag]: setsField('serial', id),
  [Tag.renameLayerTag]: setsField('general', v.object({ name: v.string() })),

  [Tag.layerOpacityTag]: setsField('opacity', amount),
  [Tag.layerMaskTag]: setsField('mask'),
  [Tag.layerBorderTag]: setsField('border'),
  [Tag.layerCropTag]: setsField('crop'),
  [Tag.layerImageQualityTag](report) {
    const { protocolData, protocolHeader } = report;
    logger.info(`[perf][layer-imageQuality]: imageQuality end ${JSON.stringify(protocolData)}`);
    setsImageQuality(report);
    const result = Array.isArray(protocolData) ? '图层画质状态已更新' : '图层画质上报被跳过';
    logger.info(result, { sn: protocolHeader.sn, tag: Tag.layerImageQualityTag });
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
