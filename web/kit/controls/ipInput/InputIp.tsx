/*
 * Draws four borderless inputs in one fieldset that behave as a single address field. The whole
 * props go to `useOctetFields`, which holds the octets, moves the focus and reports to the owner.
 * What it returns is spread over the inputs here, while the remaining attributes go to the
 * fieldset. An owner that needs to move the focus itself does so through the handle in `ref`.
 */
import { Fragment, type HTMLAttributes, type ReactNode, type Ref, useImperativeHandle } from 'react';
import { type KitSize, useKitSize } from '../../config/componentConfig';
import { useKitMessage } from '../../config/useKitMessage';
import { COMPONENT_SIZE_TABLE } from '../../theme/sizes';
import { joinClasses } from '../joinClasses';
import type { TesterIdProps } from '../testerId';
import { KitInput } from '../textInputs';
import { OCTET_DIGITS, OCTET_INDEXES } from './octets';
import { type AddressProps, useOctetFields } from './useOctetFields';
import '../fieldFrame.css';
import './ipInput.css';

export interface InputIpHandle {
  /** Focuses the first field with the caret at its start. */
  tabFocus(): void;
  /** Selects the first field's text a moment later, when a dialog has finished opening. */
  selectFirst(): void;
}

/**
 * The address props replace the attributes of the same name, whose `onChange` and `onBlur` would
 * take an event in place of an address.
 */
export interface InputIpProps
  extends AddressProps,
    TesterIdProps,
    Omit<HTMLAttributes<HTMLFieldSetElement>, keyof AddressProps> {
  size?: KitSize;
  /** What is shown after the fourth field. */
  after?: ReactNode;
  ref?: Ref<InputIpHandle>;
}

const SELECT_FIRST_DELAY_MS = 300;

/** An IPv4 address, subnet mask or gateway. */
export function InputIp(props: InputIpProps) {
  // The address props are taken out by name, because React lets change and blur events bubble. An
  // `onChange` left in `look` would also run on the fieldset, with an event as its argument.
  const { value, ipType, ipFirstMin, ipFirstMax, onChange, onBlur, onTab, ...look } = props;
  // The `id` goes to the first input, so a label that points to it focuses the address.
  const { id, disabled = false, size: ownSize, className, after, ref, ...containerProps } = look;
  const size = useKitSize(ownSize);
  const message = useKitMessage();
  const { octets, tabStop, handlersOf, focusField } = useOctetFields(props);
  useImperativeHandle(ref, () => ({
    tabFocus: () => focusField(0, 'start'),
    // If the control is unmounted before the timer ends, the field's ref is null and `focusField`
    // does nothing.
    selectFirst: () => setTimeout(() => focusField(0, 'all'), SELECT_FIRST_DELAY_MS),
  }));

  return (
    <fieldset
      {...containerProps}
      data-size={size}
      className={joinClasses(
        'input-ip fenn-field-frame',
        size !== 'middle' && COMPONENT_SIZE_TABLE.InputIp[size].className,
        size === 'small' && 'input-ip-small',
        disabled && 'input-ip-disabled',
        className,
      )}
    >
      {OCTET_INDEXES.map((index) => (
        <Fragment key={index}>
          {index > 0 && (
            <span className="dot" aria-hidden>
              .
            </span>
          )}
          <KitInput
            {...handlersOf(index)}
            id={index === 0 ? id : undefined}
            type="tel"
            variant="borderless"
            size={size}
            value={octets[index]}
            maxLength={OCTET_DIGITS}
            disabled={disabled}
            aria-label={message('control.octet', { number: index + 1 })}
            tabIndex={index === tabStop ? 0 : -1}
          />
        </Fragment>
      ))}
      <span className="ip-after">{after}</span>
    </fieldset>
  );
}
