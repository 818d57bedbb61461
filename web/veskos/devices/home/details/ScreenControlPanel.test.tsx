import '../../../../../tests/support/drawnInProcess';
import { act, cleanup, render } from '@testing-library/react';
import { MemoryRouter } from 'react-router';
import { expect, onTestFinished, test } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { enterDevice } from '../../../device/project/deviceActions';
import { useEditorStore } from '../../../layers/layerEditorStore';
import { ScreenControlPanel } from './ScreenControlPanel';

test('when the shown screen is deleted elsewhere, BLACK and FREEZE do not pass to another one', async () => {
  await startLiveConsole();
  onTestFinished(cleanup);
  await enterDevice('SIM30006A');
  render(<ScreenControlPanel />, { wrapper: MemoryRouter });
  const listKeys = () => document.querySelectorAll('.top-controls button').length;
  expect(listKeys()).toBe(2);
  const readShown = () => document.querySelector('.screen-control-panel .ant-select')?.textContent;
  const shown = readShown();
  const { screenListModel } = useEditorStore.getState();
  act(() => useEditorStore.setState({ screenListModel: screenListModel.filter(({ name }) => name !== shown) }));
  expect([readShown(), listKeys()]).toEqual(['', 0]);
});
