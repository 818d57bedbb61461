import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { KitIcon } from '../../../kit/controls/iconFont';
import { useFormatMessage } from '../../messages/lookup';
import { TipButton } from './TipButton';

export const GROUP_LIST_TOOLTIP_CLASS = 'input-source-group-list-tooltip-overlay';

interface GroupActionsProps {
  disabled: boolean;
  isAllExpanded: boolean;
  onAdd(): void;
  onToggleAll(): void;
}

/** The buttons that make a new group, and open or close all groups. */
export function GroupActions({ disabled, isAllExpanded, onAdd, onToggleAll }: GroupActionsProps) {
  const formatMessage = useFormatMessage();
  const label = formatMessage({
    id: isAllExpanded ? 'input-source-group-list-collapse-all' : 'input-source-group-list-expand-all',
  });
  return (
    <div className="input-source-group-list__actions">
      <KitButton disabled={disabled} icon={<KitIcon type="icon-add-line" />} onClick={onAdd}>
        {formatMessage({ id: 'input-source-group-list-add-group' })}
      </KitButton>
      <TipButton
        tip={label}
        label={label}
        disabled={disabled}
        tooltipOverlayClassName={GROUP_LIST_TOOLTIP_CLASS}
        data-tester-id="KSysUNs"
        onClick={onToggleAll}
      >
        {isAllExpanded ? (
          <KitIcon type="icon-yijianshouqi" data-tester-id="8esL77f" />
        ) : (
          <KitIcon type="icon-yijianzhankai" data-tester-id="peTT6vN" />
        )}
      </TipButton>
    </div>
  );
}
