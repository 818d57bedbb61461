/*
 * Checks the backup of ports and devices, from the pure rules for pairing, merging and folding to
 * changes sent to a simulated service. The later tests start that service, let `send` act as
 * another console and compare what the device keeps with what was asked for. Several inject lost
 * answers or refusals, because a port reports only that it stands by and not for which master.
 * What this console remembers must therefore be matched with the report, and nothing may be sent
 * where the two leave doubt.
 */
import { expect, test } from 'vitest';
import { startLiveReports } from '../../../../../tests/support/liveReports';
import { toastStore } from '../../../../kit/toast/toast';
import { useLedScreenStore } from '../../../api/stores/ledScreenStore';
import { DeviceOnlineState, DeviceType, ModelId } from '../../../foundation/enums/device';
import { LinkState } from '../../../foundation/enums/interface';
import { NetPortMode, NetportBackupMode } from '../../../foundation/enums/ports';
import { OnOff } from '../../../foundation/enums/screen';
import type { NetPortRecord } from '../../../foundation/types/topology';
import { foldCabinetRows } from '../../../screens/led/foldCabinetRows';
import {
  buildNetportBackupPairs,
  findDualCardBackupCandidates,
  mergeNetportBackupList,
  pairPorts,
  readPortBackup,
  setPortBackup,
  withPair,
} from './netportBackup';

/**
 * A linked, physical port that does not stand by, which canBePaired accepts. The overrides come
 * last so that a test names only what differs.
 */
const port = (netportID: number, more: Partial<NetPortRecord> = {}): NetPortRecord => ({
  netportID,
  netportIndex: netportID - 1,
  netPortMode: NetPortMode.physics,
  fiberPortId: 0,
  linkState: LinkState.normalLink,
  backupState: OnOff.off,
  useRatio: 0,
  ...more,
});
const fibre = port(9, { netPortMode: NetPortMode.fiber, fiberPortId: 1 });

// By halves the step is half the count, rounded down: five ports give step 2, so 1-3 and 2-4, and
// 5 stays single. As neighbours the masters are 1, 3 and 5, and 5 has no next port.
test.each([
  ['eight by halves', 8, NetportBackupMode.port, '1-5 2-6 3-7 4-8'],
  ['five by halves', 5, NetportBackupMode.port, '1-3 2-4'],
  ['five as neighbours', 5, NetportBackupMode.adjacent, '1-2 3-4'],
  ['without a mode', 4, undefined, ''],
])('ports are paired: %s', (_, count, mode, pairs) => {
  // The fibre port is put first on purpose. If it were not filtered out before the positions are
  // counted, every pair would shift.
  const ports = [fibre, ...Array.from({ length: count }, (_, at) => port(at + 1))];
  const built = buildNetportBackupPairs(ports, mode);
  expect(built.map((pair) => `${pair.masterNetportId}-${pair.backupNetportId}`).join(' ')).toBe(pairs);
});

test('a port that is dragged onto another leaves the pair that it was in', () => {
  const pairs = buildNetportBackupPairs(
    [1, 2, 3, 4].map((id) => port(id)),
    NetportBackupMode.adjacent,
  );
  // The pairs were 1-2 and 3-4. The new pair takes 1 from the first and 4 from the second, so both
  // go, and ports 2 and 3 are left single.
  expect(withPair(pairs, { masterNetportId: 1, backupNetportId: 4 })).toEqual([
    { masterNetportId: 1, backupNetportId: 4 },
  ]);
});

test('the ports of a backup device step in where the own ones have failed or were replaced', () => {
  const lost = port(1, { linkState: LinkState.noLink });
  const [spare, active] = [port(1), port(2, { backupState: OnOff.on })];
  expect(mergeNetportBackupList([], [lost])).toEqual([lost]);
  // Port 1 has no link while its spare has one, and port 2 is replaced because the backup's port
  // is active. Port 3 has no counterpart in the backup list and gives no row.
  expect(mergeNetportBackupList([spare, active], [lost, port(2), port(3)])).toEqual([spare, active]);
  // Both ports are linked and the backup's is not active, so the own one stays, told apart by its
  // ratio of 5.
  expect(mergeNetportBackupList([port(2)], [port(2, { useRatio: 5 })])[0]?.useRatio).toBe(5);
});

test('the first row counts the cabinets of the ports that stand by for it', () => {
  // With a half of 2, ports 1 and 2 take on the counts of 3 and 4: 1 + 3 = 4 and 2 + 4 = 6. The
  // backups keep their own counts in the second row, and the odd fifth port comes last.
  const rows = foldCabinetRows(
    [1, 2, 3, 4, 5].map((cabinetNum) => ({ cabinetNum, placedNum: cabinetNum })),
    2,
  );
  expect(rows.map((row) => row.map(({ cabinetNum }) => cabinetNum))).toEqual([[4, 6], [3, 4], [5]]);
});

