import { KitIcon } from '../../../kit/controls/iconFont';
import { KitInput } from '../../../kit/controls/textInputs';
import type { MessageId } from '../messages/lookup';
import { useFormatMessage } from './PageLanguage';

interface SearchFieldProps {
  id: string;
  labelId: MessageId;
  value: string;
  onChange(value: string): void;
}

export function SearchField({ id, labelId, value, onChange }: SearchFieldProps) {
  const label = useFormatMessage()({ id: labelId });
  return (
    <KitInput
      id={id}
      className="search"
      prefix={<KitIcon type="deviceList-search" />}
      allowClear={{ clearIcon: <KitIcon type="icon-close-line" /> }}
      aria-label={label}
      placeholder={label}
      spellCheck={false}
      value={value}
      onChange={({ target }) => onChange(target.value)}
    />
  );
}
