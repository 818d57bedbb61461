import { create } from 'zustand';
import type { Point } from '../../../common/geometry/shapes';
import { SourceType } from '../../model/enums';
import { DEFAULT_SOURCE_TYPE, type SignalRecord } from '../../sources/model/records';

interface SourceDrag {
  /** What the operator drags out of the list, and where the pointer is. */
  held?: { signal: Partial<SignalRecord>; point: Point };
}

/** The drag of a source from the list to a layer of the canvas. */
export const useSourceDrag = create<SourceDrag>(() => ({}));

type DropTarget = (signal: Partial<SignalRecord>, point: Point) => void;
const targets = new Set<DropTarget>();

/** Calls the target when a source is dropped, wherever that is. A drag that was given up is no drop. */
export function onSourceDrop(target: DropTarget): () => void {
  targets.add(target);
  return () => void targets.delete(target);
}

export const dragSource = (signal: Partial<SignalRecord>, point: Point) =>
  useSourceDrag.setState({ held: { signal, point } });

/** Ends the drag. Without a point it was given up. */
export function dropSource(signal: Partial<SignalRecord>, point?: Point): void {
  useSourceDrag.setState({ held: undefined });
  if (point) for (const target of targets) target(signal, point);
}

/** The source that a layer has to show for one of the list. A crop is a source by itself. */
export const toLayerSource = ({ interfaceId, cropId, sourceType = DEFAULT_SOURCE_TYPE }: Partial<SignalRecord>) =>
  Number(cropId) > 0
    ? { sourceId: Number(cropId), sourceType: SourceType.crop }
    : { sourceId: interfaceId ?? 0, sourceType };
