/*
 * Answers the requests that change attributes of layers: their look, names and serials, keys, cut
 * and fill, and OSD contents. Typically a handler finds the layers of the body's entries, writes
 * the new values into the device's records and then reports the changed part under a tag. Plain
 * attributes use ready-made setters, while keys and the switch of cut and fill run inside
 * `withResourceReport`, as they change what the cards have to carry. Reports follow the writes
 * because they are built from the layers as they then stand.
 */
import type { Point } from '../../../web/common/geometry/shapes';
import type { LAYER_ATTRIBUTE_ENDPOINTS } from '../../../web/veskos/api/contract/layers/attributes';
import { DeviceBusinessState } from '../../../web/veskos/foundation/enums/device';
import { CutoutType } from '../../../web/veskos/foundation/enums/layer';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import type { LayerCutFill, LayerRecord } from '../../../web/veskos/foundation/types/layer';
import { findPictureColour } from '../../preview/sourcePicture';
import { workFor } from '../deviceStatus';
import type { Handlers } from '../handler';
import { findSourceInput } from '../interfaces/lookups';
import { refuse } from '../Refusal';
import { durationOf } from '../screens/transitions';
import type { DeviceState } from '../state';
import { runSourceBackup } from '../system/runSourceBackup';
import { isShaping, requireResources } from './assessLayers';
import { changeCutFill } from './cutAndFill';
import { findCutLayer, getLayer, isCutLayer, isStacked, listStack } from './findLayers';
import {
  type DeviceRequest,
  getEntryLayer,
  type LayerEntry,
  overlay,
  setsField,
  setsGeneralField,
  writeEntries,
} from './layerEntries';
import {
  reportLayerList,
  reportLayerPairs,
  reportLayerResources,
  reportLayerSwitches,
  reportLayers,
  withResourceReport,
} from './layerReports';
import { type LayerMove, moveLayers } from './moveLayers';
import { changeOsd } from './osdComponents';

export const attributeHandlers: Handlers<typeof LAYER_ATTRIBUTE_ENDPOINTS> = {
  'PUT layers/opacity': setsField('opacity', DeviceReportTag.layerOpacityTag),
  'PUT layers/image-quality': setsField('imageQuality', DeviceReportTag.layerImageQualityTag),
  'PUT layers/border': setsField('border', DeviceReportTag.layerBorderTag),
  'PUT layers/shadow': setsField('shadow', DeviceReportTag.layerShadowTag),
  'PUT layers/mask': setsField('mask', DeviceReportTag.layerMaskTag),
  'PUT layers/crop': setsField('crop', DeviceReportTag.layerCropTag),
  'PUT layers/key-frame': setsField('keyFrame', DeviceReportTag.layerKeyFrameTag),
  'POST layers/threed-enable': setsField('threeD', DeviceReportTag.layerThreeDTag),
  'PUT layers/flip': setsGeneralField('flipType', DeviceReportTag.layerFlipTag),
  'PUT layers/inverse': setsGeneralField('isInverse', DeviceReportTag.layerInverseTag),
  'PUT layers/monochrome': setsGeneralField('isMonochrome', DeviceReportTag.layerMonochromeTag),

  /** Sets a key. A keyed layer takes twice the resources. */
  'PUT layers/cutout'(request) {
    // `setsField` gives a handler, which must run inside the callback so that the key is written
    // there.
    const change = setsField('cutout', DeviceReportTag.layerCutoutTag);
    withResourceReport(request, request.device, () => change(request));
  },

  'PUT layers/general'(request) {
    const layers = writeEntries(request, (layer, { general }) => {
      // Only the name is taken over, whatever else the entry's `general` holds.
      layer.general.name = general.name;
    });
    reportLayers(request, request.device, DeviceReportTag.renameLayerTag, layers, ({ general }) => ({
      general: { name: general.name },
    }));
  },

  'PUT layers/serial'(request) {
    const { device, body } = request;
    // Entries work one after the other, each on the serials that the earlier ones left. With A at
    // 1 and B at 2, the entries A to 2 and B to 1 swap them once, and the second finds B at 1
    // already.
    const layers = body.flatMap((entry) => giveSerial(device, getEntryLayer(device, entry), entry.serial));
    reportLayers(request, device, DeviceReportTag.layerSerialTag, layers, ({ serial }) => ({ serial }));
  },

  'PUT layers/umd'(request) {
    writeEntries(request, (layer, { umd }) => {
      // The order of the spreads matters: defaults fill a layer that has no UMD yet, and the sent
      // fields win over the stored ones. A body with only a text thus leaves `enable` as it was,
      // or off at first.
      layer.umd = { enable: OnOff.off, text: '', ...layer.umd, ...umd };
    });
    reportLayerList(request, request.device);
  },

  /** Plays the animation, which shows on the device's own outputs only. The device is busy until it ends. */
  'PUT layers/key-frame/play'(request) {
    const { device, body } = request;
    // Nothing in the layers changes. They are looked up before the work starts, so that a failing
    // lookup ends the request before the device turns busy.
    for (const entry of body) getEntryLayer(device, entry);
    const { isBusy, isPreviewKeyFraming } = DeviceBusinessState;
    workFor(request, device, isBusy, durationOf(device.switchEffectInfo), undefined, [isPreviewKeyFraming]);
  },

  'PUT layers/cutout/color'(request) {
    const { device, body } = request;
    const layer = getLayer(device, body.layerId);
    const { cursor, intelligence } = layer.cutout;
    // Switching the cursor off keeps the stored colour. No pixel is read then, so the request also
    // works when the source has no picture.
    const isEnding = body.cursor.enable === OnOff.off;
    const color = isEnding ? cursor.color : pickColour(device, layer, body.cursor.pos);
    overlay(body.type === CutoutType.intelligent ? intelligence : cursor, { ...body.cursor, color });
    reportLayers(request, device, DeviceReportTag.layerCutoutCursorTag, [layer], () => ({ cursor: { color } }));
    return { cursor: { color } };
  },

  'PUT layers/cut-fill-switch'(request) {
    const { device, body } = request;
    withResourceReport(request, device, () => {
      const layers = body.flatMap((entry) => changeCutFill(device, getEntryLayer(device, entry), entry.cutFill));
      // The check follows the change because it judges the layers as they will be. Layers whose
      // cut and fill is now off are left out, so switching it off is not refused for lack of
      // resources.
      requireResources(device, layers.filter(isShaping));
      reportLayerPairs(request, device, layers);
      reportLayerList(request, device);
    });
    runSourceBackup(request, device);
  },
  'PUT layers/relative': shapeCutLayers,
  'PUT layers/curve': shapeCutLayers,
  'PUT layers/reset-cut': shapeCutLayers,

  'PUT layers/osd/component'(request) {
    const { device } = request;
    const switched: LayerRecord[] = [];
    const moves: LayerMove[] = [];
    const layers = writeEntries(request, (layer, { componentId, changedValue }) => {
      changeOsd(layer, componentId, changedValue);
      if (changedValue.enable !== undefined) switched.push(layer);
      // Without a component, the position is that of the OSD itself, so the layer's window goes to
      // `moveLayers` once the values are written. The position of a single component moves no
      // layer.
      if (componentId === undefined && changedValue.position) moves.push([layer, layer.window]);
    });
    reportLayers(request, device, DeviceReportTag.layerOsdTag, layers, ({ osd }) => ({ osd }));
    reportLayerSwitches(request, device, switched);
    moveLayers(request, device, moves);
  },
};

