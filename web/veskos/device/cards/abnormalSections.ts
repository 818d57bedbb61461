import { SelfTestState } from '../../foundation/enums/diagnostics';

interface SectionItem {
  type: number | string;
  state: SelfTestState;
}

interface Part<Item extends SectionItem> {
  slotId: number;
  modelId: number;
  type?: number | string;
  name?: string;
  value?: string;
  state?: number;
  section: readonly Item[];
}

export interface FaultNode<Item> {
  id: number | string;
  type?: number | string;
  name: number | string;
  value?: string;
  state?: number;
  children: readonly (FaultNode<Item> | Fault<Item>)[];
}

export type Fault<Item> = Item & { id: string };

let lastItem = 0;

/**
 * Makes a tree of the faults that a self-check has found: the parts of the device, below each the kinds of its faulty
 * sections, and the sections themselves. The kinds of a part without a name take its place.
 */
export const buildAbnormalSectionTree = <Item extends SectionItem>(parts: readonly Part<Item>[]): FaultNode<Item>[] =>
  parts.flatMap((part, at): FaultNode<Item>[] => {
    const { slotId, modelId, type, name, value, state, section } = part;
    const faults = section
      .filter((item) => item.state !== SelfTestState.normal)
      .map((item) => ({ ...item, id: `ITEM_${++lastItem}` }));
    const kinds = [...new Set(faults.map((item) => item.type))].map((kind) => {
      const children = faults.filter((item) => item.type === kind);
      const isAllOne = children.every((item) => item.state === 1);
      return { id: kind, type: kind, name: kind, value: '', state: isAllOne ? 1 : 0, children };
    });
    return name ? [{ id: `${slotId}-${modelId}-${at}`, type, name, value, state, children: kinds }] : kinds;
  });
