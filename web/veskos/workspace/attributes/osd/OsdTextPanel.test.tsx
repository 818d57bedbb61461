import '../../../../../tests/support/drawnInProcess';
import { act, cleanup, fireEvent, render, within } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { startLiveReports } from '../../../../../tests/support/liveReports';
import { A, B, MAIN } from '../../../../../tests/support/showBench';
import { RegionFlag } from '../../../foundation/enums/deviceData';
import { OnOff } from '../../../foundation/enums/screen';
import { LayerSourceType } from '../../../foundation/enums/source';
import { selectLayers } from '../../../layers/actions/selectLayers';
import { useEditorStore } from '../../../layers/layerEditorStore';
import { dropOsd } from '../../../layers/osd/dropOsd';
import { changeScreenShares } from '../../../screens/model/changeScreenShares';
import { OsdTextPanel } from './OsdTextPanel';

vi.stubGlobal('ResizeObserver', Reflect.get(window, 'ResizeObserver'));
afterEach(cleanup);

test('the question whether to clear the texts of one device is withdrawn when those of another are selected', async () => {
  await startLiveReports();
  const selections = [];
  for (const sn of [A, B]) changeScreenShares(sn, (share) => ({ ...share, pgmEdit: OnOff.on }));
  for (const sn of [A, B]) {
    const source = { sn, sourceId: 1, sourceType: LayerSourceType.textOSD, name: '', width: 1920, height: 1080 };
    const place = { guid: MAIN, sceneType: RegionFlag.PGM, point: { x: 5, y: 5 } };
    expect(await dropOsd(source, place)).toBe(true);
    selections.push(useEditorStore.getState().selectedLayerIdData);
  }
  const [ofA = [], ofB = []] = selections;
  act(() => selectLayers(ofA));
  const { container } = render(<OsdTextPanel />);
  const isAsked = () => within(document.body).queryByRole('dialog') !== null;
  const clear = container.querySelector('.osd-components .ant-btn-dangerous');
  fireEvent.click(clear ?? expect.unreachable());
  expect(isAsked()).toBe(true);
  act(() => selectLayers(ofB));
  expect(isAsked()).toBe(false);
});
