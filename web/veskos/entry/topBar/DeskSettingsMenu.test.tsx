// @vitest-environment happy-dom
import { act, fireEvent, render, screen } from '@testing-library/react';
import { MemoryRouter } from 'react-router';
import { expect, test } from 'vitest';
import { OnOff } from '../../foundation/enums/screen';
import { LocaleId } from '../../foundation/messages/localeId';
import { PageLanguageProvider, showPageLanguage } from '../../foundation/ui/PageLanguage';
import { screenViewStateAtom, setScreenViewState } from '../../screens/model/screenView';
import { DeskSettingsMenu } from './DeskSettingsMenu';

// Goes through the menu as a user would: open, read the mark, switch, open again and read the new
// mark.
test('a choice in the menu shows whether it is on, and a click switches it', async () => {
  await showPageLanguage(LocaleId.enUS);
  render(
    <PageLanguageProvider>
      <MemoryRouter>
        <DeskSettingsMenu />
      </MemoryRouter>
    </PageLanguageProvider>,
  );
  const findChoice = async () => {
    // getByRole throws when several elements match, so this relies on the settings button being
    // the only button on screen.
    fireEvent.click(screen.getByRole('button'));
    return screen.findByRole('menuitemcheckbox', { name: /Sync Visibility/ });
  };
  const row = await findChoice();
  expect(row.getAttribute('aria-checked')).toBe('true');
  fireEvent.click(row);
  expect(screenViewStateAtom.get()).toBe(OnOff.off);
  expect((await findChoice()).getAttribute('aria-checked')).toBe('false');
  // The menu has just been opened again, so the absence comes from the filter by runtime and not
  // from a closed menu.
  expect(screen.queryByText('Hide On-Screen Keyboard')).toBeNull();
  // The atom is module state and outlives the render, so it is put back to on.
  act(() => setScreenViewState(OnOff.on));
});
