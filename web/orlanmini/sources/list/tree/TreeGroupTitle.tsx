import { Tooltip } from 'antd';
import { useRef, useState } from 'react';
import { KitIcon, type KitIconName } from '../../../../kit/controls/iconFont';
import { joinClasses } from '../../../../kit/controls/joinClasses';
import { type PageMessageId, useFormatMessage } from '../../../messages/lookup';
import type { TreeGroup } from '../../model/groupTree';
import { GROUP_ID_ATTRIBUTE } from '../../rows/listViewport';
import { useSourceGroupController } from '../SourceGroupControllerContext';
import { resolveLiveGroupName } from './liveSignals';

export interface TreeGroupTitleProps {
  node: TreeGroup;
  /** The groups that the operator has made. No other can be changed. */
  customGroupIds: ReadonlySet<number>;
  onGroupEdit?(groupId: number): void;
  onGroupDelete?(groupId: number): void;
  disabled?: boolean;
}

/** On the buttons of a group. A press there does not open or close it. */
export const GROUP_ACTIONS_CLASS = 'tree-group-title__actions';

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
      {canChange && (onGroupEdit || onGroupDelete) && (
        <span className={GROUP_ACTIONS_CLASS}>
          {onGroupEdit && (
            <GroupAction
              icon="icon-bianji"
              labelId="input-source-group-list-edit-group"
              onPress={() => onGroupEdit(node.groupId)}
            />
          )}
          {onGroupDelete && (
            <GroupAction
              icon="icon-shanchu"
              labelId="input-source-group-list-delete-group"
              onPress={() => onGroupDelete(node.groupId)}
            />
          )}
        </span>
      )}
    </div>
  );
}

/** A name that does not fit is told in full by its tooltip. */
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

function GroupAction({ icon, labelId, onPress }: { icon: KitIconName; labelId: PageMessageId; onPress(): void }) {
  const label = useFormatMessage()({ id: labelId });
  return (
    <Tooltip title={label}>
      <button
        type="button"
        aria-label={label}
        onClick={(event) => {
          event.stopPropagation();
          onPress();
        }}
      >
        <KitIcon type={icon} />
      </button>
    </Tooltip>
  );
}
