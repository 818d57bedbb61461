import { useEffect, useRef, useState } from 'react';
import { InputByte, type InputByteHandle } from '../../../kit/controls/textInputs';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { SearchedText } from '../../foundation/ui/SearchedText';
import { NAME_MAX_BYTES } from '../../foundation/ui/TextField';

interface InlineNameProps {
  name: string;
  label: string;
  /** Saves the new name. Without this function the name cannot be changed. */
  onRename?(name: string): Promise<unknown>;
}

/**
 * A name that a double click or the F2 key turns into a field. Enter or leaving the field renames, and Escape does not.
 */
export function InlineName({ name, label, onRename }: InlineNameProps) {
  const formatMessage = useFormatMessage();
  const [draft, setDraft] = useState<string>();
  const [isSaving, setSaving] = useState(false);
  const field = useRef<InputByteHandle>(null);
  const isOpen = draft !== undefined;
  useEffect(() => {
    const frame = isOpen ? requestAnimationFrame(() => field.current?.autofocus()) : 0;
    return () => cancelAnimationFrame(frame);
  }, [isOpen]);

  async function commit(): Promise<void> {
    if (draft === undefined || isSaving) return;
    const trimmed = draft.trim();
    if (onRename && trimmed !== name) {
      setSaving(true);
      await onRename(trimmed);
      setSaving(false);
    }
    setDraft(undefined);
  }

  if (!isOpen && !onRename) {
    return (
      <span className="name ellipsis" title={name}>
        <SearchedText text={name} />
      </span>
    );
  }
  if (!isOpen) {
    return (
      <button
        type="button"
        className="name ellipsis"
        title={`${name}\n${formatMessage({ id: 'livebkg-rename-how' })}`}
        onDoubleClick={() => setDraft(name)}
        onKeyDown={({ key }) => (key === 'F2' || key === 'Enter') && setDraft(name)}
      >
        <SearchedText text={name} />
      </button>
    );
  }
  return (
    <span className="name-field" onPointerDown={(event) => event.stopPropagation()}>
      <InputByte
        ref={field}
        type="input"
        size="small"
        aria-label={label}
        maxLength={NAME_MAX_BYTES}
        value={draft}
        disabled={isSaving}
        onChange={({ target }) => setDraft(target.value)}
        onBlur={() => void commit()}
        onKeyDown={(event) => {
          event.stopPropagation();
          if (event.key === 'Escape' && !event.nativeEvent.isComposing) setDraft(undefined);
        }}
      />
    </span>
  );
}
