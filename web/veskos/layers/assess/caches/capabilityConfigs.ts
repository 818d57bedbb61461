// What a plug-in is told of the abilities of its device, taken from the device's feature description. The XML reader
// gives an element that occurs once as a record; a plug-in always expects a list where an element may repeat.
import { isRecord } from '../../../../common/isRecord';
import type { Description, XmlValue } from '../../../device/utils/xml/readers';
import { LayerTypeBit } from '../../../foundation/enums/deviceData';

/** The order in which a plug-in gets the rules of the kinds of layer. */
const ASSESS_LAYER_CONFIG_TYPES: readonly LayerTypeBit[] = [
  LayerTypeBit.normal,
  LayerTypeBit.aux,
  LayerTypeBit.cut,
  LayerTypeBit.fill,
  LayerTypeBit.bkg,
  LayerTypeBit.mvr,
  LayerTypeBit.logo,
];

type Element = Record<string, unknown>;

const elementsOf = (value: unknown): Element[] => (Array.isArray(value) ? value : [value]).filter(isRecord);

/** Makes a child element a list, and gives its occurrences. */
function makeList(element: Element, name: string): Element[] {
  const value = element[name];
  if (value === undefined || value === null) return [];
  if (!Array.isArray(value)) element[name] = [value];
  return elementsOf(value);
}

function normalizeScenes(element: Element): void {
  for (const scene of makeList(element, 'Scene')) makeList(scene, 'Unit');
}

function normalizeSenderCapacityModes(element: Element): void {
  for (const mode of elementsOf(element.SenderCapacityMode)) {
    makeList(mode, 'LaySourceCount');
    normalizeScenes(mode);
  }
}

/** The plug-in knows the limits of main layers under another name than the description. */
export function normalizeMainLayerCounts(layerMode: Element): void {
  const counts = layerMode.MainLayerTypeCounts;
  if (!isRecord(counts) || counts.LayerCount === undefined) return;
  for (const count of makeList(counts, 'LayerCount')) count.MainLayerType = count.LayerType;
  layerMode.MainLayerCounts = counts;
  delete layerMode.MainLayerTypeCounts;
}

function normalizeLayerTypeCounts(layerMode: Element): void {
  const counts = layerMode.LayerTypeCounts;
  if (isRecord(counts) && counts.LayerCount !== undefined) {
    layerMode.LayerTypeCounts = { LayerTypes: [counts.LayerCount].flat() };
  }
}

function normalizeCardResource(resource: Element): void {
  for (const summary of elementsOf(resource.Summary)) {
    for (const modes of makeList(summary, 'DeviceModes')) {
      for (const connectors of elementsOf(modes.Connectors)) makeList(connectors, 'Connector');
      for (const mode of makeList(modes, 'DeviceMode')) {
        normalizeSenderCapacityModes(mode);
        for (const layerMode of makeList(mode, 'LayerMode')) normalizeScenes(layerMode);
      }
    }
  }
  for (const joints of elementsOf(resource.ResourceJoint)) {
    for (const joint of makeList(joints, 'Joint')) makeList(joint, 'Unit');
  }
  for (const modes of elementsOf(resource.MaxCount).flatMap((maxCount) => elementsOf(maxCount.DeviceModes))) {
    for (const mode of makeList(modes, 'DeviceMode')) {
      makeList(mode, 'LaySourceCount');
      normalizeSenderCapacityModes(mode);
      for (const layerMode of makeList(mode, 'LayerMode')) {
        makeList(layerMode, 'LaySourceCount');
        normalizeLayerTypeCounts(layerMode);
        normalizeMainLayerCounts(layerMode);
      }
    }
  }
}

/** Copies an element before it is changed, because all devices of a model share the parsed description. */
const copyOf = (value: XmlValue) => structuredClone(value) as Element;

/** Gives the resources of each model of card that the device has. */
export function buildSubCardConfigs(cards: readonly { modelId: number }[], description: Description) {
  return [...new Set(cards.map(({ modelId }) => modelId))].flatMap((ModelId) => {
    const element = description?.subcard(String(ModelId))?.getData('Resource');
    if (!isRecord(element)) return [];
    const Resource = copyOf(element as XmlValue);
    normalizeCardResource(Resource);
    return [{ ModelId, Resource }];
  });
}

export const buildLayerConfigs = (description: Description) =>
  ASSESS_LAYER_CONFIG_TYPES.flatMap((Type) => {
    const element = description?.layer(String(Type))?.getData();
    if (!isRecord(element)) return [];
    const { CalculateResource, CutoutGeneral, QualityEnhance } = copyOf(element as XmlValue);
    const resourcesOf = (section: unknown) => {
      const Resources = isRecord(section) ? section.Resources : undefined;
      for (const resources of elementsOf(Resources)) {
        for (const resource of makeList(resources, 'Resource')) makeList(resource, 'Unit');
      }
      return { Resources };
    };
    return [
      {
        Type,
        CalculateResource,
        CutoutGeneral: resourcesOf(CutoutGeneral),
        QualityEnhance: resourcesOf(QualityEnhance),
      },
    ];
  });

export function buildAssessDeviceConfig(description: Description) {
  const features = description?.feature();
  const read = (path: string) => features?.getData(path);
  const Support = read('LayerAlphaFunction.Support');
  const Editable = read('LayerAlphaFunction.Editable');
  return {
    LayerAlphaFunction: { Support, Editable, Enum: read('LayerAlphaFunction.Enum') },
    // Plug-ins expect both flags of the alpha function here too, not those of `LayerProperty`.
    LayerProperty: {
      Support,
      Editable,
      LayerMinCapacity: { CapacityMode: read('LayerProperty.LayerMinCapacity.CapacityMode') },
    },
  };
}
