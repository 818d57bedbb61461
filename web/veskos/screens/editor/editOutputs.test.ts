import { expect, test, vi } from 'vitest';
import { findScreen, startLiveScreens } from '../../../../tests/support/liveScreens';
import { SpliceMode } from '../../foundation/enums/screen';
import { selectListedScreen } from '../list/selectListedScreen';
import { failedMosaicsAtom } from '../mosaic/failedMosaics';
import { outputQuestionAtom } from '../mosaic/outputQuestion';
import { useScreenStore } from '../stores/screenStore';
import { handleOutputKey } from './handleOutputKey';
import { readSelectedKeys, selectOutputs } from './outputSelection';
import { applyQuickGrid } from './quickGrid';
import { getDisabledToolbarButtons } from './toolbarRules';

vi.mock('../../foundation/logging/logger');

const [MAIN, LEFT] = ['SIM30006A-1', 'SIM30006A-2'];
const [ON_A, ON_B] = ['SIM30006A_101', 'SIM30006B_101'];

const press = (key: string, more = {}) =>
  handleOutputKey({ key, shiftKey: false, ctrlKey: false, metaKey: false, repeat: false, ...more });
const untilAnswered = () => expect.poll(() => useScreenStore.getState().mosaicDrafts).toEqual({});
const listTops = () => findScreen(MAIN)?.mosaic.outputs.map(({ pos }) => pos.y);
const listDisabled = () =>
  Object.entries(getDisabledToolbarButtons(useScreenStore.getState())).flatMap(([group, why]) => (why ? group : []));

test('keys move and delete the selected output only, although the other device has one with the same id', async () => {
  await startLiveScreens();
  selectOutputs(MAIN, [ON_B]);
  press('ArrowDown', { shiftKey: true });
  press('ArrowDown');
  press('ArrowDown', { repeat: true });
  await untilAnswered();
  expect([listTops(), useScreenStore.getState().selectInterfaces[0]?.pos.y]).toEqual([[0, 11], 11]);

  // The audience sees this screen, so a stray key takes nothing from it.
  const listDevices = () => findScreen(MAIN)?.mosaic.outputs.map(({ sn }) => sn);
  const answer = async (isAgreed: boolean) => {
    press('Delete');
    await expect.poll(() => outputQuestionAtom.get()?.text).toContain('the audience loses this part of Main');
    outputQuestionAtom.get()?.answer(isAgreed);
  };
  await answer(false);
  expect(listDevices()).toEqual(['SIM30006A', 'SIM30006B']);
  await answer(true);
  await expect.poll(listDevices).toEqual(['SIM30006A']);
  await untilAnswered();
  expect(readSelectedKeys()).toEqual([]);
});

test('the toolbar follows the selection, which ends with a change of the screen', async () => {
  await startLiveScreens();
  selectOutputs(MAIN, [ON_A]);
  expect(listDisabled()).toEqual(['screenAlign', 'screenArrangement']);
  press('a', { ctrlKey: true });
  expect(listDisabled()).toEqual([]);
  useScreenStore.setState({ currentSpliceMode: SpliceMode.advancedSplicing });
  expect(listDisabled()).toEqual(['screenArrangement', 'layout']);
  selectListedScreen(LEFT);
  expect(listDisabled()).toContain('fit-select');
});

test('a locked screen is not changed, and a refused grid counts as failed until a change is taken', async () => {
  const { service, toasts } = await startLiveScreens();
  const column = { row: 2, col: 1 };
  useScreenStore.setState({ screenLock: true });
  expect([await applyQuickGrid(MAIN, column), toasts.length]).toEqual([false, 1]);
  useScreenStore.setState({ screenLock: false });

  service.faults.add({ kind: 'refusal', code: 8210, endpoint: 'PUT vexhub/screen/mosaic', times: 1 });
  expect([await applyQuickGrid(MAIN, column), listTops(), failedMosaicsAtom.get()]).toEqual([false, [0, 0], [MAIN]]);
  expect([await applyQuickGrid(MAIN, column), listTops(), failedMosaicsAtom.get()]).toEqual([true, [0, 1080], []]);
  expect(findScreen(MAIN)?.mosaic.splice).toEqual({ row: 2, column: 1 });
});
