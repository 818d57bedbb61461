import '../../../../../tests/support/drawnInProcess';
import { act, cleanup, fireEvent, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { A, B, keyOf, MAIN, startLiveLayers } from '../../../../../tests/support/liveLayers';
import { RegionFlag } from '../../../foundation/enums/deviceData';
import { OnOff } from '../../../foundation/enums/screen';
import { LayerSourceType } from '../../../foundation/enums/source';
import { LocaleId } from '../../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
import { selectLayers } from '../../../layers/actions/selectLayers';
import { dropOsd, getDeviceOsdLayer } from '../../../layers/osd/dropOsd';
import { changeScreenShares } from '../../../screens/model/changeScreenShares';
import { OsdTextPanel } from './OsdTextPanel';

afterEach(cleanup);

test('the question whether to delete all texts ends when a key of the desk selects those of another device', async () => {
  await startLiveLayers();
  setPageLanguage(LocaleId.enUS);
  const place = { guid: MAIN, sceneType: RegionFlag.PGM, point: { x: 5, y: 5 } };
  const size = { width: 1920, height: 1080 };
  for (const sn of [A, B]) changeScreenShares(sn, (share) => ({ ...share, pgmEdit: OnOff.on }));
  for (const sn of [A, B]) {
    await dropOsd({ sn, sourceId: 4, sourceType: LayerSourceType.textOSD, name: '', ...size }, place);
  }
  const select = (sn: string) => selectLayers([keyOf(getDeviceOsdLayer(sn) ?? expect.unreachable())]);
  select(A);
  const { getByText, queryByRole } = render(<OsdTextPanel />, { wrapper: PageLanguageProvider });
  fireEvent.click(getByText('Delete all OSDs'));
  expect(queryByRole('dialog')).not.toBeNull();
  act(() => select(B));
  expect(getByText('Delete all OSDs')).toBeDefined();
  expect(queryByRole('dialog')).toBeNull();
});
