import { Tooltip } from 'antd';
import { useRef, useState } from 'react';
import { KitIcon } from '../../../../kit/controls/iconFont';
import { joinClasses } from '../../../../kit/controls/joinClasses';
import type { TreeGroup } from '../../model/groupTree';
import { GROUP_ID_ATTRIBUTE } from '../../rows/listViewport';
import { GroupButtons, type GroupButtonsProps } from '../GroupButtons';
import { useSourceGroupController } from '../SourceGroupControllerContext';
import { resolveLiveGroupName } from './liveSignals';

export interface TreeGroupTitleProps extends Omit<GroupButtonsProps, 'groupId'> {
  node: TreeGroup;
  /** The groups that the operator has made, which can be changed. */
  customGroupIds: ReadonlySet<number>;
  disabled?: boolean;
}

/** The name of a group in the tree, with what can be done to the group. */
export function TreeGroupTitle({ node, customGroupIds, onGroupEdit, onGroupDelete, disabled }: TreeGroupTitleProps) {
  const name = resolveLiveGroupName(node, useSourceGroupController());
  const canChange = !disabled && customGroupIds.has(node.groupId);
  return (
    <div
      className={joinClasses('tree-group-title', disabled && 'tree-group-title--disabled')}
      {...{ [GROUP_ID_ATTRIBUTE]: node.groupId }}
    >
      <KitIcon type="icon-wenjianjia" />
      <CutName name={name} />
      {canChange && <GroupButtons groupId={node.groupId} onGroupEdit={onGroupEdit} onGroupDelete={onGroupDelete} />}
    </div>
  );
}

/** A name that may be cut off. Its tooltip then has all of it. */
function CutName({ name }: { name: string }) {
  const line = useRef<HTMLSpanElement>(null);
  const [isTold, setTold] = useState(false);
  const isCut = () => !!line.current && line.current.scrollWidth > line.current.clientWidth;
  return (
    <Tooltip
      title={name}
      open={isTold}
      onOpenChange={(isOpen) => setTold(isOpen && isCut())}
      mouseEnterDelay={0}
      mouseLeaveDelay={0}
    >
      <span ref={line} className="tree-group-title__name">
        {name}
      </span>
    </Tooltip>
  );
}
