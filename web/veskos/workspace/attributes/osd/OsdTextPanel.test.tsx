import '../../../../../tests/support/drawnInProcess';
import { act, cleanup, fireEvent, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { A, B, keyOf, MAIN, startLiveLayers } from '../../../../../tests/support/liveLayers';
import { RegionFlag } from '../../../foundation/enums/deviceData';
import { OnOff } from '../../../foundation/enums/screen';
import { LayerSourceType } from '../../../foundation/enums/source';
import { selectLayers } from '../../../layers/actions/selectLayers';
import { dropOsd, getDeviceOsdLayer } from '../../../layers/osd/dropOsd';
import { changeScreenShares } from '../../../screens/model/changeScreenShares';
import { OsdTextPanel } from './OsdTextPanel';

vi.mock('../../../foundation/logging/logger');

afterEach(cleanup);

test('the question about clearing the texts is withdrawn when a key of the desk selects those of another device', async () => {
  await startLiveLayers();
  for (const sn of [A, B]) changeScreenShares(sn, (share) => ({ ...share, pgmEdit: OnOff.on }));
  for (const sn of [A, B]) {
    const preset = { sn, sourceId: 1, sourceType: LayerSourceType.textOSD, name: '', width: 1920, height: 1080 };
    const place = { guid: MAIN, sceneType: RegionFlag.PGM, point: { x: 5, y: 5 } };
    expect(await dropOsd(preset, place)).toBe(true);
  }
  const selectTextsOf = (sn: string) => selectLayers([keyOf(getDeviceOsdLayer(sn) ?? expect.unreachable())]);
  selectTextsOf(A);
  const { container } = render(<OsdTextPanel />);
  const clear = [...container.querySelectorAll('.osd-components button')].at(-1) ?? expect.unreachable();
  fireEvent.click(clear);
  expect(document.querySelector('.action-dialog')).not.toBeNull();
  act(() => selectTextsOf(B));
  expect(container.querySelector('.osd-components')).not.toBeNull();
  expect(document.querySelector('.action-dialog')).toBeNull();
});
