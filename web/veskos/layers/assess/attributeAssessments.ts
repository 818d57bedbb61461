// Whether a layer fits its device once it is shaped by another one, or no longer.
import type { Rectangle } from '../../../common/geometry/shapes';
import { putSystemAuxiliaryAssessLayersCutfill } from '../../api/endpoints/system';
import { getCutWindow } from '../../device/layerRules/cutCompanions';
import { parseResourceAssessReply } from '../../device/resources/resourceVerdict';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import type { LayerRecord } from '../../foundation/types/layer';
import type { EditorLayer } from '../editorTypes';
import { assessChange } from './assessDeviceLayers';
import { isOnValue } from './layerReading';

export interface CutFillChange {
  layerId: number;
  sn?: string;
  cutFill: { enable: OnOff; relative?: Rectangle };
}

/** Gives the changed layer with its partner. What else is too much already must not stand in their way. */
function listCutFillLayers(change: CutFillChange, layers: readonly EditorLayer[], sn: string): EditorLayer[] {
  const own = layers.filter((layer) => layer.sn === sn);
  const changed = own
    .filter(({ layerId }) => layerId === change.layerId)
    .map((layer) => ({ ...layer, cutFill: { ...layer.cutFill, ...change.cutFill } }));
  return expandCutFillPairs(own, changed, new Map([[change.layerId, change]]));
}

/**
 * Makes the id of a cut layer that does not exist yet. It is far from the ids of real layers, and the same at every
 * question about the same fill layer.
 */
const toVirtualCutId = (fillId: number) => -(Math.abs(fillId) + 1_000_000);

/**
 * Gives the changed layers with their cut or fill layers, each layer once. When a layer is to be shaped for the first
 * time, its cut layer is made up, because its device will make one.
 */
export function expandCutFillPairs(
  all: readonly EditorLayer[],
  changed: readonly EditorLayer[],
  changes: ReadonlyMap<number, Pick<CutFillChange, 'cutFill'>>,
): EditorLayer[] {
  const result = new Map<string, EditorLayer>();
  const add = (layer: EditorLayer) => {
    const key = `${layer.sn}-${layer.layerId}`;
    if (!result.has(key)) result.set(key, layer);
  };
  for (const layer of changed) {
    const { sn, layerId, layerIdObj, cutId } = layer;
    const cutFill = changes.get(layerId)?.cutFill;
    const place = (fill: EditorLayer, cut: EditorLayer) =>
      cutFill?.relative ? getCutWindow(fill.window, cutFill.relative) : cut.window;
    const switchedOn = { ...cutFill, enable: OnOff.on };

    const fill = all.find((other) => other.sn === sn && other.cutId === layerId && other.cutId !== 0);
    const cut = cutId ? all.find((other) => other.sn === sn && other.layerId === cutId) : undefined;
    if (fill) {
      add({ ...layer, window: place(fill, layer) });
      add(fill);
    } else if (cut) {
      add(layer);
      add({ ...cut, window: place(layer, cut), cutFill: { ...cut.cutFill, ...switchedOn } });
    } else if (
      (layerIdObj.type !== LayerTypeBit.normal && layerIdObj.type !== LayerTypeBit.fill) ||
      !isOnValue(cutFill?.enable)
    ) {
      add(layer);
    } else {
      const virtualCutId = toVirtualCutId(layerId);
      add({
        ...layer,
        layerIdObj: { ...layerIdObj, type: LayerTypeBit.fill },
        cutId: virtualCutId,
        cutFill: { ...layer.cutFill, ...cutFill },
      });
      add(makeVirtualCut(layer, virtualCutId, place(layer, layer), { ...layer.cutFill, ...switchedOn }));
    }
  }
  return [...result.values()];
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
    ...{ layerId, window, cutFill, fillId: fill.layerId, cutId: 0 },
    layerIdObj: { ...fill.layerIdObj, type: LayerTypeBit.cut },
    source: { general: { ...noSource, sourceName: '' }, primary: noSource },
    border: { ...border, enable: OnOff.off },
    shadow: { ...shadow, general: { ...shadow?.general, enable: OnOff.off } },
    cutout: { ...cutout, enable: OnOff.off },
  };
}

/**
 * Asks whether a device can shape this layer, or no longer shape it. Without its layers only the service can say. Tell
 * the operator by the `reply`: when the device gave no verdict, it holds the reason.
 */
export async function assessCutFillResource(
  change: CutFillChange,
  layers: readonly EditorLayer[],
  device: { sn: string },
) {
  const askService = () => putSystemAuxiliaryAssessLayersCutfill([change], device);
  const reply =
    layers.length > 0
      ? await assessChange({
          ...{ sn: device.sn, logContext: 'layer-cutfill', isFinalInteractionAssess: true },
          layers: listCutFillLayers(change, layers, device.sn),
          askService,
        })
      : await askService();
  const { resourceStatus, output } = parseResourceAssessReply(reply);
  return { resourceStatus, overResourceOutputs: output, reply };
}
