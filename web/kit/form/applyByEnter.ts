import type { KeyboardEvent } from 'react';
import { commitTyping } from '../controls/commitTyping';

const FIELDS = 'input:is([role=spinbutton], [type=text]:not([role]), [type=tel])';
/** The Apply button stands below the fields, alone or beside other buttons. */
const APPLY = ':scope > .ant-btn-primary, :scope > [class*="-actions"] > .ant-btn-primary';

/** Handles the keys of a form: Enter in one of its fields presses its Apply button, with what was typed. */
export function applyByEnter({ key, repeat, nativeEvent, target, currentTarget: form }: KeyboardEvent): void {
  if (key !== 'Enter' || repeat || nativeEvent.isComposing) return;
  const isTyping = target instanceof Element && target.matches(FIELDS);
  const button = form.querySelector<HTMLElement>(APPLY);
  // The keys of a dialog that the form has opened come here too.
  if (!button || !isTyping || !form.contains(target)) return;
  commitTyping();
  // The button can be pressed only once the entry is drawn.
  setTimeout(() => button.click());
}
