import { useState } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { SelectWithSuffix } from '../../../kit/controls/smallControls';
import { InputByte } from '../../../kit/controls/textInputs';
import { describeRefusal } from '../../api/changes/tellRefusal';
import { CommandContentType } from '../../foundation/enums/ports';
import type { MessageId } from '../../foundation/messages/lookup';
import type { CentralCommand } from '../../foundation/types/deviceSettings';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { NAME_MAX_BYTES } from '../../foundation/ui/TextField';
import { isContentSound, saveCommand, type UnsavedCommand } from './centralCommands';

const MODES: readonly { value: CommandContentType; labelId: MessageId }[] = [
  { value: CommandContentType.hex, labelId: 'cmd-form-cmd-mode-hex' },
  { value: CommandContentType.text, labelId: 'cmd-form-cmd-mode-text' },
];

interface CommandFormProps {
  sn: string;
  initial: UnsavedCommand;
  /** The command that is changed. Without it, one is added. */
  stored?: CentralCommand;
  obstacle: MessageId | undefined;
  /** Is called when the device has taken the command, and when it is given up. */
  onClose(): void;
}

/** The form for one command that is being written. It stays until the device has taken the command. */
export function CommandForm({ sn, initial, stored, obstacle, onClose }: CommandFormProps) {
  const formatMessage = useFormatMessage();
  const [command, setCommand] = useState(initial);
  const [opened] = useState(stored);
  const [isSaving, setSaving] = useState(false);
  const [refusal, setRefusal] = useState<string>();
  const { name, type, content, showContentErrTips } = command;
  const isDisabled = isSaving || obstacle !== undefined;

  function change(part: Partial<UnsavedCommand>): void {
    setCommand((old) => {
      const next = { ...old, ...part };
      // A mistake is only told after the first letter.
      const isWritten = next.content !== '' || old.showContentErrTips;
      return { ...next, showContentErrTips: isWritten && !isContentSound(next) };
    });
    setRefusal(undefined);
  }

  async function save(): Promise<void> {
    if (isDisabled) return;
    if (!isContentSound(command)) return setCommand({ ...command, showContentErrTips: true });
    setSaving(true);
    const failure = await saveCommand(sn, command, opened);
    setSaving(false);
    if (failure) setRefusal(describeRefusal(failure));
    else onClose();
  }

  const labels = {
    name: formatMessage({ id: 'command-name' }),
    mode: formatMessage({ id: 'cmd-form-cmd-mode' }),
    content: formatMessage({ id: 'command-content' }),
  };
  const flaw =
    type === CommandContentType.hex
      ? formatMessage({ id: 'cmd-content-err-tips' })
      : formatMessage({ id: 'common-input-required' }, { item: labels.content });
  const problem = showContentErrTips ? flaw : refusal;
  return (
    <fieldset className="serial-command-form" title={obstacle && formatMessage({ id: obstacle })}>
      <legend>{formatMessage({ id: stored ? 'command-edit' : 'cmd-drawer-title' })}</legend>
      <div className="fenn-field-row" data-kind="text">
        <span className="fenn-field-label">{labels.name}</span>
        <InputByte
          aria-label={labels.name}
          maxLength={NAME_MAX_BYTES}
          value={name}
          disabled={isDisabled}
          onChange={({ target }) => change({ name: target.value })}
          onDefinePressEnter={() => void save()}
        />
      </div>
      <div className="fenn-field-row" data-kind="select">
        <span className="fenn-field-label">{labels.mode}</span>
        <SelectWithSuffix
          aria-label={labels.mode}
          value={type}
          disabled={isDisabled}
          options={MODES.map(({ value, labelId }) => ({ value, label: formatMessage({ id: labelId }) }))}
          onChange={(mode) => change({ type: mode })}
        />
      </div>
      <div className="fenn-field-row" data-kind="text">
        <span className="fenn-field-label">{labels.content}</span>
        <InputByte
          aria-label={labels.content}
          value={content}
          isTrim={false}
          disabled={isDisabled}
          status={showContentErrTips ? 'error' : undefined}
          onChange={({ target }) => change({ content: target.value })}
          onDefinePressEnter={() => void save()}
        />
      </div>
      {problem && <p role="alert">{problem}</p>}
      <div className="serial-command-actions">
        <KitButton disabled={isSaving} onClick={onClose}>
          {formatMessage({ id: 'common-action-cancel' })}
        </KitButton>
        <KitButton type="primary" disabled={obstacle !== undefined} loading={isSaving} onClick={() => void save()}>
          {formatMessage({ id: 'common-action-save' })}
        </KitButton>
      </div>
    </fieldset>
  );
}
