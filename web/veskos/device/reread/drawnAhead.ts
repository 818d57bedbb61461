import { hasChangesUnderWay } from '../../api/changes/optimisticChange';

type IsAhead = (sn: string) => boolean;

const sources = new Set<IsAhead>([hasChangesUnderWay]);

/** For whoever shows a change before the device has it: a read would take it back. Gives the function that ends it. */
export function holdRereadsWhile(isAhead: IsAhead): () => void {
  sources.add(isAhead);
  return () => void sources.delete(isAhead);
}

export const isDrawnAhead = (sn: string) => [...sources].some((isAhead) => isAhead(sn));
