import '../../../tests/support/drawnInProcess';
import { act, cleanup, fireEvent, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { startLiveDesk } from '../../../tests/support/liveDesk';
import { select, shown } from '../../../tests/support/liveLayers';
import { LEFT_WING, MAIN } from '../../../tests/support/showBench';
import { RegionFlag } from '../foundation/enums/deviceData';
import { activateScreen } from '../layers/actions/activateScreen';
import { useEditorStore } from '../layers/layerEditorStore';
import { LayerAttributePanel } from '../workspace/attributes/LayerAttributePanel';

vi.mock('../foundation/logging/logger');

afterEach(cleanup);

test('a layer gets what is being typed for it when a key of the desk lets its screen go', async () => {
  const { desk } = await startLiveDesk();
  desk.connect();
  const lit = () => expect.poll(() => Object.keys(desk.readLitKeys('screens')));
  await lit().toEqual(['Main']);
  desk.press('screens', 'Left wing');
  await lit().toEqual(['Main', 'Left wing']);
  activateScreen({ guid: MAIN, sceneType: RegionFlag.PVW });
  select('Keynote');
  const { container } = render(<LayerAttributePanel />);
  const field = container.querySelector<HTMLInputElement>('#layer-x') ?? expect.unreachable();
  act(() => field.focus());
  fireEvent.change(field, { target: { value: '77' } });
  desk.press('screens', 'Main');
  await expect.poll(() => useEditorStore.getState().activatedScreen?.guid).toBe(LEFT_WING);
  await expect.poll(() => shown('Keynote').window.x).toBe(77);
});
