// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { useProjectDeviceStore } from '../../../api/stores/projectDevices';
import { LocaleId } from '../../../foundation/messages/localeId';
import { PageLanguageProvider, showPageLanguage } from '../../../foundation/ui/PageLanguage';
import { OpenProjectDialog } from './projectDialogs';

vi.mock('../../../device/project/findDevices', () => ({ findDevices: async () => undefined }));

test('the dialog begins at the chosen project, and no other takes its place when that is deleted elsewhere', async () => {
  await showPageLanguage(LocaleId.enUS);
  onTestFinished(() => {
    cleanup();
    useProjectDeviceStore.setState(useProjectDeviceStore.getInitialState(), true);
  });
  const projectList = ['Main stage', 'Foyer', 'Hire stock'].map((name) => ({ identify: name, name, snList: [] }));
  useProjectDeviceStore.setState({ projectList });
  render(<OpenProjectDialog />, { wrapper: PageLanguageProvider });
  const listTicked = () =>
    screen.getAllByRole<HTMLInputElement>('radio').flatMap((one) => (one.checked ? one.value : []));
  expect(listTicked()).toEqual(['Main stage']);
  // The arrow keys choose at once.
  expect(document.activeElement).toBe(screen.getByRole('radio', { name: /Main stage/ }));
  fireEvent.click(screen.getByRole('radio', { name: /Foyer/ }));
  expect(listTicked()).toEqual(['Foyer']);
  act(() => useProjectDeviceStore.setState({ projectList: projectList.filter(({ name }) => name !== 'Foyer') }));
  expect(listTicked()).toEqual([]);
  expect(screen.getByTitle<HTMLButtonElement>('Please select').disabled).toBe(true);
});
