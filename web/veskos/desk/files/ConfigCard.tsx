import { Checkbox } from 'antd';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { KitInput } from '../../../kit/controls/textInputs';
import { useTypedText } from '../../../kit/controls/useTypedText';
import { ConfigUseState } from '../../foundation/enums/deskConfig';
import type { CustomConfigEntry } from '../../foundation/types/deskConfig';
import { IconButton } from '../../foundation/ui/IconButton';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';

const NAME_MAX_LENGTH = 28;

interface ConfigCardProps {
  entry: Pick<CustomConfigEntry, 'isDefault' | 'state'>;
  name: string;
  isSelected: boolean;
  /** Whether the configuration is ticked, while some are ticked for an action. A press then ticks this one. */
  isTicked?: boolean;
  /** Whether the configuration cannot take part in that action. */
  isBarred?: boolean;
  isRenaming?: boolean;
  onPress(): void;
  onEdit(): void;
  onApply?(): void;
  /** Begins the renaming. Without this function the name is fixed. */
  onRename?(): void;
  onNamed?(name: string): void;
  /** Ends the renaming, also when the operator has given it up. */
  onNameLeft?(): void;
}

/** A configuration or habit in a list. Its buttons show while it is the selected one. */
export function ConfigCard(props: ConfigCardProps) {
  const { entry, name, isSelected, isTicked, isBarred, isRenaming, onPress, onEdit, onApply, onRename } = props;
  const formatMessage = useFormatMessage();
  const isUsed = entry.state === ConfigUseState.used;
  const hasTools = isSelected && isTicked === undefined && !isRenaming;
  return (
    <li className="config-card list-row" data-selected={isSelected} data-barred={isBarred || undefined}>
      {isRenaming ? (
        <NameField name={name} onNamed={(next) => props.onNamed?.(next)} onEnd={() => props.onNameLeft?.()} />
      ) : (
        <button
          type="button"
          className="choose"
          title={name}
          aria-current={isSelected}
          aria-pressed={isTicked}
          // The second click of a double click would take a tick back.
          onClick={({ detail }) => !(isTicked !== undefined && detail > 1) && onPress()}
        >
          {isTicked !== undefined && <Checkbox tabIndex={-1} checked={isTicked} disabled={isBarred} />}
          <span className="name ellipsis">{name}</span>
          {isUsed && <mark className="tag">{formatMessage({ id: 'engineering-page-used' })}</mark>}
        </button>
      )}
      {hasTools && (
        <span className="tools">
          {onRename && !entry.isDefault && (
            <IconButton size="small" icon="icon-bianji" label={formatMessage({ id: 'rename' })} onClick={onRename} />
          )}
          <KitButton size="small" onClick={onEdit}>
            {formatMessage({ id: 'configuration' })}
          </KitButton>
          {onApply && !isUsed && (
            <KitButton size="small" type="primary" onClick={onApply}>
              {formatMessage({ id: 'common-action-apply' })}
            </KitButton>
          )}
        </span>
      )}
    </li>
  );
}

interface NameFieldProps {
  name: string;
  onNamed(name: string): void;
  onEnd(): void;
}

/** The field for the name, which is there until it is left. */
function NameField({ name, onNamed, onEnd }: NameFieldProps) {
  const formatMessage = useFormatMessage();
  const { field } = useTypedText({ value: name, take: (next) => void onNamed(next), onEnd });
  return (
    <span className="choose">
      <KitInput
        {...field}
        autoFocus
        aria-label={formatMessage({ id: 'rename' })}
        maxLength={NAME_MAX_LENGTH}
        onFocus={({ target }) => target.select()}
      />
    </span>
  );
}
