import { Tooltip } from 'antd';
import { KitIcon, type KitIconName } from '../../../kit/controls/iconFont';
import type { TesterIdProps } from '../../../kit/controls/testerId';
import { type PageMessageId, useFormatMessage } from '../../messages/lookup';
import './groupButtons.css';

export interface GroupButtonsProps {
  groupId: number;
  /** What the page can do with a group. Without one of these, its button is missing. */
  onGroupEdit?(groupId: number): void;
  onGroupDelete?(groupId: number): void;
}

/** The class of a group's buttons. A press on these does not open or close the group. */
export const GROUP_BUTTONS_CLASS = 'group-buttons';

/** The buttons of a group that the operator has made. */
export function GroupButtons({ groupId, onGroupEdit, onGroupDelete }: GroupButtonsProps) {
  if (!onGroupEdit && !onGroupDelete) return null;
  return (
    <span className={GROUP_BUTTONS_CLASS}>
      {onGroupEdit && (
        <GroupButton
          icon="icon-bianji"
          labelId="input-source-group-list-edit-group"
          onPress={() => onGroupEdit(groupId)}
          data-tester-id="acwOurI"
        />
      )}
      {onGroupDelete && (
        <GroupButton
          icon="icon-shanchu"
          labelId="input-source-group-list-delete-group"
          onPress={() => onGroupDelete(groupId)}
          data-tester-id="JrxZcDG"
        />
      )}
    </span>
  );
}

interface GroupButtonProps extends TesterIdProps {
  icon: KitIconName;
  labelId: PageMessageId;
  onPress(): void;
}

function GroupButton({ icon, labelId, onPress, ...testerId }: GroupButtonProps) {
  const label = useFormatMessage()({ id: labelId });
  return (
    <Tooltip title={label} classNames={{ root: 'input-source-group-list-tooltip-overlay' }}>
      <button
        type="button"
        aria-label={label}
        onClick={(event) => {
          event.stopPropagation();
          onPress();
        }}
        {...testerId}
      >
        <KitIcon type={icon} />
      </button>
    </Tooltip>
  );
}
