// Reduces the smaller sections of a device to what a plug-in reads of them.
import { VpuBorrowMode, VpuValidity } from '../../../foundation/enums/cards';
import type { DeviceState } from '../../../foundation/stores/deviceSections';
import type { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import type { CanvasInfo } from '../../../foundation/types/topology';
import { ASSESS_PREFERRED_CARD_MODEL, type AssessBaseInfo } from './interfaceCache';

/**
 * A picture needs a numeric id, which may be 0, and its general section; otherwise it is left out.
 */
export const buildPictureCache = (pictures: readonly { pictureId?: unknown; general?: unknown }[] = []) =>
  pictures
    .filter(({ pictureId, general }) => typeof pictureId === 'number' && general)
    .map(({ pictureId, general }) => ({ pictureId, general }));

/**
 * The model is that of the first card found in the canvas's slot, without the preference that
 * interfaces have for one model. It stays undefined if no card sits there.
 */
export const buildCanvasCache = (canvases: readonly CanvasInfo[], { subcards = [] }: AssessBaseInfo) =>
  canvases.map(({ canvasID, slotID, canvasIndex, canvasSize }) => ({
    canvasId: canvasID,
    canvasIDObj: { slotId: slotID, canvasIndex, nodeId: slotID },
    canvasSize,
    subCardModelId: subcards.find(({ slotId }) => slotId === slotID)?.modelId,
  }));

/**
 * `id` and `type` are unknown here because `isKnown` checks them at run time.
 */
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
 * Checks the types and not the values, so an id or type of 0 counts as known.
 */
const isKnown = ({ id, type }: LiveBkgEntry) => typeof id === 'number' && typeof type === 'number';

/**
 * Entries and their parts pass the same check, and an entry may end up with an empty list. A part
 * without `primary` stands for its own source: id 3 and type 2 give `sourceId` 3 and `sourceType`
 * 2. The two fall back separately, so a `primary` with just an id keeps it and takes the type from
 * the part.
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
