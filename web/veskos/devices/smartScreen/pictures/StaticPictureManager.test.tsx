import '../../../../../tests/support/drawnInProcess';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { LocaleId } from '../../../foundation/messages/localeId';
import { picturePollingState } from '../../../foundation/stores/consoleAtoms';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
import { StaticPictureManager } from './StaticPictureManager';

afterEach(cleanup);

test('pictures that are chosen while others are being deleted stay chosen', async () => {
  const { service, readSent } = await startLiveConsole();
  setPageLanguage(LocaleId.enUS);
  const endpoint = 'DELETE vexhub/video-station/smartscreen/staticpicture';
  service.faults.add({ kind: 'delay', endpoint, delayMs: 300 });
  render(<StaticPictureManager />, { wrapper: PageLanguageProvider });
  const press = async (name: string) =>
    fireEvent.click((await screen.findAllByRole('button', { name }))[0] ?? expect.unreachable());
  const readCount = () => picturePollingState.get().pictureList.length;
  await expect.poll(readCount).toBeGreaterThan(1);
  const count = readCount();
  const tick = (place: number) =>
    fireEvent.click(
      document.querySelectorAll('.static-pictures li input[type=checkbox]')[place] ?? expect.unreachable(),
    );

  await press('Edit');
  tick(0);
  await press('Delete');
  await press('Yes');
  await expect.poll(() => readSent(endpoint)).toHaveLength(1);
  await press('Close');
  tick(1);
  await expect.poll(readCount).toBe(count - 1);
  expect(document.querySelectorAll('.static-pictures li input:checked')).toHaveLength(1);
});

test('a new picture does not take over the tick of the deleted one whose id it gets', async () => {
  await startLiveConsole();
  await setPageLanguage(LocaleId.enUS);
  const { findByRole, getByRole, getAllByRole } = render(<StaticPictureManager />, { wrapper: PageLanguageProvider });
  await expect.poll(() => picturePollingState.get().pictureList.length).toBeGreaterThan(0);
  fireEvent.click(await findByRole('button', { name: 'Edit' }));
  fireEvent.click(getByRole('checkbox', { name: 'Select All' }));
  const [remove] = getAllByRole('button', { name: 'Delete' });
  expect(remove).toHaveProperty('disabled', false);
  const before = picturePollingState.get();
  act(() => picturePollingState.set({ ...before, pictureList: [] }));
  expect(getByRole('checkbox', { name: 'Select All' })).toMatchObject({ checked: false, disabled: true });
  act(() => picturePollingState.set(before));
  expect(remove).toHaveProperty('disabled', true);
});

test('a press chooses a picture to delete, and a drag chooses none', async () => {
  await startLiveConsole();
  await setPageLanguage(LocaleId.enUS);
  const { findByRole, findAllByRole } = render(<StaticPictureManager />, { wrapper: PageLanguageProvider });
  fireEvent.click(await findByRole('button', { name: 'Edit' }));
  const [tile = expect.unreachable()] = await findAllByRole('listitem');
  const readTicks = () => tile.querySelectorAll('input:checked').length;
  for (const [movedPx, ticks] of [
    [0, 1],
    [40, 1],
    [0, 0],
  ] as const) {
    fireEvent.pointerDown(tile, { button: 0, clientX: 0, isPrimary: true });
    fireEvent.pointerMove(tile, { clientX: movedPx });
    fireEvent.pointerUp(tile, { clientX: movedPx });
    // The tile follows a drag, so that the browser tells of a click on it in both cases.
    fireEvent.click(tile);
    expect(readTicks()).toBe(ticks);
  }
});
