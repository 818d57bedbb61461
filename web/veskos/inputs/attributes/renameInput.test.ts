import { expect, onTestFinished, test, vi } from 'vitest';
import { A, shown, startLiveLayers } from '../../../../tests/support/liveLayers';
import { findInterface } from '../../device/timing/connectorLabel';
import { getSourceLabel } from '../../layers/lookups/sourceLabel';
import { startInputSources, useInputSourceStore } from '../sources/inputSourceStore';
import { renameInput } from './renameInput';

vi.mock('../../foundation/logging/logger');

test('the new name of an input reaches the library and its layers, and one that is taken reaches nobody', async () => {
  onTestFinished(startInputSources());
  const { toasts, device } = await startLiveLayers();
  const { sourceId } = shown('Keynote').source.general;
  const read = () => ({ ...(findInterface(A, sourceId) ?? expect.unreachable()), sn: A });
  const readLibrary = () =>
    useInputSourceStore.getState().inputInterfaceList[A]?.sources.find((source) => source.sourceId === sourceId)?.name;
  const before = read().general.name;

  expect(await renameInput(read(), 'Camera 1')).toBe(false);
  expect(toasts.at(-1)).toBe('This name already exists. Please retry.');
  expect(readLibrary()).toBe(before);

  expect(await renameInput(read(), 'Keynote laptop')).toBe(true);
  await expect.poll(readLibrary).toBe('Keynote laptop');
  await expect.poll(() => getSourceLabel(shown('Keynote'))).toContain('Keynote laptop');
  const readHeld = () => device(A).interfaceList.find(({ interfaceId }) => interfaceId === sourceId)?.general.name;
  await expect.poll(readHeld).toBe('Keynote laptop');
  // An input may keep its own name.
  expect(await renameInput(read(), 'Keynote laptop')).toBe(true);
});
