// Describes for the log what a plug-in was told at its start, and what that was made from.
import { isRecord } from '../../../../common/isRecord';
import type { Description } from '../../../device/utils/xml/readers';
import {
  readDeviceCanvasList,
  readDeviceInterfaceList,
  readDeviceLayerList,
  readDeviceLiveBkgSourceList,
  readDevicePictureList,
  readDeviceScreenList,
} from '../../../foundation/stores/readDeviceSections';
import { getConnectorIndex, splitAssessInterfaces } from '../caches/interfaceCache';
import type { AssessInitPayload } from './deviceCaches';
import { readAssessBaseInfo } from './deviceFacts';

/**
 * A lone record becomes a list of one, and anything that is neither a record nor a list becomes an
 * empty list, so callers can flatten without checking first.
 */
const recordsOf = (value: unknown) => (Array.isArray(value) ? value : [value]).filter(isRecord);

/** Tells which parts of a card's resources its description has. */
function describeResource(value: unknown) {
  // Anything but a record counts as no resource, which turns all four flags false instead of
  // throwing.
  const resource = isRecord(value) ? value : undefined;
  return {
    hasResource: resource !== undefined,
    hasSummary: resource?.Summary !== undefined,
    hasMaxCount: resource?.MaxCount !== undefined,
    hasResourceJoint: resource?.ResourceJoint !== undefined,
  };
}

/**
 * Summary, DeviceModes, Connectors and Connector may each be one record or a list, so every level
 * goes through recordsOf. The entries of connectorCounts stand in the order of the modes.
 */
function describeCardConfig({ ModelId, Resource }: AssessInitPayload['subCardConfigs'][number]) {
  const modes = recordsOf(Resource.Summary).flatMap(({ DeviceModes }) => recordsOf(DeviceModes));
  // Adds up the connectors over all groups of one mode: groups with 2 and 1 give 3, and a mode
  // without groups gives 0.
  const countConnectors = ({ Connectors }: Record<string, unknown>) =>
    recordsOf(Connectors).flatMap(({ Connector }) => recordsOf(Connector)).length;
  return {
    modelId: ModelId,
    ...describeResource(Resource),
    deviceModeCount: modes.length,
    connectorCounts: modes.map(countConnectors),
  };
}

/**
 * Timings and crop are reduced to whether they are there. The parts of interfaceIdObj are spread
 * in after interfaceId, so an equal key in it would win.
 */
function describeInterface(entry: AssessInitPayload['interfaces'][number]) {
  const { interfaceId, interfaceIdObj, auxiliaryInfo, actualTiming, presetTiming, crop } = entry;
  // Without connector information these four stay undefined, and the interface is still listed.
  const { subCardModelId, type: connectorType, interfaceType, workMode } = auxiliaryInfo?.connectorInfo ?? {};
  return {
    interfaceId,
    ...interfaceIdObj,
    subCardModelId,
    connectorType,
    interfaceType,
    workMode,
    hasActualTiming: Boolean(actualTiming),
    hasPresetTiming: Boolean(presetTiming),
    hasCrop: Boolean(crop),
  };
}

/**
 * Each output is copied with all its fields, and the two flags are added after them.
 */
const describeScreen = ({ guid, screenId, screenIdObj, mosaic }: AssessInitPayload['screens'][number]) => ({
  guid,
  screenId,
  screenType: screenIdObj?.type,
  outputCount: mosaic.outputs.length,
  outputs: mosaic.outputs.map((output) => ({ ...output, hasPos: Boolean(output.pos), hasCrop: Boolean(output.crop) })),
});

/**
 * Sets counts from the stores beside counts from the payload, to show where entries were lost. The
 * stores are read at the time of this call, so a change since the payload was built shows up as a
 * difference too. Equal numbers are not always due: the screens in the stores include those
 * switched off, which the payload leaves out.
 */
