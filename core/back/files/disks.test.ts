/*
 * Runs the disk listing against canned PowerShell answers, and the clean-up of virtual device
 * folders against a fake file system with win32 paths. Neither needs a real disk or Windows. The
 * listing tests go through the same three start-up queries and the listing query as the real code,
 * told apart by a piece of their text.
 */
import { win32 } from 'node:path';
import { expect, test, vi } from 'vitest';
import { deleteVirtualDeviceFolders, isVirtualDeviceFolder } from '../../virtualDeviceStorage';
import { createDisks } from './disks';

/** What Windows answers for four disks: C: and D: inside the computer, E: on a cable, and the stick F:. */
const ANSWERS: [inQuery: string, rows: object[]][] = [
  [
    'DriveType -eq 2',
    [
      { DeviceID: 'C:', VolumeName: 'System', DriveType: 3 },
      { DeviceID: 'D:', VolumeName: null, DriveType: 3 },
      { DeviceID: 'E:', VolumeName: 'Backup', DriveType: 3 },
      { DeviceID: 'F:', VolumeName: null, DriveType: 2 },
    ],
  ],
  ['Win32_LogicalDisk', [{ DeviceID: 'C:' }, { DeviceID: 'D:' }, { DeviceID: 'E:' }]],
  [
    'Get-Disk',
    [
      { DiskNumber: 0, BusType: 'NVMe' },
      { DiskNumber: 1, BusType: 'USB' },
    ],
  ],
  [
    'Get-Partition',
    [
      { DriveLetter: 'C', DiskNumber: 0 },
      { DriveLetter: 'D', DiskNumber: 0 },
      { DriveLetter: 'E', DiskNumber: 1 },
    ],
  ],
];
/**
 * The first matching entry wins. The listing query also contains Win32_LogicalDisk, so its entry
 * must stay ahead of that one, or E: would lose its name and F: would vanish.
 */
const answer = async (query: string) => (ANSWERS.find(([part]) => query.includes(part))?.[1] ?? []) as never[];

// C: and D: lie on disk 0 (NVMe) and are held back. E: lies on disk 1 (USB), and F: is no fixed
// disk, so both are offered.
test('disks that were inside at the start are not offered', async () => {
  const disks = createDisks(answer);
  const stick = { path: 'F:\\', diskNumber: 'F', busType: 'USB', name: '', driveType: 'Removable' };
  const cabled = { path: 'E:\\', diskNumber: 'E', busType: 'USB', name: 'Backup', driveType: 'Fixed' };
  expect(await disks.listRemovable()).toEqual([cabled, stick]);
});

// One rejected start-up query fails all three together, which leaves C as the only system letter.
// D: shows up until the refresh queries again.
test('without an answer about the system only C: is kept back, until the disks are read anew', async () => {
  const query = vi.fn(answer).mockRejectedValueOnce(new Error('no answer'));
  const disks = createDisks(query);
  expect((await disks.listRemovable()).map(({ diskNumber }) => diskNumber)).toEqual(['D', 'E', 'F']);
  await disks.refreshSystemDisksCache();
  expect((await disks.listRemovable()).map(({ diskNumber }) => diskNumber)).toEqual(['E', 'F']);
});

// Each row holds the requested path, whether it counts as a virtual device folder, and the status
// of each target in order. Without statuses the deletion is not run.
test.for([
  ['Vesko\\data\\bxserver\\SN1', true, ['missing', 'failed', 'deleted', 'missing']],
  ['C:/ProgramData/Vesko/log/VeskoServer/SN1', true, ['missing', 'failed', 'deleted', 'missing']],
  ['Vesko\\data\\bxserver', false, []],
  ['Vesko\\settings', false, ['missing']],
  ['..\\..\\Windows', false, []],
  ['', false, []],
  ['D:\\data\\bxserver\\SN1', false, undefined],
] as const)('the clean-up of %s', async ([requested, isAsked, statuses]) => {
  const prefix = 'C:\\ProgramData';
  const files = {
    list: async () => [],
    // Just two folders exist here. Removing the one under data throws, which gives 'failed', and
    // the one under log gives 'deleted'.
    exists: async (path: string) => /data\\bxserver\\SN1$|log\\veskoserver\\SN1$/.test(path),
    async remove(path: string) {
      if (path.includes('\\data\\')) throw new Error('in use');
    },
  };
  expect(isVirtualDeviceFolder(prefix, requested, win32)).toBe(isAsked);
  if (!statuses) return;
  const { targets } = await deleteVirtualDeviceFolders(prefix, requested, { path: win32, files });
  expect(targets.map(({ status }) => status)).toEqual(statuses);
});
