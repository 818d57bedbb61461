/*
 * Turns the sections of a device's store into the caches that its plug-in keeps. `buildCachePatch`
 * chooses a builder by the section's key and wraps the result with the type of the cache, or gives
 * nothing when the section does not concern the plug-in. The builders keep no state: they read
 * what they are given, drop unusable entries and return new lists. Crops are the exception in this
 * path, since they are part of the interfaces but fill a cache of their own, through
 * `buildCropSourcePatch`.
 */
import { VpuBorrowMode, VpuValidity } from '../../../foundation/enums/cards';
import { AssessCacheType } from '../../../foundation/enums/deviceData';
import type { DeviceState } from '../../../foundation/stores/deviceSections';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import type { InterfaceRecord } from '../../../foundation/types/interface';
import type { CanvasInfo } from '../../../foundation/types/topology';
import {
  ASSESS_PREFERRED_CARD_MODEL,
  type AssessBaseInfo,
  buildCropSourceCache,
  buildInterfaceCache,
  type InitDataMode,
  splitAssessInterfaces,
} from './interfaceCache';
import { normalizeAssessLayers } from './layerCache';
import { buildScreenCache, type LedCanvasesByScreen } from './screenCache';

/** The whole new content of one of the caches in which a plug-in keeps the state of its device. */
export interface AssessCachePatch {
  cacheType: AssessCacheType;
  data: readonly unknown[];
}

export interface CachePatchContext {
  deviceBaseInfo: AssessBaseInfo;
  ledScreenDataProvider?: (sn: string) => LedCanvasesByScreen | undefined;
  initDataMode: InitDataMode;
  /**
   * Read when the screens are built. The canvas cache takes its canvases from the changed section
   * instead.
   */
  canvases?: readonly CanvasInfo[];
  isSupportVPU: boolean;
}

type Section<Key extends DeviceStoreKey> = NonNullable<DeviceState[Key]>;

/**
 * Keeps an entry only if it has a numeric id and general data, and passes on just these two. An id
 * of 0 is kept, since the type is tested and not the value.
 */
export const buildPictureCache = (pictures: readonly { pictureId?: unknown; general?: unknown }[] = []) =>
  pictures
    .filter(({ pictureId, general }) => typeof pictureId === 'number' && general)
    .map(({ pictureId, general }) => ({ pictureId, general }));

/**
 * The slot also serves as the node: a canvas in slot 5 gets 5 for both. When no subcard sits in
 * that slot, the model id stays undefined and the canvas is still listed.
 */
export const buildCanvasCache = (canvases: readonly CanvasInfo[], { subcards = [] }: AssessBaseInfo) =>
  canvases.map(({ canvasID, slotID, canvasIndex, canvasSize }) => ({
    canvasId: canvasID,
    canvasIDObj: { slotId: slotID, canvasIndex, nodeId: slotID },
    canvasSize,
    subCardModelId: subcards.find(({ slotId }) => slotId === slotID)?.modelId,
  }));

interface LiveBkgEntry {
  id?: unknown;
  type?: unknown;
  capacity?: number;
}

interface LiveBkgPart extends LiveBkgEntry {
  name?: string;
  outputId?: number;
  primary?: { sourceId?: number; sourceType?: number };
}

/**
 * Tests for numbers rather than for truth, so that an id or a type of 0 counts as known.
 */
const isKnown = ({ id, type }: LiveBkgEntry) => typeof id === 'number' && typeof type === 'number';

/**
 * Entries without a numeric id and type are dropped at both levels, and gaps in the others are
 * filled. A source without a primary stands for itself: id 7 of type 2 gets the primary 7 of type
 * 2. Each half is filled separately, so a primary with only an id takes the type of its source.
 */