export function describeInitPayload(sn: string, payload: AssessInitPayload, description: Description) {
  // These are the merged cards from which buildInitPayload also makes the card configurations.
  const { subcards } = readAssessBaseInfo(sn);
  // Used for two lists below. A canvas with slot 3 and no card model is named in both, while one
  // without a slot is never called missing. Slot 0 counts as a slot, since only undefined is
  // excluded.
  const canvases = payload.canvas.map(({ canvasId, canvasIDObj, subCardModelId }) => ({
    canvasId,
    slotId: canvasIDObj.slotId,
    subCardModelId,
  }));
  // Looks the model up in the feature description itself, with the same flags as for the payload's
  // configurations, so that the two can be compared. It runs once for each different model: cards
  // of models 5, 5 and 8 give two entries.
  const describeCardXml = (modelId: number) => {
    const card = description?.subcard(String(modelId));
    return { modelId, hasSubcardXml: card !== undefined, ...describeResource(card?.getData('Resource')) };
  };
  return {
    sn,
    sourceCounts: {
      subcards: subcards.length,
      interfaces: readDeviceInterfaceList(sn).length,
      screens: readDeviceScreenList(sn).length,
      layers: readDeviceLayerList(sn).length,
      pictures: readDevicePictureList(sn).length,
      livebkgs: readDeviceLiveBkgSourceList(sn).length,
      canvas: readDeviceCanvasList(sn).length,
      cropSources: splitAssessInterfaces(readDeviceInterfaceList(sn)).storeCropSource.length,
    },
    payloadCounts: {
      subCardConfigs: payload.subCardConfigs.length,
      layerConfigs: payload.layerConfigs.length,
      layers: payload.layers.length,
      screens: payload.screens.length,
      interfaces: payload.interfaces.length,
      cropSources: payload.cropSources.length,
      pictures: payload.pictures.length,
      livebkgs: payload.livebkgs.length,
    },
    subcardSourceSummary: subcards.map(({ slotId, modelId, cardType, connectors = [] }) => ({
      slotId,
      modelId,
      type: cardType,
      connectorIndexes: connectors.map(getConnectorIndex),
    })),
    subCardConfigModelIds: payload.subCardConfigs.map(({ ModelId }) => ModelId),
    subCardConfigDetails: payload.subCardConfigs.map(describeCardConfig),
    layerConfigTypes: payload.layerConfigs.map(({ Type }) => Type),
    interfaceSummary: payload.interfaces.map(describeInterface),
    screenSummary: payload.screens.map(describeScreen),
    canvasSubCardModelIds: canvases.map(({ slotId, subCardModelId }) => ({ slotId, subCardModelId })),
    missingCanvasSubCardModelIds: canvases
      .filter(({ slotId, subCardModelId }) => slotId !== undefined && subCardModelId === undefined)
      .map(({ slotId, canvasId }) => ({ slotId, canvasId })),
    hasDeviceConfig: true,
    hasVpuSlotConfig: payload.vpuSlotConfig !== undefined,
    xml: {
      sn,
      hasReader: description !== undefined,
      hasConsume: description !== undefined,
      hasFeature: description?.feature() !== undefined,
      hasFeatureData: description?.feature()?.getData() !== undefined,
      subcards: [...new Set(subcards.map(({ modelId }) => modelId))].map(describeCardXml),
    },
  };
}

/**
 * The short form, taken from the payload alone, so later changes in the stores do not affect it.
 * The flag for the VPU is false when its cache was not built, either for want of VPU data or
 * because the description does not support it.
 */
export const summarizeInitPayload = (payload: AssessInitPayload) => ({
  layerCount: payload.layers.length,
  screenCount: payload.screens.length,
  interfaceCount: payload.interfaces.length,
  cropSourceCount: payload.cropSources.length,
  pictureCount: payload.pictures.length,
  liveBkgCount: payload.livebkgs.length,
  subCardConfigCount: payload.subCardConfigs.length,
  layerConfigCount: payload.layerConfigs.length,
  hasDeviceConfig: true,
  hasCanvas: payload.canvas.length > 0,
  hasVpuSlotConfig: payload.vpuSlotConfig !== undefined,
  deviceWorkMode: payload.deviceWorkMode,
  layerWorkMode: payload.layerWorkMode,
  senderCapacityMode: payload.senderCapacityMode,
});
