import { Checkbox } from 'antd';
import { useEffect, useRef, useState } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { KitInput } from '../../../kit/controls/textInputs';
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
  /** Ends the renaming, without a name when the operator has given it up. */
  onNamed?(name: string | undefined): void;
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
        <NameField name={name} onNamed={(next) => props.onNamed?.(next)} />
      ) : (
        <button
          type="button"
          className="choose"
          title={name}
          aria-current={isSelected}
          aria-pressed={isTicked}
          onClick={onPress}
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

/** The field for the name. Leaving it takes the name, except by Escape. */
function NameField({ name, onNamed }: { name: string; onNamed(name: string | undefined): void }) {
  const formatMessage = useFormatMessage();
  const [text, setText] = useState(name);
  const field = useRef<HTMLSpanElement>(null);
  const isOver = useRef(false);
  useEffect(() => {
    const input = field.current?.querySelector('input');
    input?.focus();
    input?.select();
  }, []);

  function end(next: string | undefined): void {
    if (isOver.current) return;
    isOver.current = true;
    onNamed(next === name ? undefined : next);
  }
  return (
    <span ref={field} className="choose">
      <KitInput
        aria-label={formatMessage({ id: 'rename' })}
        maxLength={NAME_MAX_LENGTH}
        value={text}
        onChange={({ target }) => setText(target.value)}
        onPressEnter={() => end(text)}
        onKeyDown={({ key, nativeEvent }) => key === 'Escape' && !nativeEvent.isComposing && end(undefined)}
        onBlur={() => end(text)}
      />
    </span>
  );
}
