/*
 * Draws a search box that reports plain text in place of events. It keeps no text of its own, so
 * the owner must pass each reported text back as `value`. The clear button reports through the
 * same `onChange` as typing.
 */
import { KitIcon } from '../iconFont';
import { joinClasses } from '../joinClasses';
import type { TesterIdProps } from '../testerId';
import { KitInput } from './KitInput';

export interface SearchInputProps extends TesterIdProps {
  id?: string;
  /** The placeholder in the operator's language. Screen readers read it as the field's name. */
  placeholder: string;
  value: string;
  onChange(value: string): void;
  disabled?: boolean;
  className?: string;
}

export const SearchInput = ({ placeholder, onChange, className, ...inputProps }: SearchInputProps) => (
  <KitInput
    {...inputProps}
    className={joinClasses('common-search-input', className)}
    suffix={<KitIcon type="deviceList-search" />}
    allowClear={{ clearIcon: <KitIcon type="icon-close-line" /> }}
    aria-label={placeholder}
    placeholder={placeholder}
    spellCheck={false}
    onChange={({ target }) => onChange(target.value)}
  />
);
