// What the operator does to a merged source before it is saved.
import { clamp } from '../../../common/clamp';
import type { Size } from '../../../common/geometry/shapes';
import type { Body } from '../../api/contract/index';
import type { InterfaceType } from '../../foundation/enums/interface';
import type { MessageId } from '../../foundation/messages/lookup';
import type { InterfaceRecord } from '../../foundation/types/interface';
import {
  buildMergedSourceSlot,
  findLayoutOf,
  getMergedFrameRate,
  type MergedLayoutFeature,
  type MergedSource,
  type MergedSourceSlot,
} from './mergedCells';

export interface MergedSourceDraft {
  name: string;
  /** The id of the layout. */
  layoutId: number;
  /** All inputs have this type. Without one, the first input decides. */
  type?: InterfaceType;
  /** The inputs, row by row. */
  cells: readonly (number | undefined)[];
  /** The cell that the next input goes into. */
  active: number;
  size: Size;
}

const emptyCells = ({ Row, Column }: MergedLayoutFeature) => Array<undefined>(Row * Column).fill(undefined);

/** Begins a new merged source. */
export function startMergedSource(layout: MergedLayoutFeature): MergedSourceDraft {
  const { Width: width = 0, Height: height = 0 } = layout.Rectangle[0] ?? {};
  return { name: '', layoutId: layout.PitId, cells: emptyCells(layout), active: 0, size: { width, height } };
}

/** Begins with a merged source as it is stored. */
export function openMergedSource(
  { sourceName, sources }: MergedSource,
  layouts: readonly [MergedLayoutFeature, ...MergedLayoutFeature[]],
  interfaces: readonly InterfaceRecord[],
): MergedSourceDraft {
  const cells = sources.toSorted((a, b) => a.pos.y - b.pos.y || a.pos.x - b.pos.x);
  const [first] = cells;
  const { width = 0, height = 0 } = first?.pos ?? {};
  return {
    name: sourceName,
    active: 0,
    size: { width, height },
    layoutId: (findLayoutOf(cells, layouts) ?? layouts[0]).PitId,
    type: interfaces.find(({ interfaceId }) => interfaceId === first?.id)?.type,
    cells: cells.map(({ id }) => id),
  };
}

/** Another layout keeps the inputs that it has room for. */
export function withLayout(draft: MergedSourceDraft, layout: MergedLayoutFeature): MergedSourceDraft {
  const chosen = draft.cells.filter((id) => id !== undefined);
  const cells = emptyCells(layout).map((_, at) => chosen[at]);
  return { ...draft, layoutId: layout.PitId, cells, active: Math.max(cells.indexOf(undefined), 0) };
}

/** Inputs of different types have no common timing, so another type begins with empty cells. */
export const withType = (draft: MergedSourceDraft, type: InterfaceType | undefined): MergedSourceDraft =>
  type === draft.type ? draft : { ...draft, type, cells: draft.cells.map(() => undefined), active: 0 };

/** Puts an input into the active cell, and goes on to the next empty one. An input fills one cell only. */
export function withInput(draft: MergedSourceDraft, { interfaceId, type }: InterfaceRecord): MergedSourceDraft {
  const fitting = withType(draft, type);
  const cells = fitting.cells.map((id) => (id === interfaceId ? undefined : id)).with(fitting.active, interfaceId);
  const next = cells.indexOf(undefined);
  return { ...fitting, cells, active: next < 0 ? fitting.active : next };
}

export const withoutInput = (draft: MergedSourceDraft, at: number): MergedSourceDraft => ({
  ...draft,
  cells: draft.cells.with(at, undefined),
  active: at,
});

const listChosen = ({ cells }: MergedSourceDraft, interfaces: readonly InterfaceRecord[]) =>
  cells.flatMap((id) => interfaces.find(({ interfaceId }) => interfaceId === id) ?? []);

/** The layout of a draft, with the limits for its cells as they are now. */
export function getDraftSlot(
  draft: MergedSourceDraft,
  layout: MergedLayoutFeature,
  interfaces: readonly InterfaceRecord[],
): MergedSourceSlot {
  const rate = getMergedFrameRate(listChosen(draft, interfaces));
  return buildMergedSourceSlot(layout, 1, rate || undefined, draft.size);
}

/** Both sides share the bandwidth, so the side that was not changed gives way. */
export function withSize(
  draft: MergedSourceDraft,
  change: Partial<Size>,
  layout: MergedLayoutFeature,
  interfaces: readonly InterfaceRecord[],
): MergedSourceDraft {
  const next = { ...draft, size: { ...draft.size, ...change } };
  const { maxWidth, maxHeight, minWidth, minHeight } = getDraftSlot(next, layout, interfaces).rect;
  const { width, height } = next.size;
  return {
    ...next,
    size:
      change.width === undefined
        ? { height, width: clamp(width, minWidth, Math.max(maxWidth, minWidth)) }
        : { width, height: clamp(height, minHeight, Math.max(maxHeight, minHeight)) },
  };
}

/** Why a draft cannot be saved. */
export function findDraftFlaw(
  draft: MergedSourceDraft,
  slot: MergedSourceSlot,
  takenNames: readonly string[],
): MessageId | undefined {
  const { width, height } = draft.size;
  const { minWidth, minHeight, maxWidth, maxHeight } = slot.rect;
  if (draft.cells.includes(undefined)) return 'mosaic-merged-source-incomplete';
  if (!draft.name.trim()) return 'mosaic-merged-source-unnamed';
  if (takenNames.includes(draft.name.trim())) return 'common-name-repeat-msg';
  const isFitting = width >= minWidth && height >= minHeight && width <= maxWidth && height <= maxHeight;
  return isFitting ? undefined : 'mosaic-merged-source-too-large';
}

/** What a draft asks a device for. The number follows just before each request, as other consoles take numbers too. */
export type UnnumberedRequest = Omit<Body<'PUT interface/mosaic-source'>, 'mosaicId'>;

export function toMergedRequest(
  { name, cells, size }: MergedSourceDraft,
  { point: { col } }: MergedSourceSlot,
): UnnumberedRequest {
  return {
    name: name.trim(),
    sources: cells.flatMap((interfaceId, at) =>
      interfaceId === undefined
        ? []
        : {
            interfaceId,
            position: { x: (at % col) * size.width, y: Math.floor(at / col) * size.height, ...size },
          },
    ),
  };
}

/** Gives a request the number of its merged source, or for a new one the first that is free. */
export function withNumber(
  request: UnnumberedRequest,
  known: readonly MergedSource[],
  stored: MergedSource | undefined,
): Body<'PUT interface/mosaic-source'> {
  const numbers = known.map(({ mosaicId }) => mosaicId);
  const own = known.find(({ interfaceId }) => interfaceId === stored?.interfaceId);
  let free = 1;
  while (numbers.includes(free)) free++;
  return { ...request, mosaicId: own?.mosaicId ?? free };
}
