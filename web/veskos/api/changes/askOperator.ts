import { createElement } from 'react';
import { KitConfirm } from '../../../kit/controls/modals';
import { formatMessage } from '../../foundation/messages/lookup';
import { atEnd } from '../stores/owners';

export interface Question {
  title: string;
  question: string;
  /** The names of what is at stake, such as the screens that would be disturbed. */
  names: readonly string[];
  /** Whether the answer is for the open project and its devices. */
  isAboutShow?: boolean;
}

/**
 * Asks before a change that may hurt somebody's work. Closing the question means no. One about the show is also closed by
 * the end of the project or of a device: the same ids mean other outputs then, and the change would reach those.
 */
export const askOperator = ({ title, question, names, isAboutShow = true }: Question): Promise<boolean> =>
  new Promise((resolve) => {
    const answer = (isAgreed: boolean) => {
      forget();
      resolve(isAgreed);
    };
    const dialog = KitConfirm({
      centered: true,
      title,
      content: createElement(
        'div',
        null,
        question,
        createElement('p', null, createElement('strong', null, names.join(', '))),
      ),
      okText: formatMessage({ id: 'common-action-yes' }),
      cancelText: formatMessage({ id: 'common-action-no' }),
      // The focus is on Cancel: a stray Enter must not change the show.
      focusable: { autoFocusButton: 'cancel' },
      onOk: () => answer(true),
      onCancel: () => answer(false),
    });
    const close = () => {
      answer(false);
      dialog.destroy();
    };
    const forget = isAboutShow ? atEnd('device', close) : () => {};
  });
