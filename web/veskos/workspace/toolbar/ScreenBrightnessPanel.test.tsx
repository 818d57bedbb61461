import '../../../../tests/support/drawnInProcess';
import { act, cleanup, fireEvent, screen as page, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { MAIN, startLiveLayers } from '../../../../tests/support/liveLayers';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { ScreenType } from '../../foundation/enums/screen';
import { activateScreen } from '../../layers/actions/activateScreen';
import { useEditorStore } from '../../layers/layerEditorStore';
import { chooseScreens } from '../../screens/model/chooseScreens';
import { ScreenBrightnessPanel } from './ScreenBrightnessPanel';

afterEach(cleanup);

test('a screen that has left the canvas while the panel is open is not dimmed', async () => {
  const { readSent } = await startLiveLayers();
  const findWall = () => useEditorStore.getState().screenListModel.find(({ type }) => type === ScreenType.LED);
  await expect.poll(findWall).toBeDefined();
  const wall = findWall() ?? expect.unreachable();
  await chooseScreens([wall.guid, MAIN]);
  activateScreen({ guid: wall.guid, sceneType: RegionFlag.PGM });
  render(<ScreenBrightnessPanel screen={findWall() ?? wall} offersNits={false} />);

  await act(() => chooseScreens([wall.guid]));
  const field = page.getByRole('spinbutton');
  act(() => field.focus());
  fireEvent.change(field, { target: { value: '12' } });
  act(() => field.blur());
  await expect.poll(() => readSent('POST vexhub/screen/brightness')).toMatchObject([{ guidList: [wall.guid] }]);
});
