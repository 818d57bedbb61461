import { expect, test } from 'vitest';
import { startLiveScreens } from '../../../../tests/support/liveScreens';
import { A } from '../../../../tests/support/showBench';
import { cabinetGroupsAtom, loadCabinetGroups, setCabinetGroupName } from './cabinetGroups';

const BOX = 'SIM25116A';
const WALL = `${BOX}-1`;

test('each device gets the name of its own groups, and the refusal of one leaves the others theirs', async () => {
  const { device, other, toasts } = await startLiveScreens();
  const cabinetIDs = device(BOX)
    .cabinetList.slice(0, 2)
    .map(({ cabinetID }) => cabinetID);
  const group = { deviceSn: BOX, guid: WALL, name: 'Left', color: '#112233', cabinetIDs };
  other('POST screen/cabinet-group', { sn: BOX, body: [group] });
  await loadCabinetGroups(WALL);
  // The answer about another wall may come after the operator has turned to this one.
  await loadCabinetGroups('another wall');
  const [own] = cabinetGroupsAtom.get();
  if (!own) expect.unreachable();

  // The other device has no wall, so it refuses.
  expect(await setCabinetGroupName([{ ...own, deviceSn: A }, own], 'Right')).toBe(false);
  const names = [device(BOX).cabinetGroups, cabinetGroupsAtom.get()].map((groups) => groups.map(({ name }) => name));
  expect([names, toasts.length]).toEqual([[['Right'], ['Right']], 1]);
});