/** Gives a layer this serial. A layer that has it gets the old one in exchange. Gives all changed layers. */
function giveSerial(device: DeviceState, layer: LayerRecord, serial: number): LayerRecord[] {
  // Only layers with a place in the stack can be renumbered directly. A cut layer takes the serial
  // of its fill layer below.
  if (!isStacked(layer)) refuse(`layer ${layer.layerId} has no serial of its own`);
  const holder = listStack(device, layer).find((other) => other.serial === serial) ?? layer;
  // This line has to come before the next, which overwrites the old serial. If layer 3 asks for 1,
  // the holder of 1 becomes 3. If nobody holds 1, `holder` is the layer itself, and the second
  // write leaves it at 1.
  holder.serial = layer.serial;
  layer.serial = serial;
  return [layer, holder].flatMap((fill) => {
    const cut = findCutLayer(device, fill);
    if (cut) cut.serial = fill.serial;
    // A fill layer without a cut layer stands in twice, so the list can hold the same layer more
    // than once.
    return [fill, cut ?? fill];
  });
}

/** Picks a colour. The place is counted in the whole picture of the input, also where the layer shows a crop. */
function pickColour(device: DeviceState, { source }: LayerRecord, { x, y }: Point) {
  const { sourceType, sourceId } = source.general;
  const input = findSourceInput(device, sourceType, sourceId);
  // An input without a timing counts as zero wide and is refused, which also keeps the division by
  // the width below from failing.
  const { width, height } = input?.actualThumbTiming ?? { width: 0, height: 0 };
  if (!input || width === 0) refuse('the source has no picture to pick from');
  if (x < 0 || y < 0 || x > width || y > height) refuse('the point lies outside the picture');
  // The place is passed on as fractions of the picture: x 480 in a width of 1920 becomes 0.25. The
  // far edges are allowed and give 1.
  return findPictureColour(input.interfaceId, x / width, y / height);
}

/**
 * Serves three endpoints, whose entries may carry `relative`, `curve`, both or neither. `enable`
 * is not passed on, so this path does not ask for a switch of cut and fill.
 */
function shapeCutLayers(request: DeviceRequest<(LayerEntry & Partial<Omit<LayerCutFill, 'enable'>>)[]>): void {
  const { device, body } = request;
  const layers = body.flatMap(({ relative, curve, ...entry }) =>
    changeCutFill(device, getEntryLayer(device, entry), { relative, curve }),
  );
  reportLayers(request, device, DeviceReportTag.layerCutFillTag, layers, ({ cutFill }) => ({ cutFill }));
  // The window of a cut layer is derived from the fill window and `relative`. A change of the
  // curve alone moves nothing, so the reports of windows and resources are skipped.
  if (!body.some(({ relative }) => relative)) return;
  reportLayers(request, device, DeviceReportTag.layerWindowTag, layers.filter(isCutLayer), ({ window }) => ({
    window,
  }));
  reportLayerResources(request, device, layers.filter(isCutLayer));
}
