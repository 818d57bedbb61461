import '../../../../tests/support/drawnInProcess';
import { act, cleanup, fireEvent, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { MAIN, select, shown, startLiveLayers } from '../../../../tests/support/liveLayers';
import { OnOff, ScreenLoadingType } from '../../foundation/enums/screen';
import { keyingSetting } from '../../layers/attributes/keyingSection';
import { useEditorStore } from '../../layers/layerEditorStore';
import { KeyingSection } from './KeyingSection';

vi.mock('../../inputs/live/SourcePicture', () => ({ SourcePicture: () => null }));

afterEach(cleanup);

test('a pick of the key colour ends as another console takes its screen, since its cursor would be seen', async () => {
  const { readSent } = await startLiveLayers();
  await keyingSetting.set([shown('Keynote')], (cutout) => ({ ...cutout, enable: OnOff.on }));
  select('Keynote');
  const { container } = render(<KeyingSection />);
  const readCursors = () =>
    readSent('PUT layers/cutout/color').map((body) => (body as { cursor: { enable: OnOff } }).cursor.enable);
  const button = container.querySelector('.key-picker > button:last-child') ?? expect.unreachable();
  fireEvent.click(button);
  await expect.poll(readCursors).toEqual([OnOff.on]);
  const screenBlockList = [{ guid: MAIN, loadingType: ScreenLoadingType.take, exchanging: [] }] as const;
  act(() => useEditorStore.setState({ screenBlockList }));
  // Past a request that is under way it is sent at once, and once more in its turn.
  await expect.poll(() => [...new Set(readCursors())]).toEqual([OnOff.on, OnOff.off]);
});
