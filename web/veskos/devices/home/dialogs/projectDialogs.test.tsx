// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { useProjectDeviceStore } from '../../../api/stores/projectDevices';
import { LocaleId } from '../../../foundation/messages/localeId';
import { PageLanguageProvider, showPageLanguage } from '../../../foundation/ui/PageLanguage';
import { DialogHost } from './DialogHost';
import { openDialog } from './openDialog';
import { OpenProjectDialog } from './projectDialogs';

vi.mock('../../../device/project/findDevices', () => ({ findDevices: async () => undefined }));

afterEach(() => {
  cleanup();
  useProjectDeviceStore.setState(useProjectDeviceStore.getInitialState(), true);
});

test('a name that is typed for a project goes to no other one that a slow service opens meanwhile', async () => {
  await showPageLanguage(LocaleId.enUS);
  const [project, created] = ['Main stage', 'Tour'].map((name) => ({ identify: name, name, snList: [] }));
  useProjectDeviceStore.setState({ project });
  render(<DialogHost />, { wrapper: PageLanguageProvider });
  act(() => openDialog({ kind: 'renameProject' }));
  expect(screen.getByRole<HTMLInputElement>('textbox').value).toBe('Main stage');
  act(() => useProjectDeviceStore.setState({ project: created }));
  expect(screen.queryByRole('textbox')).toBeNull();
});

test('the dialog begins at the chosen project, and no other takes its place when that is deleted elsewhere', async () => {
  await showPageLanguage(LocaleId.enUS);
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