test('a partner for dual-card backup is a free, equal device that is there', () => {
  const device = (sn: string, more = {}) => ({
    sn,
    deviceName: sn,
    modelId: ModelId.Yorv2,
    version: '1',
    type: DeviceType.controlMerge,
    online: DeviceOnlineState.online,
    ...more,
  });
  // Each device after B differs from A in one trait only, so each is turned down for a single
  // reason. A is left out as it cannot be its own partner.
  const devices = [
    device('A'),
    device('B'),
    device('other model', { modelId: ModelId.Fyrn3 }),
    device('away', { online: DeviceOnlineState.offline }),
    device('taken', { deviceBackup: { master: { sn: 'X' }, slave: [] } }),
    device('other firmware', { version: '2' }),
  ];
  expect(findDualCardBackupCandidates(devices, 'A').map(({ sn }) => sn)).toEqual(['B']);
  // Without a device to compare with, nothing can count as equal, so the list is empty.
  expect(findDualCardBackupCandidates(devices, 'unknown')).toEqual([]);
});

test('a partner is chosen without a change to the pairs of another console, and the other way round', async () => {
  const { service, send } = await startLiveReports();
  const [own, partner] = ['SIM25116A', 'SIM25116L'];
  const readKept = () => {
    const { netportBackupPairs, kept } = service.state.devices[own] ?? expect.unreachable();
    return [netportBackupPairs, kept.dualCard];
  };
  // These follow neither rule: halves would give 1-3 and 2-4, neighbours 1-2 and 3-4.
  const crossed = [
    { masterNetportId: 1, backupNetportId: 4 },
    { masterNetportId: 2, backupNetportId: 3 },
  ];
  // Sent past setPortBackup, as another console would do it, so this console does not remember
  // these pairs.
  send(own, 'PUT vexhub/screen/netport-backup', { sn: own, list: crossed });
  const dualCard = { enable: OnOff.on, sn: partner };
  // The change names no pairs. If it sent its own idea of them, the crossed ones would be
  // overwritten.
  await setPortBackup(own, { dualCard });
  expect(readKept()).toEqual([crossed, dualCard]);

  const noCard = { enable: OnOff.off, sn: '' };
  send(own, 'PUT vexhub/screen/netport-backup', { sn: own, dualCard: noCard });
  await setPortBackup(own, { pairs: crossed });
  expect(readKept()).toEqual([crossed, noCard]);
  // The ports that stand by are the same as if they were paired by halves.
  const ports = [1, 2, 3, 4].map((id) => port(id, { backupState: id > 2 ? OnOff.on : OnOff.off }));
  // The remembered pairs fit the standby ports 3 and 4. Halves would need the same backups but
  // other masters, so no mode is reported.
  expect(readPortBackup(own, ports)).toEqual({ mode: undefined, pairs: crossed });
  // Nothing is remembered for the partner, so the same ports are read by the first rule that fits,
  // which is halves.
  expect(readPortBackup(partner, ports).mode).toBe(NetportBackupMode.port);
});

test('ports that are paired one after the other keep the pairs before them, and unknown pairs are left alone', async () => {
  const { service, send } = await startLiveReports();
  const sn = 'SIM25116A';
  const readPairs = () => service.state.devices[sn]?.netportBackupPairs;
  // pairPorts looks up the ports in the store, so the first list of screens must have arrived.
  await expect.poll(() => useLedScreenStore.getState().ledScreenList.some((share) => share.sn === sn)).toBe(true);
  const chosen = [{ masterNetportId: 3, backupNetportId: 8 }];
  const dragged = [
    { masterNetportId: 1, backupNetportId: 9 },
    { masterNetportId: 2, backupNetportId: 7 },
  ];
  // All three start at once but take turns, and each reads the pairs only when its turn comes.
  // Read at the call, they would each start from the same old list, and the last would wipe out
  // the others.
  await Promise.all([setPortBackup(sn, { pairs: chosen }), ...dragged.map((pair) => pairPorts(sn, pair))]);
  expect(readPairs()).toEqual([...chosen, ...dragged]);

  const others = [{ masterNetportId: 4, backupNetportId: 6 }];
  // The report of these does not name them.
  send(sn, 'PUT vexhub/screen/netport-backup', { sn, list: others });
  // One port stands by now, but three pairs are remembered, so they no longer fit. With standby
  // ports and no known pairs, pairPorts warns and sends nothing.
  await pairPorts(sn, { masterNetportId: 3, backupNetportId: 8 });
  expect(readPairs()).toEqual(others);
  expect(toastStore.getState().newest?.text).toContain('unknown');
});

