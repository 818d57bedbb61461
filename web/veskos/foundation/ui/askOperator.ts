import { createElement } from 'react';
import { KitConfirm } from '../../../kit/controls/modals';
import { formatMessage } from '../messages/lookup';

interface Question {
  title: string;
  question: string;
  /** The names of what is at stake, such as the screens that would be disturbed. */
  names: readonly string[];
}

/** Asks before a change that may hurt the show. Closing the question means no. */
export const askOperator = ({ title, question, names }: Question): Promise<boolean> =>
  new Promise((resolve) => {
    KitConfirm({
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
      onOk: () => resolve(true),
      onCancel: () => resolve(false),
    });
  });
