import type { Description } from '../../../device/utils/xml/readers';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import type { DeviceManagerBase } from '../../../foundation/stores/deviceStores';
import type { DeviceRecord, SubcardRecord } from '../../../foundation/types/device';
import {
  buildCanvasCache,
  buildLiveBkgCache,
  buildPictureCache,
  buildVpuSlotRelations,
} from '../caches/buildCachePatch';
import { buildAssessDeviceConfig, buildLayerConfigs, buildSubCardConfigs } from '../caches/capabilityConfigs';
import {
  type AssessBaseInfo,
  buildCropSourceCache,
  buildInterfaceCache,
  type InitDataMode,
  splitAssessInterfaces,
} from '../caches/interfaceCache';
import { normalizeAssessLayers } from '../caches/layerCache';
import { type AssessableScreen, buildScreenCache, type LedCanvasesByScreen } from '../caches/screenCache';

export type AssessDevices = Pick<DeviceManagerBase, 'getDeviceStoreByKey'>;

/** What the payload needs besides the sections of the device's store. */
export interface PayloadContext {
  description: Description;
  initDataMode: InitDataMode;
  ledCanvases?: LedCanvasesByScreen;
  /** The screens that the page has given. They go before those that the device reported. */
  authoritativeScreens?: readonly AssessableScreen[];
}

export type AssessInitPayload = ReturnType<typeof buildInitPayload>;

export const isVpuSupported = (description: Description) => description?.supports('Features.Device.VPU') ?? false;

/**
 * Joins the cards of the base information with those of the card list, which are newer. A card is known by slot and
 * model together.
 */
export function mergeSubcards(base: AssessBaseInfo | undefined, cards: readonly SubcardRecord[] = []): SubcardRecord[] {
  const merged = new Map<string, SubcardRecord>();
  for (const card of [...(base?.subcards ?? []), ...cards]) {
    if (card.slotId === undefined && card.modelId === undefined) continue;
    merged.set(`${card.slotId ?? ''}:${card.modelId ?? ''}`, card);
  }
  return [...merged.values()];
}

export function getAssessDeviceBaseInfo(devices: AssessDevices, sn: string, given?: DeviceRecord): AssessBaseInfo {
  const base: AssessBaseInfo | undefined = given ?? devices.getDeviceStoreByKey(sn, DeviceStoreKey.baseInfo);
  return { ...base, subcards: mergeSubcards(base, devices.getDeviceStoreByKey(sn, DeviceStoreKey.subcardList)) };
}

/** Tells a plug-in the whole state of its device at once. Later changes go to it cache by cache. */
export function buildInitPayload(devices: AssessDevices, sn: string, given: DeviceRecord, context: PayloadContext) {
  const { description, initDataMode, ledCanvases, authoritativeScreens } = context;
  const base = getAssessDeviceBaseInfo(devices, sn, given);
  const read = <Key extends DeviceStoreKey>(key: Key) => devices.getDeviceStoreByKey(sn, key);
  const canvases = read(DeviceStoreKey.canvasList) ?? [];
  const { devicesInterfaceList, storeCropSource } = splitAssessInterfaces(read(DeviceStoreKey.interfaceList));
  const vpu = read(DeviceStoreKey.vpu);

  return {
    layers: normalizeAssessLayers(read(DeviceStoreKey.layerList) ?? []),
    screens: buildScreenCache(
      authoritativeScreens ?? read(DeviceStoreKey.screenList) ?? [],
      ledCanvases,
      initDataMode === 'canvas' ? { source: 'normal-screen', canvases } : { source: 'device-store' },
    ),
    interfaces: buildInterfaceCache(devicesInterfaceList, base, initDataMode),
    cropSources: buildCropSourceCache(storeCropSource),
    pictures: buildPictureCache(read(DeviceStoreKey.pictureList)),
    livebkgs: buildLiveBkgCache(read(DeviceStoreKey.liveBkgSourceList) ?? []),
    subCardConfigs: buildSubCardConfigs(base.subcards ?? [], description),
    layerConfigs: buildLayerConfigs(description),
    deviceWorkMode: base.mode?.workMode,
    deviceConfig: buildAssessDeviceConfig(description),
    canvas: buildCanvasCache(canvases, base),
    layerWorkMode: base.layerMode,
    senderCapacityMode: base.senderCapacityInfo?.capacity,
    ...(isVpuSupported(description) && vpu && { vpuSlotConfig: buildVpuSlotRelations(vpu) }),
  };
}

/** The plug-in refuses to judge without the resources of every card, so a card without them is named here. */
export function getMissingCardModels({ subcards = [] }: AssessBaseInfo, { subCardConfigs }: AssessInitPayload) {
  const expected = new Set(subcards.map(({ modelId }) => Number(modelId)).filter((id) => id > 0));
  const resolvedModelIds = subCardConfigs.map(({ ModelId }) => ModelId);
  const missingModelIds = [...expected].filter((id) => !resolvedModelIds.includes(id));
  return { expectedModelIds: [...expected], resolvedModelIds, missingModelIds };
}

/** The digest by which an unchanged cache is recognised. */
export function digestCacheData(data: unknown): string {
  try {
    return JSON.stringify(data);
  } catch {
    return String(data);
  }
}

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

/** Describes for the log what a plug-in was told of its screens. */
export const summarizeScreens = (screens: ReturnType<typeof buildScreenCache>) =>
  screens.map(({ guid, screenId, screenIdObj, mosaic }) => ({
    guid,
    screenId,
    screenType: screenIdObj?.type,
    outputCount: mosaic.outputs.length,
    outputs: mosaic.outputs,
  }));
