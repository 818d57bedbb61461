import type { Body } from '../../../api/contract/index';

/** A new value for one edge of a cabinet or of one of its modules. With 1 the edge is not corrected. */
export interface SeamChange {
  /** The guid of the screen. */
  screenId: string;
  /** The device of the cabinet. Another one of the screen may use the same id. */
  sn?: string;
  cabinetId: number;
  moduleId?: number;
  side: number;
  value: number;
}

const nameOf = ({ screenId, sn, cabinetId, moduleId, side }: SeamChange) =>
  [screenId, sn, cabinetId, moduleId, side].join();

/** Adds changes to a list. Of several for one edge only the newest counts. */
export const buildSeamChanges = (pending: readonly SeamChange[], earlier: readonly SeamChange[]): SeamChange[] => [
  ...new Map([...earlier, ...pending].map((change) => [nameOf(change), change])).values(),
];

export function buildSeamRequest(screenId: string, changes: readonly SeamChange[]): Body<'PUT vexhub/correction/seam'> {
  const own = changes.filter((change) => change.screenId === screenId);
  return { screenId, seams: own.map(({ screenId: _, ...seam }) => seam) };
}
