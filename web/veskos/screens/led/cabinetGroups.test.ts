import { expect, test } from 'vitest';
import { startLiveScreens } from '../../../../tests/support/liveScreens';
import { A } from '../../../../tests/support/showBench';
import { closeProject } from '../../device/project/projectActions';
import { cabinetGroupsAtom, loadCabinetGroups, setCabinetGroupColor, setCabinetGroupName } from './cabinetGroups';

const BOX = 'SIM25116A';
const WALL = `${BOX}-1`;

/** Makes a group of two cabinets on the wall, and reads it. */
async function startGroup() {
  const page = await startLiveScreens();
  const { device, other } = page;
  const cabinetIDs = device(BOX)
    .cabinetList.slice(0, 2)
    .map(({ cabinetID }) => cabinetID);
  const group = { deviceSn: BOX, guid: WALL, name: 'Left', color: '#112233', cabinetIDs };
  other('POST screen/cabinet-group', { sn: BOX, body: [group] });
  await loadCabinetGroups(WALL);
  return page;
}

test('each device gets the name of its own groups, and the refusal of one leaves the others theirs', async () => {
  const { device, toasts } = await startGroup();
  // The answer about another wall may come after the operator has turned to this one.
  await loadCabinetGroups('another wall');
  const [own] = cabinetGroupsAtom.get();
  if (!own) expect.unreachable();

  // The other device has no wall, so it refuses.
  expect(await setCabinetGroupName([{ ...own, deviceSn: A }, own], 'Right')).toBe(false);
  const names = [device(BOX).cabinetGroups, cabinetGroupsAtom.get()].map((groups) => groups.map(({ name }) => name));
  expect([names, toasts.length]).toEqual([[['Right'], ['Right']], 1]);
});

test('groups that are read again and are the same give no cause to put the wall together anew', async () => {
  await startGroup();
  const before = cabinetGroupsAtom.get();
  await loadCabinetGroups(WALL);
  expect([before.length, cabinetGroupsAtom.get() === before]).toEqual([1, true]);
});

test('the last colour picked stays, however late the answers come and whatever was refused before it', async () => {
  const { device, service, readSent } = await startGroup();
  const ENDPOINT = 'PUT screen/cabinet-group';
  const pick = (colour: string) => setCabinetGroupColor(cabinetGroupsAtom.get(), colour);
  service.faults.add({ kind: 'delay', endpoint: ENDPOINT, delayMs: 100, times: 1 });
  service.faults.add({ kind: 'refusal', endpoint: ENDPOINT, code: 4711, times: 1 });
  const first = pick('#000001');
  await expect.poll(() => readSent(ENDPOINT)).toHaveLength(1);
  const renamed = setCabinetGroupName(cabinetGroupsAtom.get(), 'Refused');
  const others = ['#000002', '#000003', '#000004'].map(pick);
  expect(await Promise.all([first, renamed, ...others])).toEqual([true, false, true, true, true]);
  const readGroups = () => [device(BOX).cabinetGroups, cabinetGroupsAtom.get()].map(([one]) => [one?.name, one?.color]);
  expect([readGroups(), readSent(ENDPOINT).length]).toEqual([
    [
      ['Left', '#000004'],
      ['Left', '#000004'],
    ],
    3,
  ]);
});

test('a name that is given while the groups are being read stays, and a new colour does not undo it', async () => {
  const { device, service } = await startGroup();
  service.faults.add({ kind: 'delay', endpoint: 'PUT screen/cabinet-group', delayMs: 100, times: 1 });
  const reading = loadCabinetGroups(WALL);
  await Promise.all([reading, setCabinetGroupName(cabinetGroupsAtom.get(), 'Right')]);
  expect(cabinetGroupsAtom.get()).toMatchObject([{ name: 'Right' }]);
  await setCabinetGroupColor(cabinetGroupsAtom.get(), '#000001');
  expect(device(BOX).cabinetGroups).toMatchObject([{ name: 'Right', color: '#000001' }]);
});

test('a new name leaves the members as another console has changed them', async () => {
  const { device, other } = await startGroup();
  const [own = expect.unreachable()] = device(BOX).cabinetGroups;
  const cabinetIDs = [...own.cabinetIDs.slice(1), device(BOX).cabinetList[4]?.cabinetID ?? 0];
  other('PUT screen/cabinet-group', { sn: BOX, body: [{ ...own, cabinetIDs }] });
  expect(await setCabinetGroupName(cabinetGroupsAtom.get(), 'Right')).toBe(true);
  expect(device(BOX).cabinetGroups).toMatchObject([{ name: 'Right', cabinetIDs }]);
});

test('a name that is sent again leaves the members as another console has changed them since', async () => {
  const { device, other, loseAnswer } = await startGroup();
  const endpoint = 'PUT screen/cabinet-group';
  const [own = expect.unreachable()] = device(BOX).cabinetGroups;
  const cabinetIDs = own.cabinetIDs.slice(1);
  loseAnswer(endpoint, () => other(endpoint, { sn: BOX, body: [{ ...own, name: 'Right', cabinetIDs }] }));
  expect(await setCabinetGroupName(cabinetGroupsAtom.get(), 'Right')).toBe(true);
  expect(device(BOX).cabinetGroups).toMatchObject([{ name: 'Right', cabinetIDs }]);
});

test('a name that still waits for the members of its group when the project is closed is not sent', async () => {
  const { service, readSent } = await startGroup();
  service.faults.add({ kind: 'delay', endpoint: 'GET vexhub/screen/cabinet-group', delayMs: 100, times: 1 });
  const naming = setCabinetGroupName(cabinetGroupsAtom.get(), 'Right');
  await expect.poll(() => readSent('GET vexhub/screen/cabinet-group').length).toBeGreaterThan(1);
  closeProject();
  expect([await naming, readSent('PUT screen/cabinet-group')]).toEqual([false, []]);
});