export const buildLiveBkgCache = (entries: readonly (LiveBkgEntry & { sourceList?: readonly LiveBkgPart[] })[]) =>
  entries.filter(isKnown).map(({ id, type, capacity = 0, sourceList = [] }) => ({
    id,
    type,
    capacity,
    sourceList: sourceList.filter(isKnown).map((source) => ({
      id: source.id,
      type: source.type,
      name: source.name ?? '',
      outputId: source.outputId ?? 0,
      primary: {
        sourceId: source.primary?.sourceId ?? source.id,
        sourceType: source.primary?.sourceType ?? source.type,
      },
      capacity: source.capacity ?? 0,
    })),
  }));

/** Lists the cards that have borrowed the resources of another one. */
export const buildVpuSlotRelations = (vpu: DeviceState[DeviceStoreKey.vpu]) =>
  (vpu?.relations ?? [])
    .filter(({ mode, valid = VpuValidity.valid }) => mode === VpuBorrowMode.borrowIn && valid === VpuValidity.valid)
    .map(({ slotId, relatedSlotId }) => ({
      dstSlotId: slotId,
      dstSlotIdModeId: ASSESS_PREFERRED_CARD_MODEL,
      srcSlotId: relatedSlotId,
      srcSlotIdModeId: ASSESS_PREFERRED_CARD_MODEL,
    }));

/** The crops have no section of their own: they follow a change of the interfaces. */
export const buildCropSourcePatch = (interfaces: readonly InterfaceRecord[] | undefined): AssessCachePatch => ({
  cacheType: AssessCacheType.cropSourceCache,
  data: buildCropSourceCache(splitAssessInterfaces(interfaces).storeCropSource),
});

/** Says what a plug-in is told when a section of its device has changed. Most sections concern no plug-in. */
export function buildCachePatch(
  sn: string,
  key: DeviceStoreKey,
  value: unknown,
  context: CachePatchContext,
): AssessCachePatch | undefined {
  const { deviceBaseInfo, initDataMode, canvases } = context;
  // A section that was emptied is an empty list to the plug-in.
  const list = (value ?? []) as never;
  // The cast above switches off type checking for `list`, so the caller must pair each key with
  // the value of that very section. A wrong pair would not be noticed by the compiler.
  switch (key) {
    case DeviceStoreKey.layerList:
      return { cacheType: AssessCacheType.layerCache, data: normalizeAssessLayers(list) };
    case DeviceStoreKey.screenList: {
      // Asked at each change of the screens, so the patch contains the LED canvases of that
      // moment. Without a provider the screens are built without them.
      const ledCanvases = context.ledScreenDataProvider?.(sn);
      return { cacheType: AssessCacheType.screenCache, data: buildScreenCache(list, ledCanvases, { canvases }) };
    }
    case DeviceStoreKey.interfaceList: {
      // Leaves the crops out. After a change of the interfaces the plug-in therefore needs the
      // patch of `buildCropSourcePatch` as well.
      const { devicesInterfaceList } = splitAssessInterfaces(list);
      return {
        cacheType: AssessCacheType.interfaceCache,
        data: buildInterfaceCache(devicesInterfaceList, deviceBaseInfo, initDataMode),
      };
    }
    case DeviceStoreKey.pictureList:
      return { cacheType: AssessCacheType.picCache, data: buildPictureCache(list) };
    case DeviceStoreKey.canvasList:
      return { cacheType: AssessCacheType.canvasCache, data: buildCanvasCache(list, deviceBaseInfo) };
    case DeviceStoreKey.liveBkgSourceList:
      return { cacheType: AssessCacheType.liveBKGCache, data: buildLiveBkgCache(list) };
    case DeviceStoreKey.vpu:
      // For a device without this support the result is the same as for a section that concerns no
      // plug-in.
      if (!context.isSupportVPU) return undefined;
      // Takes `value` instead of `list`, because this section is an object with relations and not
      // a list. Its builder handles a missing one itself.
      return {
        cacheType: AssessCacheType.vpuCache,
        data: buildVpuSlotRelations(value as Section<DeviceStoreKey.vpu> | undefined),
      };
    default:
      return undefined;
  }
}
