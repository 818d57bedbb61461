/*
 * Draws a tree dropdown that is controlled from outside: the chosen key, the open state and the
 * unfolded branches all come in as props, and changes go out through the callbacks. Places are
 * turned into tree entries on each render. The same key lookup serves both directions, to show the
 * current value and to hand the chosen node to the caller.
 */
import { Tooltip } from 'antd';
import { KitIcon } from '../../../kit/controls/iconFont';
import { MixedSelect } from '../../../kit/controls/smallControls';
import { findHierarchyNodeByKey, type HierarchyNode } from './groupHierarchy';

const LIST_HEIGHT_PX = 280;

export interface HierarchyTreeSelectProps {
  tree: readonly HierarchyNode[];
  value: string;
  open: boolean;
  onOpenChange(isOpen: boolean): void;
  onChange(key: string, node: HierarchyNode): void;
  expandedKeys: ReadonlySet<string>;
  onExpandedKeysChange(keys: ReadonlySet<string>): void;
  /** The key of a place that looks as if it were under the pointer. */
  hoverKey?: string;
  /** The text that is shown while no place is chosen, or the chosen one is gone. */
  noneLabel: string;
  /** The name of the control, for screen readers. */
  label: string;
  nodeId?: string;
}

/** Chooses where a group lies among the others. */
export function HierarchyTreeSelect(props: HierarchyTreeSelectProps) {
  const { tree, value, open, expandedKeys, hoverKey } = props;

  // Recurses through `children`, so the entries have the same shape as the tree. `title` is the
  // row in the popup, with a tooltip for cut-off names, while `label` is the plain text that the
  // closed control shows through `treeNodeLabelProp`.
  const toEntry = (node: HierarchyNode): object => ({
    key: node.key,
    value: node.key,
    title: (
      <Tooltip title={node.title} mouseEnterDelay={0} mouseLeaveDelay={0}>
        <div className="ellipsis">{node.title}</div>
      </Tooltip>
    ),
    label: node.title,
    className: node.key === hoverKey ? 'group-place-hover' : undefined,
    children: node.children?.map(toEntry),
  });

  // A key that is not in the tree gives an undefined value, so the placeholder appears instead of
  // the raw key.
  return (
    <MixedSelect<string>
      className="group-place"
      classNames={{ popup: { root: 'group-places' } }}
      aria-label={props.label}
      data-tester-id="create-custom-group-hierarchy-select"
      data-figma-node-id={props.nodeId}
      placeholder={props.noneLabel}
      value={findHierarchyNodeByKey(tree, value)?.key}
      treeData={tree.map(toEntry)}
      treeNodeLabelProp="label"
      treeExpandedKeys={[...expandedKeys]}
      onTreeExpand={(keys) => props.onExpandedKeysChange(new Set(keys.map(String)))}
      switcherIcon={({ expanded }: { expanded?: boolean }) => (
        <KitIcon type={expanded ? 'icon-arrow-down-s-line' : 'icon-arrow-right-s-line'} />
      )}
      suffixIcon={
        <KitIcon
          type={open ? 'icon-arrow-up-s-line' : 'icon-arrow-down-s-line'}
          data-tester-id="create-custom-group-hierarchy-trigger"
        />
      }
      listHeight={LIST_HEIGHT_PX}
      open={open}
      onOpenChange={props.onOpenChange}
      onChange={(key) => {
        // An empty or unknown key is dropped, so `onChange` always gets a node that exists in the
        // present tree.
        const node = key && findHierarchyNodeByKey(tree, key);
        if (node) props.onChange(key, node);
      }}
    />
  );
}
