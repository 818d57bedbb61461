import { Tooltip } from 'antd';
import { useRef, useState } from 'react';
import { KitIcon } from '../../../../kit/controls/iconFont';
import { joinClasses } from '../../../../kit/controls/joinClasses';
import type { TreeGroupRow } from '../../rows/treeRows';
import { GroupButtons, type GroupButtonsProps } from '../GroupButtons';

interface TreeGroupTitleProps extends Omit<GroupButtonsProps, 'groupId'> {
  row: TreeGroupRow;
  disabled?: boolean;
}

/** The name of a group in the tree, with what can be done to the group. */
export function TreeGroupTitle({ row, disabled, ...buttons }: TreeGroupTitleProps) {
  const { groupId, groupName, isCustom } = row;
  return (
    <div className={joinClasses('tree-group-title', disabled && 'tree-group-title--disabled')}>
      <KitIcon type="icon-wenjianjia" />
      <CutName name={groupName} />
      {isCustom && !disabled && <GroupButtons {...buttons} groupId={groupId} />}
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
