import { Checkbox } from 'antd';
import { Pencil, Plus, Trash2 } from 'lucide-react';
import { useState } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { FoldingSection } from '../../../kit/form/SettingSection';
import { ActionDialog } from '../../api/changes/ActionDialog';
import { CommandContentType } from '../../foundation/enums/ports';
import { colon } from '../../foundation/messages/colon';
import type { MessageId } from '../../foundation/messages/lookup';
import type { CentralCommand } from '../../foundation/types/deviceSettings';
import { IconButton } from '../../foundation/ui/IconButton';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { CommandForm } from './CommandForm';
import { createUnsavedCommand, deleteCommands, MAX_COMMANDS, type UnsavedCommand } from './centralCommands';

interface CommandSectionProps {
  sn: string;
  commands: readonly CentralCommand[];
  /** Why nothing can be changed now. */
  obstacle: MessageId | undefined;
}

/** The section with the commands that the device keeps, and those that are still being written. */
export function CommandSection({ sn, commands, obstacle }: CommandSectionProps) {
  const formatMessage = useFormatMessage();
  const [unsaved, setUnsaved] = useState<readonly UnsavedCommand[]>([]);
  /** The stored commands whose forms are open. Opening one more must not lose what is written in another. */
  const [editedIds, setEditedIds] = useState<readonly number[]>([]);
  const [checkedIds, setCheckedIds] = useState<readonly number[]>([]);
  const [isAsking, setAsking] = useState(false);
  const ids = commands.map(({ id }) => id);
  const checked = ids.filter((id) => checkedIds.includes(id));
  // A deleted command is forgotten at once, as the device may give its id to the next new one.
  if (checked.length < checkedIds.length) setCheckedIds(checked);
  const edited = ids.filter((id) => editedIds.includes(id));
  if (edited.length < editedIds.length) setEditedIds(edited);
  const reason = obstacle && formatMessage({ id: obstacle });
  const drop = (gone: UnsavedCommand) => setUnsaved((old) => old.filter(({ id }) => id !== gone.id));
  const deleteLabel = formatMessage({ id: 'common-delete' });

  return (
    <FoldingSection
      titleId="com-subcard-cmd-section-title"
      note={`${commands.length}/${MAX_COMMANDS}`}
      tools={
        <IconButton
          size="small"
          icon={Trash2}
          label={deleteLabel}
          title={reason ?? deleteLabel}
          disabled={checked.length === 0 || obstacle !== undefined}
          onClick={() => setAsking(true)}
        />
      }
    >
      {commands.length === 0 && <p className="no-rows">{formatMessage({ id: 'com-commands-none' })}</p>}
      <ul className="serial-commands">
        {commands.map((command) => (
          <li key={command.id}>
            {edited.includes(command.id) ? (
              <CommandForm
                sn={sn}
                obstacle={obstacle}
                stored={command}
                initial={{ ...createUnsavedCommand(), name: command.name, type: command.type, content: command.cmd }}
                onClose={() => setEditedIds((old) => old.filter((id) => id !== command.id))}
              />
            ) : (
              <StoredCommand
                command={command}
                isChecked={checked.includes(command.id)}
                isDisabled={obstacle !== undefined}
                onCheck={(isOn) =>
                  setCheckedIds(isOn ? [...checked, command.id] : checked.filter((id) => id !== command.id))
                }
                onEdit={() => setEditedIds([...edited, command.id])}
              />
            )}
          </li>
        ))}
      </ul>
      {unsaved.map((command) => (
        <CommandForm key={command.id} sn={sn} obstacle={obstacle} initial={command} onClose={() => drop(command)} />
      ))}
      {commands.length + unsaved.length < MAX_COMMANDS && (
        <KitButton
          icon={<Plus size={16} aria-hidden />}
          disabled={obstacle !== undefined}
          title={reason}
          onClick={() => setUnsaved((old) => [...old, createUnsavedCommand()])}
        >
          {formatMessage({ id: 'command-add' })}
        </KitButton>
      )}
      {isAsking && (
        <ActionDialog
          titleId="cmd-delete-popover-tips"
          isDangerous
          act={() => (checked.length > 0 ? deleteCommands(sn, checked) : undefined)}
          onClose={() => setAsking(false)}
        >
          <ul>
            {commands
              .filter(({ id }) => checked.includes(id))
              .map((command) => (
                <li key={command.id}>{command.name || command.cmd}</li>
              ))}
          </ul>
        </ActionDialog>
      )}
    </FoldingSection>
  );
}

interface StoredCommandProps {
  command: CentralCommand;
  isChecked: boolean;
  isDisabled: boolean;
  onCheck(isOn: boolean): void;
  onEdit(): void;
}

function StoredCommand({ command, isChecked, isDisabled, onCheck, onEdit }: StoredCommandProps) {
  const formatMessage = useFormatMessage();
  const { name, cmd, type } = command;
  const shownName = name || cmd;
  return (
    <>
      <Checkbox
        checked={isChecked}
        disabled={isDisabled}
        aria-label={shownName}
        onChange={({ target }) => onCheck(target.checked)}
      >
        <span className="ellipsis" title={shownName}>
          {shownName}
        </span>
        <small className="quiet ellipsis" title={cmd}>
          {type === CommandContentType.hex && <abbr className="tag">HEX</abbr>} {cmd}
        </small>
      </Checkbox>
      <IconButton
        size="small"
        icon={Pencil}
        label={`${shownName}${colon()}${formatMessage({ id: 'command-edit' })}`}
        disabled={isDisabled}
        onClick={onEdit}
      />
    </>
  );
}
