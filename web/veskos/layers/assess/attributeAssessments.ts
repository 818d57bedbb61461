// Whether a layer fits its device once it is shaped by another one, or no longer.
import type { Rectangle } from '../../../common/geometry/shapes';
import { putSystemAuxiliaryAssessLayersCutfill } from '../../api/endpoints/system';
import { getCutWindow } from '../../device/layerRules/cutCompanions';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import type { LayerRecord } from '../../foundation/types/layer';
import type { EditorLayer } from '../editorTypes';
import { assessChange } from './assessDeviceLayers';

export interface CutFillChange {
  layerId: number;
  sn?: string;
  cutFill: { enable: OnOff; relative?: Rectangle };
}

/**
 * Makes the id of a cut layer that does not exist yet. It is far from the ids of real layers, and the same at every
 * question about the same fill layer.
 */
const toVirtualCutId = (fillId: number) => -(Math.abs(fillId) + 1_000_000);

/**
 * Gives the changed layer with its cut or fill layer. What else is too much already must not stand in their way. When a
 * layer is to be shaped for the first time, its cut layer is made up, because its device will make one.
 */
export function listCutFillLayers({ layerId, cutFill }: CutFillChange, layers: readonly EditorLayer[]): EditorLayer[] {
  const old = layers.find((one) => one.layerId === layerId);
  if (!old) return [];
  const layer = { ...old, cutFill: { ...old.cutFill, ...cutFill } };
  const place = (fill: EditorLayer, cut: EditorLayer) =>
    cutFill.relative ? getCutWindow(fill.window, cutFill.relative) : cut.window;
  const switchedOn = { ...cutFill, enable: OnOff.on };

  const fill = layers.find(({ cutId }) => cutId !== 0 && cutId === layerId);
  if (fill) return [{ ...layer, window: place(fill, layer) }, fill];
  const cut = layer.cutId ? layers.find((one) => one.layerId === layer.cutId) : undefined;
  if (cut) return [layer, { ...cut, window: place(layer, cut), cutFill: { ...cut.cutFill, ...switchedOn } }];
  const { layerIdObj } = layer;
  const isShapeable = layerIdObj.type === LayerTypeBit.normal || layerIdObj.type === LayerTypeBit.fill;
  if (!isShapeable || cutFill.enable !== OnOff.on) return [layer];
  const cutId = toVirtualCutId(layerId);
  return [
    { ...layer, layerIdObj: { ...layerIdObj, type: LayerTypeBit.fill }, cutId },
    makeVirtualCut(layer, cutId, place(layer, layer), { ...layer.cutFill, ...switchedOn }),
  ];
}

function makeVirtualCut(
  fill: EditorLayer,
  layerId: number,
  window: Rectangle,
  cutFill: LayerRecord['cutFill'],
): EditorLayer {
  const noSource = { sourceId: 0, sourceType: LayerSourceType.noSource };
  const { border, shadow, cutout } = fill;
  return {
    ...fill,
    layerId,
    window,
    cutFill,
    fillId: fill.layerId,
    cutId: 0,
    layerIdObj: { ...fill.layerIdObj, type: LayerTypeBit.cut },
    source: { general: { ...noSource, sourceName: '' }, primary: noSource },
    border: { ...border, enable: OnOff.off },
    shadow: { ...shadow, general: { ...shadow?.general, enable: OnOff.off } },
    cutout: { ...cutout, enable: OnOff.off },
  };
}

/** Asks whether a device can shape one of its layers, or no longer shape it. */
export const assessCutFill = (change: CutFillChange, layers: readonly EditorLayer[], device: { sn: string }) =>
  assessChange({
    sn: device.sn,
    logContext: 'layer-cutfill',
    layers: listCutFillLayers(change, layers),
    askService: () => putSystemAuxiliaryAssessLayersCutfill([change], device),
  });
