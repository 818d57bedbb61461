// @vitest-environment happy-dom
import { act, fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { LocaleId } from '../../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
import { useEditorStore } from '../../../layers/layerEditorStore';
import { type KeptLiveBkg, useLiveBkgEditStore } from '../../../layers/liveBkg/liveBkgEditStore';
import { LiveBkgListPanel } from './LiveBkgListPanel';

// Reduces a card to one button whose pressed state is its tick. Outside the selection mode
// `choice` is missing, and so is `aria-pressed`.
vi.mock('./LiveBkgSourceCard', () => ({
  LiveBkgSourceCard: ({ item, choice }: { item: KeptLiveBkg; choice?: { isChosen: boolean; onToggle(): void } }) => (
    <button type="button" aria-pressed={choice?.isChosen} onClick={choice?.onToggle}>
      {item.name}
    </button>
  ),
}));

// The page language is fixed first, as the buttons are found by their English labels.
test('a new live background with the id of a ticked one that is gone is not ticked, nor deleted by the question about that', () => {
  setPageLanguage(LocaleId.enUS);
  // Each entry gets the same device and id, so `Old` and `New` differ in name alone and share one
  // key.
  const show = (...names: string[]) =>
    useLiveBkgEditStore.setState({
      currentScreenLiveBkgList: names.map((name) => ({ sn: 'A', id: 1, serial: 1, name })) as KeptLiveBkg[],
    });
  // One output is enough; with none the panel would show its tip instead of the list.
  const wall = { guid: 'W', snList: ['A'], mosaic: { outputs: [{}] } };
  useEditorStore.setState({ activatedScreenData: wall as never });
  show('Old');
  render(<LiveBkgListPanel search="" />, { wrapper: PageLanguageProvider });
  fireEvent.click(screen.getByRole('button', { name: 'Action' }));
  fireEvent.click(screen.getByRole('button', { name: 'Old' }));
  screen.getByRole('button', { name: 'Old', pressed: true });
  fireEvent.click(screen.getByRole('button', { name: 'Delete' }));
  screen.getByRole('dialog');
  // The empty list needs an `act` of its own. Changed in one step, the key would be present before
  // and after, and its disappearance would not be noticed.
  act(() => show());
  act(() => show('New'));
  // Unpressed, rather than without a state, means that the selection mode is still on while the
  // tick is gone.
  expect(screen.queryByRole('button', { name: 'New', pressed: false })).not.toBeNull();
  expect(screen.queryByRole('dialog')).toBeNull();
});
