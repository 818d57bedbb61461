/*
 * Checks that replacing the contents of one device drops its empty places and pending seams and no
 * others, while closing the project drops nothing. Both kinds of state live in module-wide stores,
 * so they are reset after each case.
 */
import { expect, onTestFinished, test } from 'vitest';
import { startLiveReports } from '../../../../tests/support/liveReports';
import { closeProject } from '../../device/project/projectActions';
import { DeviceBusinessState } from '../../foundation/enums/device';
import { useCorrection } from './correction/correctionActions';
import { toCanvasKey } from './diagram/wallScene';
import { dropReplacedWalls } from './dropReplacedWalls';
import { createEmptyPlaces, emptyPlacesAtom } from './edit/emptyPlaces';

const [BOX, OTHER] = ['SIM25116A', 'SIM30006A'];
/**
 * Both devices share this guid, so only the serial number can tell their entries apart.
 */
const GUID = `${BOX}-1`;

test.for([
  ['a backup replaces what its device holds', [OTHER]],
  ['its project is closed', [BOX, OTHER]],
] as const)('of what this console keeps of a wall, the right part is left once %s', async ([end, left]) => {
  const { service } = await startLiveReports();
  onTestFinished(dropReplacedWalls());
  onTestFinished(() => {
    emptyPlacesAtom.set([]);
    useCorrection.setState(useCorrection.getInitialState(), true);
  });
  const place = { x: 0, y: 0, width: 128, height: 128 };
  for (const sn of [BOX, OTHER]) await createEmptyPlaces(GUID, toCanvasKey(sn, 1), [place]);
  useCorrection.setState({
    pendingSeams: [BOX, OTHER].map((sn) => ({ screenId: GUID, sn, cabinetId: 1001, side: 1, value: 0.9 })),
  });
  if (end === 'its project is closed') await closeProject();
  else service.cause(BOX, 'condition', { status: DeviceBusinessState.isApplyRestore });
  // The removal is started without being awaited and first imports its modules, so there is no
  // promise to wait for. In the closing case the pause gives a wrong removal time to show.
  await new Promise((resolve) => setTimeout(resolve, 500));
  expect(emptyPlacesAtom.get().map(({ group }) => group)).toEqual(left.map((sn) => toCanvasKey(sn, 1)));
  expect(useCorrection.getState().pendingSeams.map(({ sn }) => sn)).toEqual(left);
});
