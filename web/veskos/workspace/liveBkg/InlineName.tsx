import { useEffect, useRef, useState } from 'react';
import { InputByte, type InputByteHandle } from '../../../kit/controls/textInputs';
import { useTypedText } from '../../../kit/controls/useTypedText';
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
  const [isOpen, setOpen] = useState(false);
  if (isOpen) return <NameField name={name} label={label} onRename={onRename} onEnd={() => setOpen(false)} />;
  if (!onRename) {
    return (
      <span className="name ellipsis" title={name}>
        <SearchedText text={name} />
      </span>
    );
  }
  return (
    <button
      type="button"
      className="name ellipsis"
      title={`${name}\n${formatMessage({ id: 'livebkg-rename-how' })}`}
      onDoubleClick={() => setOpen(true)}
      onKeyDown={({ key }) => (key === 'F2' || key === 'Enter') && setOpen(true)}
    >
      <SearchedText text={name} />
    </button>
  );
}

function NameField({ name, label, onRename, onEnd }: InlineNameProps & { onEnd(): void }) {
  const input = useRef<InputByteHandle>(null);
  useEffect(() => {
    const frame = requestAnimationFrame(() => input.current?.focus());
    return () => cancelAnimationFrame(frame);
  }, []);
  const { field, isWaiting } = useTypedText({
    value: name,
    isDisabled: !onRename,
    async take(next) {
      await onRename?.(next);
      return undefined;
    },
    onEnd,
  });
  return (
    <span className="name-field" onPointerDown={(event) => event.stopPropagation()}>
      <InputByte
        {...field}
        ref={input}
        type="input"
        size="small"
        aria-label={label}
        maxLength={NAME_MAX_BYTES}
        // A second name must not be overtaken by the first.
        readOnly={isWaiting}
        onKeyDown={(event) => {
          event.stopPropagation();
          field.onKeyDown(event);
        }}
      />
    </span>
  );
}
