import { type ComponentProps, useLayoutEffect, useRef } from 'react';
import { flushSync } from 'react-dom';
import { useKitMessage } from '../../config/useKitMessage';
import { toast } from '../../toast/toast';
import { completeMoment } from './completeMoment';

type FieldProps = ComponentProps<'input'>;
type ChangeEvent = Parameters<NonNullable<FieldProps['onChange']>>[0];
type KeyEvent = Parameters<NonNullable<FieldProps['onKeyDown']>>[0];

/**
 * Makes the text field for pickers of this format. When a picker is left, it drops a text that is not whole, and one that
 * was not confirmed. So the field completes and confirms what was typed, and tells of what is no date or time.
 */
function momentField(format: string) {
  return function MomentField(props: FieldProps) {
    const message = useKitMessage();
    const newest = useRef(props);
    useLayoutEffect(() => {
      newest.current = props;
    });
    /** The text when the field was entered, which Escape brings back. */
    const old = useRef('');
    const enter = (value: string) => newest.current.onChange?.({ target: { value } } as ChangeEvent);

    function complete(text: string): string | undefined {
      const whole = completeMoment(text, format);
      if (whole && whole !== text) enter(whole);
      return whole;
    }

    return (
      <input
        {...props}
        onFocus={(event) => {
          old.current = event.target.value;
          props.onFocus?.(event);
        }}
        onKeyDown={(event) => {
          const { value } = event.currentTarget;
          // The picker looks at the text that it has drawn last.
          if (event.key === 'Enter' || event.key === 'Tab') flushSync(() => complete(value));
          if (event.key === 'Escape' && value !== old.current) flushSync(() => enter(old.current));
          newest.current.onKeyDown?.(event);
        }}
        onBlur={(event) => {
          const text = event.target.value.trim();
          if (text && text !== old.current) {
            if (complete(text)) newest.current.onKeyDown?.({ ...event, key: 'Tab' } as unknown as KeyEvent);
            else toast.warning(message('control.notTaken', { text }));
          }
          newest.current.onBlur?.(event);
        }}
      />
    );
  };
}

/** The parts of the pickers that are drawn by the kit, by what they let choose. */
export const MOMENT_FIELDS = {
  date: { input: momentField('YYYY-MM-DD') },
  dateTime: { input: momentField('YYYY-MM-DD HH:mm:ss') },
  time: { input: momentField('HH:mm:ss') },
};
