/*
 * Runs the editor's keys, toolbar rules and quick grid against live screens with a simulated
 * service. Each test starts its own screens, acts through the same functions as the interface, and
 * then reads the result from the screen store. Changes are answered asynchronously, so a test
 * waits until no draft is left before it compares positions.
 */
import { expect, test, vi } from 'vitest';
import { findScreen, startLiveScreens } from '../../../../tests/support/liveScreens';
import { SpliceMode } from '../../foundation/enums/screen';
import { askOperator } from '../../foundation/ui/askOperator';
import { selectListedScreen } from '../list/selectListedScreen';
import { failedMosaicsAtom } from '../mosaic/failedMosaics';
import { useScreenStore } from '../stores/screenStore';
import { handleOutputKey } from './handleOutputKey';
import { readSelectedKeys, selectOutputs } from './outputSelection';
import { applyQuickGrid } from './quickGrid';
import { getDisabledToolbarButtons } from './toolbarRules';

vi.mock('../../foundation/logging/logger');
// The operator agrees unless a test queues another answer.
vi.mock('../../foundation/ui/askOperator', () => ({ askOperator: vi.fn(async () => true) }));

const [MAIN, LEFT] = ['SIM30006A-1', 'SIM30006A-2'];
const [ON_A, ON_B] = ['SIM30006A_101', 'SIM30006B_101'];

const press = (key: string, more = {}) =>
  handleOutputKey({ key, shiftKey: false, ctrlKey: false, metaKey: false, repeat: false, ...more });
/**
 * A draft stands for a change still on its way; an empty record means that all have been settled.
 */
const untilAnswered = () => expect.poll(() => useScreenStore.getState().mosaicDrafts).toEqual({});
const listTops = () => findScreen(MAIN)?.mosaic.outputs.map(({ pos }) => pos.y);
const listDisabled = () =>
  Object.entries(getDisabledToolbarButtons(useScreenStore.getState())).flatMap(([group, why]) => (why ? group : []));

test('keys move and delete the selected output only, although the other device has one with the same id', async () => {
  await startLiveScreens();
  selectOutputs(MAIN, [ON_B]);
  press('ArrowDown', { shiftKey: true });
  press('ArrowDown');
  // The two separate presses add up to 11. The repeat arrives while their change is still a draft,
  // so it must add nothing.
  press('ArrowDown', { repeat: true });
  await untilAnswered();
  expect([listTops(), useScreenStore.getState().selectInterfaces[0]?.pos.y]).toEqual([[0, 11], 11]);

  // Declines once only. The later Delete gets the default answer and goes through.
  vi.mocked(askOperator).mockResolvedValueOnce(false);
  press('Delete');
  press('Delete', { repeat: true });
  await untilAnswered();
  const loss = { question: expect.stringContaining('the audience loses this part of Main') };
  expect(askOperator).toHaveBeenCalledExactlyOnceWith(expect.objectContaining(loss));
  expect(findScreen(MAIN)?.mosaic.outputs).toHaveLength(2);

  press('Delete');
  // Polls the outputs first: the question is answered asynchronously, so right after the key there
  // may be no draft yet to wait for.
  await expect.poll(() => findScreen(MAIN)?.mosaic.outputs).toHaveLength(1);
  await untilAnswered();
  expect([findScreen(MAIN)?.mosaic.outputs.map(({ sn }) => sn), readSelectedKeys()]).toEqual([['SIM30006A'], []]);
});

test('the toolbar follows the selection, which ends with a change of the screen', async () => {
  await startLiveScreens();
  selectOutputs(MAIN, [ON_A]);
  // One output alone has nothing to be aligned to or packed against. With both selected, no group
  // is disabled.
  expect(listDisabled()).toEqual(['screenAlign', 'screenArrangement']);
  press('a', { ctrlKey: true });
  expect(listDisabled()).toEqual([]);
  useScreenStore.setState({ currentSpliceMode: SpliceMode.advancedSplicing });
  expect(listDisabled()).toEqual(['screenArrangement', 'layout']);
  // The outputs selected on the first screen must not stay selected once another is current.
  selectListedScreen(LEFT);
  expect(listDisabled()).toContain('fit-select');
});

test('a locked screen is not changed, and a refused grid counts as failed until a change is taken', async () => {
  const { service, toasts } = await startLiveScreens();
  const column = { row: 2, col: 1 };
  useScreenStore.setState({ screenLock: true });
  // The lock yields false and one toast, with no exception to catch.
  expect([await applyQuickGrid(MAIN, column), toasts.length]).toEqual([false, 1]);
  useScreenStore.setState({ screenLock: false });

  // Refuses a single request, so the identical call two lines on succeeds.
  service.faults.add({ kind: 'refusal', code: 8210, endpoint: 'PUT vexhub/screen/mosaic', times: 1 });
  expect([await applyQuickGrid(MAIN, column), listTops(), failedMosaicsAtom.get()]).toEqual([false, [0, 0], [MAIN]]);
  // The second output now lies below the first, 1080 down, and success takes the screen off the
  // failed list.
  expect([await applyQuickGrid(MAIN, column), listTops(), failedMosaicsAtom.get()]).toEqual([true, [0, 1080], []]);
  expect(findScreen(MAIN)?.mosaic.splice).toEqual({ row: 2, column: 1 });
});
