/*
 * Draws the panel by itself for an entered device of a live console, and then alters the editor
 * store directly, as a change from elsewhere would. The device has to be entered before drawing,
 * since the panel lists the screens of the entered device. Both tests look at the two hold keys:
 * whether they are there, and whether they are barred.
 */
import '../../../../../tests/support/drawnInProcess';
import { act, cleanup, render } from '@testing-library/react';
import { MemoryRouter } from 'react-router';
import { expect, onTestFinished, test } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { enterDevice } from '../../../device/project/deviceActions';
import { ScreenLoadingType } from '../../../foundation/enums/screen';
import { useEditorStore } from '../../../layers/layerEditorStore';
import { ScreenControlPanel } from './ScreenControlPanel';

test('when the shown screen is deleted elsewhere, BLACK and FREEZE do not pass to another one', async () => {
  await startLiveConsole();
  onTestFinished(cleanup);
  await enterDevice('SIM30006A');
  render(<ScreenControlPanel />, { wrapper: MemoryRouter });
  // Counted anew at each call. FREEZE and BLACK make two, and without a chosen screen there are
  // none.
  const listKeys = () => document.querySelectorAll('.top-controls button').length;
  expect(listKeys()).toBe(2);
  const readShown = () => document.querySelector('.screen-control-panel .ant-select')?.textContent;
  const shown = readShown();
  const { screenListModel } = useEditorStore.getState();
  // Wrapped in act, so that the panel is drawn again before it is read.
  act(() => useEditorStore.setState({ screenListModel: screenListModel.filter(({ name }) => name !== shown) }));
  // An empty text means that the picker still stands with nothing chosen. Had the whole panel
  // gone, it would be undefined, so this also shows that other screens remained and none was
  // picked.
  expect([readShown(), listKeys()]).toEqual(['', 0]);
});

test('a T-bar that rests mid-way bars BLACK and FREEZE of its own screens alone', async () => {
  await startLiveConsole();
  onTestFinished(cleanup);
  await enterDevice('SIM30006A');
  render(<ScreenControlPanel />, { wrapper: MemoryRouter });
  const name = document.querySelector('.screen-control-panel .ant-select')?.textContent;
  const { screenListModel } = useEditorStore.getState();
  const shown = screenListModel.find((one) => one.name === name) ?? expect.unreachable();
  // Super screens are passed over, as the panel does not list them.
  const other = screenListModel.find((one) => one !== shown && !one.isSuperScreen) ?? expect.unreachable();
  const readBars = () =>
    [...document.querySelectorAll('.top-controls button')].map((key) => key.getAttribute('aria-disabled'));
  // The other screen comes first and must leave both keys free, giving 'false' twice. Then the
  // shown one is blocked, giving 'true' twice. Each round replaces the whole block list, so the
  // first block does not linger.
  for (const { guid } of [other, shown]) {
    const screenBlockList = [{ guid, loadingType: ScreenLoadingType.tbar, exchanging: [] } as const];
    act(() => useEditorStore.setState({ isTBarStart: true, screenBlockList }));
    expect(readBars()).toEqual(Array(2).fill(String(guid === shown.guid)));
  }
});
