// Whether layers fit their device with another attribute, such as a border or a key.
import type { Rectangle } from '../../../common/geometry/shapes';
import { putSystemAuxiliaryAssessLayersCutfill } from '../../api/endpoints/system';
import { getCutWindow } from '../../device/layerRules/cutCompanions';
import { parseResourceAssessReply } from '../../device/resources/resourceVerdict';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import type { LayerCopyType } from '../../foundation/enums/layer';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import type { LayerRecord } from '../../foundation/types/layer';
import type { EditorLayer } from '../editorTypes';
import { type AssessOutcome, assessChange, assessDeviceLayers } from './assessDeviceLayers';
import { isOnValue } from './layerReading';

type LayerChange<Attribute> = { layerId: number; sn?: string } & Attribute;
export type CutFillChange = LayerChange<{ cutFill: { enable: OnOff; relative?: Rectangle } }>;

/** Ids are unique within one device only, so a change without a serial number takes that of its layer. */
function findDevice(changes: readonly LayerChange<object>[], layers: readonly EditorLayer[]): string {
  const [first] = changes;
  const changed = layers.find(({ layerId }) => layerId === first?.layerId);
  return first?.sn ?? changed?.sn ?? layers[0]?.sn ?? '';
}

/** Only the changed layers are judged. What else is too much already must not stand in their way. */
function listChanged<Change extends LayerChange<object>>(
  changes: readonly Change[],
  layers: readonly EditorLayer[],
  merge: (layer: EditorLayer, change: Change) => EditorLayer,
): EditorLayer[] {
  const sn = findDevice(changes, layers);
  return layers.flatMap((layer) => {
    const change = changes.find(({ layerId }) => layer.sn === sn && layer.layerId === layerId);
    return change ? [merge(layer, change)] : [];
  });
}

const mergeFields = (layer: EditorLayer, change: LayerChange<object>): EditorLayer => ({
  ...layer,
  ...change,
  sn: layer.sn,
});

/** Makes the function that asks the plug-in of a device about one kind of change. */
const assessing =
  <Attribute extends object>(
    logContext: string,
    merge: (layer: EditorLayer, change: LayerChange<Attribute>) => EditorLayer = mergeFields,
  ) =>
  (changes: readonly LayerChange<Attribute>[], layers: readonly EditorLayer[]): AssessOutcome =>
    assessDeviceLayers(findDevice(changes, layers), listChanged(changes, layers, merge), { logContext });

export const assessLayerWindowChange = assessing<Pick<LayerRecord, 'window'>>('layer-window');
export const assessLayerBorderChange = assessing<Pick<LayerRecord, 'border'>>('layer-border');
export const assessLayerShadowChange = assessing<Pick<LayerRecord, 'shadow'>>('layer-shadow');
export const assessLayerOpacityChange = assessing<Pick<LayerRecord, 'opacity'>>('layer-opacity');
export const assessLayerCutoutChange = assessing<Pick<LayerRecord, 'cutout'>>('layer-cutout');
export const assessLayerCropChange = assessing<Pick<LayerRecord, 'crop'>>('layer-crop');
export const assessLayerFlipChange = assessing<{ flipType: LayerCopyType }>('layer-flip', (layer, { flipType }) => ({
  ...layer,
  general: { ...layer.general, flipType },
}));

export function assessLayerCutFillChange(
  changes: readonly CutFillChange[],
  layers: readonly EditorLayer[],
): AssessOutcome {
  return assessDeviceLayers(findDevice(changes, layers), listCutFillLayers(changes, layers), {
    logContext: 'layer-cutfill',
  });
}

function listCutFillLayers(changes: readonly CutFillChange[], layers: readonly EditorLayer[]): EditorLayer[] {
  const sn = findDevice(changes, layers);
  const changed = listChanged(changes, layers, (layer, { cutFill }) => ({
    ...layer,
    cutFill: { ...layer.cutFill, ...cutFill },
  }));
  const own = layers.filter((layer) => layer.sn === sn);
  return expandCutFillPairs(own, changed, new Map(changes.map((change) => [change.layerId, change])));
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
          layers: listCutFillLayers([{ ...change, sn: device.sn }], layers),
          askService,
        })
      : await askService();
  const { resourceStatus, output } = parseResourceAssessReply(reply);
  return { resourceStatus, overResourceOutputs: output, reply };
}
