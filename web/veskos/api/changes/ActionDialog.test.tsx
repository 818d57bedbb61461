// @vitest-environment happy-dom
import { cleanup, fireEvent, screen as page, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { LocaleId } from '../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { cancelledReply } from '../client/serviceReply';
import { endTerm } from '../stores/terms';
import { ActionDialog } from './ActionDialog';

afterEach(cleanup);

// The second column is what ends while the action runs, the third the text that the alert must
// show.
test.each([
  ['nothing once its project has closed', '', ''],
  ['so while its project is open', 'A', 'The operation failed. Please try again.'],
])('the dialog of a cancelled action says %s', async (_, ended, reason) => {
  await setPageLanguage(LocaleId.enUS);
  const onClose = vi.fn();
  // The term ends inside the action, after `actAndExplain` has called `lasting()` and before the
  // reply is judged.
  async function act() {
    endTerm(ended);
    return cancelledReply();
  }
  render(
    <ActionDialog titleId="common-delete" act={act} onClose={onClose}>
      {null}
    </ActionDialog>,
    { wrapper: PageLanguageProvider },
  );
  fireEvent.click(page.getByRole('button', { name: 'OK' }));
  if (reason) expect((await page.findByRole('alert')).textContent).toBe(reason);
  // With a reason the dialog must stay open, and the line above has already waited for its alert.
  // Without one it closes by itself.
  await expect.poll(() => onClose.mock.calls.length).toBe(reason ? 0 : 1);
});
