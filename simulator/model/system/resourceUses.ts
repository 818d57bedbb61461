/*
 * Finds out who uses a resource and who bears a name. For uses, a category and an id are first
 * translated into the sources as which a layer could show the resource, and layers and presets are
 * then matched against these. For names, the records of a category are reduced to pairs of id and
 * name and filtered. Both ways end in the same form, a list of uses with type, id and name.
 */
import type { ResourceUse } from '../../../web/veskos/api/contract/system/resourceQueries';
import { LayerSourceType, ResourceCategory } from '../../../web/veskos/foundation/enums/source';
import type { InterfaceRecord } from '../../../web/veskos/foundation/types/interface';
import type { LayerRecord, SourceReference } from '../../../web/veskos/foundation/types/layer';
import { findInterface, isInput, isOutput, isSameSource, listCrops } from '../interfaces/lookups';
import { listLayersOfSource } from '../layers/layerSources';
import { findScreenOfOutput } from '../screens/lookups';
import type { DeviceState, ServiceState } from '../state';

const { inputOutputInterface, inputInterface, outputInterface, screenType, layerType, sceneType } = ResourceCategory;

/** The kinds of source as which a layer shows a resource. */
const SOURCE_TYPES: Partial<Record<ResourceCategory, LayerSourceType[]>> = {
  [inputOutputInterface]: [LayerSourceType.input, LayerSourceType.internal],
  [inputInterface]: [LayerSourceType.input, LayerSourceType.internal],
  [ResourceCategory.cropSource]: [LayerSourceType.crop],
  [ResourceCategory.joinSource]: [LayerSourceType.splice],
  [ResourceCategory.inlaySource]: [LayerSourceType.internal],
  [ResourceCategory.imageType]: [LayerSourceType.BKG, LayerSourceType.Logo, LayerSourceType.pictureOSD],
  [screenType]: [LayerSourceType.PGM, LayerSourceType.PVW],
};

/** The screen of an output, and the layers and presets that show a source. A preset also uses its screens. */
export function listUses(device: DeviceState, category: ResourceCategory, id: number): ResourceUse[] {
  const sources = listSources(device, category, id);
  // For other categories this is false, which the result below treats like an output without a
  // screen.
  const screen = [inputOutputInterface, outputInterface].includes(category) && findScreenOfOutput(device, id);
  // The set lists a layer once even if several sources lead to it.
  const layers = new Set(sources.flatMap((source) => listLayersOfSource(device, source)));
  // What a layer asked for counts, not what stood in for it when the preset was saved: a preset brings that back.
  const asksForIt = ({ source }: LayerRecord) => sources.some((each) => isSameSource(each, source.primary));
  // Each preset is tested once as a whole, so it appears once however many of its layers match.
  const presets = device.presetList.filter(
    (preset) =>
      preset.layers.some(asksForIt) ||
      (category === screenType && preset.screens.some(({ screenId }) => screenId === id)),
  );
  // The parts keep their order: screen, layers, presets. Each use states its own type, as the ids
  // of different kinds may coincide.
  return [
    ...(screen ? [{ type: screenType, id: screen.screenId, name: screen.name }] : []),
    ...[...layers].map(({ layerId, general }) => ({ type: layerType, id: layerId, name: general.name })),
    ...presets.map(({ serial, name }) => ({ type: sceneType, id: serial, name })),
  ];
}

/** The sources that show a resource. An input is shown through its crops too. */
function listSources(device: DeviceState, category: ResourceCategory, sourceId: number): SourceReference[] {
  // A category without an entry, such as outputInterface, has no sources, so no layer is found for
  // it and only the screen of the output remains.
  const types = SOURCE_TYPES[category] ?? [];
  // Crops are looked for only if the category covers inputs. The empty list stands in both for
  // other categories and for an interface that is not found.
  const crops = (types.includes(LayerSourceType.input) && findInterface(device, sourceId)?.crops) || [];
  // Input 5 with the crop 1002 gives three sources: 5 as input, 5 as internal and 1002 as crop.
  return [
    ...types.map((sourceType) => ({ sourceId, sourceType })),
    ...crops.map(({ cropId }) => ({ sourceId: cropId, sourceType: LayerSourceType.crop })),
  ];
}

/**
 * The whole name must match, including case, and all bearers are returned if several share it.
 * Preset groups belong to the service and not to a device, which is why both states are needed.
 */
export const listBearersOfName = (
  state: ServiceState,
  device: DeviceState,
  type: ResourceCategory,
  name: string,
): ResourceUse[] =>
  (type === ResourceCategory.sceneGroup ? listGroupNames(state) : listNames(device, type))
    .filter(([, borne]) => borne === name)
    .map(([id]) => ({ type, id, name }));

const listGroupNames = ({ presetGroups }: ServiceState) =>
  presetGroups.map(({ groupId, name }): [number, string] => [groupId, name]);

/**
 * Reduces records of different shapes to pairs, so that the caller can filter them all in the same
 * way.
 */
function listNames(device: DeviceState, category: ResourceCategory): [id: number, name: string][] {
  const ofInterface = ({ interfaceId, general }: InterfaceRecord): [number, string] => [interfaceId, general.name];
  switch (category) {
    case inputOutputInterface:
      return device.interfaceList.map(ofInterface);
    case inputInterface:
      return device.interfaceList.filter(isInput).map(ofInterface);
    case outputInterface:
      return device.interfaceList.filter(isOutput).map(ofInterface);
    case ResourceCategory.cropSource:
      // Crops are kept with their inputs and not in a list of the device, so they are gathered
      // first.
      return listCrops(device).map(({ cropId, name }) => [cropId, name]);
    case ResourceCategory.groupSource:
      return device.inputSourceGroupList.map(({ groupId, groupName }) => [groupId, groupName]);
    case ResourceCategory.imageType:
      return device.pictureList.map(({ pictureId, general }) => [pictureId, general.name]);
    case screenType:
      return device.screenList.map(({ screenId, name }) => [screenId, name]);
    case layerType:
      return device.layerList.map(({ layerId, general }) => [layerId, general.name]);
    case sceneType:
      return device.presetList.map(({ serial, name }) => [serial, name]);
    // A category that is not handled here has no bearers, which gives an empty answer and no
    // error.
    default:
      return [];
  }
}
