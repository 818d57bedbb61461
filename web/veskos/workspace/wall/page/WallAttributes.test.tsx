/*
 * Checks against simulated live screens that the models on offer follow the library of the device.
 * Each time a selection begins, the panel loads the library into an atom, and the test compares
 * the number of entries there with what the device holds.
 */
import '../../../../../tests/support/drawnInProcess';
import { act, cleanup, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveScreens } from '../../../../../tests/support/liveScreens';
import { useLedScreenStore } from '../../../api/stores/ledScreenStore';
import { selectListedScreen } from '../../../screens/list/selectListedScreen';
import { cabinetModelsAtom } from '../edit/cabinetModel';
import { useOpenWall } from './useOpenWall';
import { WallAttributes } from './WallAttributes';

const BOX = 'SIM25116A';

afterEach(cleanup);

/**
 * Opens the wall by the real hook, as the page does, and draws nothing until there is one.
 */
function Attributes() {
  const wall = useOpenWall();
  return wall && <WallAttributes wall={wall} />;
}

test('what cabinets can become is read anew whenever some are selected, as their library may be another one', async () => {
  const { device, other } = await startLiveScreens();
  selectListedScreen(`${BOX}-1`);
  render(<Attributes />);
  const countModels = () => cabinetModelsAtom.get().filter(({ sn }) => sn === BOX).length;
  // No ids must give an empty map: the panel goes by the size of the map, so a device with an
  // empty list would still count as a selection.
  const select = (...ids: number[]) =>
    act(() => useLedScreenStore.setState({ currentCabinetIdsMap: new Map(ids.length > 0 ? [[BOX, ids]] : []) }));
  const [{ cabinetID } = expect.unreachable()] = device(BOX).cabinetList;
  select(cabinetID);
  // Loading takes a while, so the count is polled until it matches.
  await expect.poll(countModels).toBe(device(BOX).cabinetLibraryList.length);
  // The selection has to end first. The library is read when a selection begins, not when it
  // merely changes.
  select();
  const [{ id } = expect.unreachable()] = device(BOX).cabinetLibraryList;
  // Deletes an entry behind the panel's back, so the count can match again only after a fresh
  // load.
  other('DELETE cabinet/bcp', { sn: BOX, body: { ids: [id] } });
  select(cabinetID);
  await expect.poll(countModels).toBe(device(BOX).cabinetLibraryList.length);
});
