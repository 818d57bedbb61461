import { readShare } from '../../../../tests/support/readShare';
import '../../../../tests/support/drawnInProcess';
import { act, cleanup, fireEvent, screen as page, render } from '@testing-library/react';
import { afterEach, expect, onTestFinished, test } from 'vitest';
import { A, B, MAIN, startLiveLayers } from '../../../../tests/support/liveLayers';
import { useLedScreenStore } from '../../api/stores/ledScreenStore';
import { findScreenByGuid } from '../../device/screenRules/screenLookup';
import { DeviceOnlineState } from '../../foundation/enums/device';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { ScreenType } from '../../foundation/enums/screen';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import type { LedScreenShare } from '../../foundation/types/topology';
import { activateScreen } from '../../layers/actions/activateScreen';
import { useEditorStore } from '../../layers/layerEditorStore';
import { chooseScreens } from '../../screens/model/chooseScreens';
import { ScreenBrightnessPanel } from './ScreenBrightnessPanel';

afterEach(cleanup);

/** Opens the panel of an LED wall, while the wall is on the canvas beside other screens. */
async function openPanel(...others: string[]) {
  const live = await startLiveLayers();
  const findWall = () => useEditorStore.getState().screenListModel.find(({ type }) => type === ScreenType.LED);
  await expect.poll(findWall).toBeDefined();
  const wall = findWall() ?? expect.unreachable();
  await chooseScreens([wall.guid, ...others]);
  activateScreen({ guid: wall.guid, sceneType: RegionFlag.PGM });
  render(<ScreenBrightnessPanel screen={findWall() ?? wall} offersNits={false} />);
  return { ...live, wall };
}

test('a screen that has left the canvas while the panel is open is not dimmed', async () => {
  const { readSent, wall } = await openPanel(MAIN);
  await act(() => chooseScreens([wall.guid]));
  const field = page.getByRole('spinbutton');
  act(() => field.focus());
  fireEvent.change(field, { target: { value: '12' } });
  act(() => field.blur());
  await expect.poll(() => readSent('POST vexhub/screen/brightness')).toMatchObject([{ guidList: [wall.guid] }]);
});

test.each([0, 1])('a dead device keeps nobody from dimming the rest, be it strict (%i) or not', async (strict) => {
  const { service, device, wall } = await openPanel(MAIN);
  act(() => service.cause(B, 'condition', { online: DeviceOnlineState.offline, isStrict: Boolean(strict) }));
  await expect.poll(() => readDeviceBaseInfo(B)?.online).toBe(DeviceOnlineState.offline);
  const field = page.getByRole<HTMLInputElement>('spinbutton');
  expect(field.disabled).toBe(false);
  act(() => field.focus());
  fireEvent.change(field, { target: { value: '12' } });
  act(() => field.blur());
  const readRatio = (sn: string, guid: string) =>
    findScreenByGuid(guid, device(sn).screenList)?.adjustment.brightness.ratio;
  const before = readRatio(A, MAIN);
  await expect.poll(() => readRatio(wall.sn, wall.guid)).toBe(120);
  if (strict) expect(readRatio(A, MAIN)).toBe(before);
  else await expect.poll(() => readRatio(A, MAIN)).toBe(120);
});

test('a screen that a key of the desk adds meanwhile does not get the brightness that was begun for the others', async () => {
  const { wall } = await openPanel();
  const readBrightness = () =>
    [wall.guid, MAIN].map(
      (guid) => readShare(findScreenByGuid(guid, useEditorStore.getState().screenListModel))?.adjustment,
    );
  const before = readBrightness();
  const field = page.getByRole('spinbutton');
  act(() => field.focus());
  fireEvent.change(field, { target: { value: '12' } });
  await act(() => chooseScreens([wall.guid, MAIN]));
  fireEvent.blur(page.getByRole('spinbutton'));
  expect(readBrightness()).toEqual(before);
});

test('a sub-screen that is deleted while its slider is open leaves no slider for the whole wall', async () => {
  const { wall } = await openPanel();
  const setSubScreens = (subScreenList: unknown[]) =>
    useLedScreenStore.setState(({ ledScreenList }) => ({
      ledScreenList: ledScreenList.map((share) => ({ ...share, subScreenList }) as LedScreenShare),
      selectedSubScreens: new Map([[wall.guid, 7]]),
    }));
  onTestFinished(() => useLedScreenStore.setState({ selectedSubScreens: new Map() }));
  cleanup();
  const [cabinetInfo] = useLedScreenStore
    .getState()
    .ledScreenList.map(({ canvasInfoList }) => canvasInfoList[0]?.topologyList);
  setSubScreens([{ id: 7, general: { name: 'Banner' }, cabinetInfo }]);
  render(<ScreenBrightnessPanel screen={wall} offersNits={false} />);
  const isOpen = () => !page.getByRole<HTMLInputElement>('spinbutton', { name: /Banner/ }).disabled;
  expect(isOpen()).toBe(true);
  act(() => setSubScreens([]));
  expect(isOpen()).toBe(false);
});
