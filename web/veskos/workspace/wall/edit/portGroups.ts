import type { WallCabinet, WallScene } from '../diagram/wallScene';

/** A cabinet in the chain of its port, as quick connection judges it. */
export interface PortGroupEntry {
  index: number;
  w: number;
  h: number;
  nodeType: 'RecvCard' | 'EmptyRecvCard';
}

/** Sorts the chosen cabinets by their ports. */
export const getPortGroup = (scene: WallScene, selection: ReadonlySet<string>): PortGroupEntry[][] =>
  scene.chains
    .map(({ cabinets }) => cabinets.filter(({ key }) => selection.has(key)).map(toEntry))
    .filter((group) => group.length > 0);

const toEntry = ({ record, width, height, angle }: WallCabinet): PortGroupEntry => {
  const isTurned = angle % 180 !== 0;
  return {
    index: record?.cabinetIndex ?? 0,
    w: isTurned ? height : width,
    h: isTurned ? width : height,
    nodeType: record ? 'RecvCard' : 'EmptyRecvCard',
  };
};

/**
 * Whether these cabinets can be connected quickly: each group has at least two of them, which follow one another on the
 * cable and are all of one size and kind.
 */
export function checkSubArraysContinuous(groups: readonly (readonly PortGroupEntry[])[]): boolean {
  const kind = groups[0]?.[0]?.nodeType;
  if (!kind || kind === 'EmptyRecvCard') return false;
  return groups.every((group) => {
    const [first, ...others] = group.toSorted((a, b) => a.index - b.index);
    if (!first || others.length === 0) return false;
    return others.every(
      ({ index, w, h, nodeType }, at) =>
        index === first.index + at + 1 && w === first.w && h === first.h && nodeType === kind,
    );
  });
}
