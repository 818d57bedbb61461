import { isRecord } from '../../../common/isRecord';
import type { PresetParam } from '../../foundation/enums/presetParams';
import type { Description } from '../utils/xml/readers';

/** An option of the tree from which the operator chooses what a preset holds, with those below it. */
export interface ParamNode extends PresetParam {
  children: ParamNode[];
}

/** The value below which the settings of the inputs lie. */
const INPUT_PARAM = '1-1-3';

export const isInputParam = (value: string) => value === INPUT_PARAM || value.startsWith(`${INPUT_PARAM}-`);

/** Whether a setting belongs to inputs or screens. Loading it into the preview changes the programme, too. */
export const isSharedParam = ({ value, description }: PresetParam) =>
  isInputParam(value) || description.startsWith('preset-param-screen');

/** Lists the options of a tree, those below an option before it. */
export function flattenParamTree(tree: unknown): unknown[] {
  if (Array.isArray(tree)) return tree.flatMap(flattenParamTree);
  if (!isRecord(tree)) return tree === undefined || tree === null ? [] : [tree];
  const { node, ...option } = tree;
  if (node !== undefined) return [...flattenParamTree(node), ...flattenParamTree(option)];
  return [{ value: tree.value, description: tree.description }];
}

const isOption = (option: unknown): option is PresetParam =>
  isRecord(option) && typeof option.value === 'string' && typeof option.description === 'string';

/** Lists all that a preset of this device can hold. Older devices offer no choice. */
export const listPresetParams = (description: Description): PresetParam[] =>
  flattenParamTree(description?.preset()?.data).filter(isOption);

export function readParamTree(description: Description): ParamNode[] {
  const toNodes = (tree: unknown): ParamNode[] =>
    [tree].flat().flatMap((node) => {
      if (!isRecord(node) || !isOption(node)) return [];
      return { value: node.value, description: node.description, children: toNodes(node.node) };
    });
  return toNodes(description?.preset()?.data);
}

/** Joins options of the same value. */
export function mergeParamTrees(nodes: readonly ParamNode[]): ParamNode[] {
  const merged = new Map<string, ParamNode>();
  for (const node of nodes) {
    const known = merged.get(node.value);
    merged.set(node.value, {
      ...node,
      children: mergeParamTrees([...(known?.children ?? []), ...node.children]),
    });
  }
  return [...merged.values()];
}