test('a pair whose answer is lost is added to what another console has paired since', async () => {
  const { device, send, loseAnswer } = await startLiveReports();
  const sn = 'SIM25116A';
  const listPorts = () => useLedScreenStore.getState().ledScreenList.find((share) => share.sn === sn)?.netPortList;
  await expect.poll(listPorts).toBeDefined();
  const endpoint = 'PUT vexhub/screen/netport-backup';
  const theirs = buildNetportBackupPairs(listPorts(), NetportBackupMode.port);
  const pair = { masterNetportId: 1, backupNetportId: 2 };
  // While the answer is lost, the other console pairs the ports by halves. The repetition must
  // read the pairs again, or it would put its older list over theirs.
  loseAnswer(endpoint, () => send(sn, endpoint, { sn, list: theirs }));
  await pairPorts(sn, pair);
  // The pairs of ports 1 and 2 give way to 1-2, and the rest of the other console's pairs remain.
  expect(device(sn).netportBackupPairs).toEqual(withPair(theirs, pair));
});

test('ports that are paired while the wall cannot be read are refused, and no backup counts as unknown', async () => {
  const { service, device, toasts } = await startLiveReports();
  const sn = 'SIM25116A';
  await expect.poll(() => useLedScreenStore.getState().ledScreenList.some((share) => share.sn === sn)).toBe(true);
  const pairs = [{ masterNetportId: 1, backupNetportId: 2 }];
  await setPortBackup(sn, { pairs });
  // Set only after the first pairs are stored, so that just the read at the start of pairPorts is
  // refused.
  service.faults.add({ kind: 'refusal', code: 8210, endpoint: 'GET vexhub/screen/topology' });
  await pairPorts(sn, { masterNetportId: 3, backupNetportId: 4 });
  // Comparing the whole list also proves that the warning about unknown pairs does not appear: the
  // refused read is told as the failure of the change itself.
  expect(toasts).toEqual([expect.stringContaining('8210')]);
  expect(device(sn).netportBackupPairs).toEqual(pairs);
});

test('pairs whose answers were lost are unknown, and the next pairing does not bring the older ones back', async () => {
  const { service, device, toasts } = await startLiveReports();
  const sn = 'SIM25116A';
  await expect.poll(() => useLedScreenStore.getState().ledScreenList.some((share) => share.sn === sn)).toBe(true);
  await setPortBackup(sn, { pairs: [{ masterNetportId: 3, backupNetportId: 8 }] });
  // Twice, so that the repetition loses its answer as well and the change ends in doubt.
  service.faults.add({ kind: 'cutOff', endpoint: 'PUT vexhub/screen/netport-backup', times: 2 });
  // Port 8 is the backup here as in the older pair 3-8. The report looks the same for both, so it
  // cannot settle which one the device has.
  const newer = [{ masterNetportId: 4, backupNetportId: 8 }];
  await setPortBackup(sn, { pairs: newer });
  expect(toasts).toHaveLength(1);
  // Two remembered lists fit the report, so readPortBackup gives no pairs. Building on the older
  // list would bring 3-8 back.
  await pairPorts(sn, { masterNetportId: 1, backupNetportId: 7 });
  expect(device(sn).netportBackupPairs).toEqual(newer);
  expect(toasts.at(-1)).toContain('unknown');
});

test('pairs that a device has never got spoil neither those that it has nor the next press', async () => {
  const { service, device } = await startLiveReports();
  const sn = 'SIM25116A';
  const listPorts = () => useLedScreenStore.getState().ledScreenList.find((share) => share.sn === sn)?.netPortList;
  await expect.poll(listPorts).toBeDefined();
  const [a, b, c, d, ...rest] = buildNetportBackupPairs(listPorts(), NetportBackupMode.port);
  // The test needs four pairs: two to cross and two to break up. This also narrows the types for
  // the lines below.
  if (!a || !b || !c || !d) return expect.unreachable();
  // These stand by as if the ports were paired by halves.
  const crossed = [
    { ...a, backupNetportId: b.backupNetportId },
    { ...b, backupNetportId: a.backupNetportId },
  ];
  // With eight ports this is 1-6, 2-5, 3-7 and 4-8. Ports 5 to 8 stand by as under halves, so only
  // what was remembered tells them apart.
  await setPortBackup(sn, { pairs: [...crossed, c, d, ...rest] });
  // Takes the master of one pair and the backup of another, such as 3-8, so that both old pairs
  // have to go.
  const wanted = { ...c, backupNetportId: d.backupNetportId };
  service.faults.add({ kind: 'disconnect', endpoint: 'PUT vexhub/screen/netport-backup', times: 2 });
  await pairPorts(sn, wanted);
  expect(device(sn).netportBackupPairs).toEqual([...crossed, c, d, ...rest]);
  // The list that never arrived has one pair fewer than the device has standby ports, so it does
  // not fit the report. That leaves the crossed list as the one to build on.
  await pairPorts(sn, wanted);
  expect(device(sn).netportBackupPairs).toEqual([...crossed, ...rest, wanted]);
});
