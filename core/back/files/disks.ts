/*
 * Lists the disks an operator may choose by asking Windows through PowerShell and leaving out the
 * letters that were recorded as system disks. The record is made on first use and kept until a
 * refresh, so a disk that appears later is offered even when it is not on USB. The query runner is
 * passed in, which lets the logic run without Windows. Where there is no Windows, folders can
 * stand for drives instead.
 */
import { execFile } from 'node:child_process';
import { readdir } from 'node:fs/promises';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { appLog } from '../../log';
import type { UDiskEntry } from './fileRequests';
import { toLog } from './toLog';

const FIXED_DISKS =
  'Get-WmiObject -Class Win32_LogicalDisk | Where-Object { $_.DriveType -eq 3 } | Select-Object DeviceID, Size';
const PHYSICAL_DISKS = 'Get-Disk | Select-Object DiskNumber, BusType';
const PARTITIONS = 'Get-Partition | Where-Object { $_.DriveLetter -ne $null } | Select-Object DriveLetter, DiskNumber';
const ALL_DISKS =
  'Get-WmiObject -Class Win32_LogicalDisk | Where-Object { $_.DriveType -eq 2 -or $_.DriveType -eq 3 } | Select-Object DeviceID, VolumeName, DriveType, Size';
const REMOVABLE = 2;

type Row = Record<string, unknown>;
/** Runs one of the fixed queries above, and never text of a page. */
export type DiskQuery = (query: string) => Promise<Row[]>;

/**
 * Logical disks come as 'C:' but partitions as 'C'. Without the colon the two can be matched.
 */
const letterOf = (deviceId: unknown) => String(deviceId).replace(':', '');

/** Logs what is new. A page that waits for a disk asks every second. */
export function createChangeLog(title: string): (value: unknown) => void {
  // Starts undefined, so the first value is logged as well.
  let last: string | undefined;
  return (value) => {
    const text = toLog(value);
    if (text !== last) appLog.info(`${title} ${text}`);
    last = text;
  };
}

/** Tells removable disks from those of the system, which were there when the console started. */
export function createDisks(query: DiskQuery) {
  let cachedSystemDisks = new Set<string>();
  let systemDisksInitialized = false;
  const logRows = createChangeLog('[获取u盘列表-裸数据]');

  async function initializeSystemDisks(): Promise<Set<string>> {
    // Later calls answer from the record without starting PowerShell.
    if (systemDisksInitialized) return cachedSystemDisks;
    appLog.info('正在初始化系统磁盘缓存...');
    try {
      // The results come back in the order of the queries, whichever ends first. One failure
      // rejects them all and leads to the fallback below.
      const [logical, physical, partitions] = await Promise.all([FIXED_DISKS, PHYSICAL_DISKS, PARTITIONS].map(query));
      for (const [name, rows] of Object.entries({ logicalDisks: logical, physicalDisks: physical, partitions })) {
        appLog.info(`系统磁盘缓存裸数据-${name}: [${toLog(rows)}]`);
      }
      // Goes from letter to disk number to bus, for example E to 1 to USB. A letter without a
      // partition or disk gives 'Unknown', which is not USB and so counts as system.
      const busOf = (letter: string) => {
        const disk = partitions?.find((partition) => partition.DriveLetter === letter)?.DiskNumber;
        return physical?.find(({ DiskNumber }) => disk !== undefined && DiskNumber === disk)?.BusType ?? 'Unknown';
      };
      const letters = (logical ?? []).flatMap(({ DeviceID }) => (DeviceID ? letterOf(DeviceID) : []));
      // C stays a system disk even when its bus is USB.
      cachedSystemDisks = new Set(letters.filter((letter) => letter === 'C' || busOf(letter) !== 'USB'));
      appLog.info(`系统磁盘缓存完成: [${[...cachedSystemDisks].join(', ')}]`);
    } catch (error) {
      appLog.error('系统磁盘缓存失败:', error);
      cachedSystemDisks = new Set(['C']);
    }
    // Set after a failure too, so the fallback holds until a refresh and is not retried on each
    // listing.
    systemDisksInitialized = true;
    return cachedSystemDisks;
  }

  return {
    initializeSystemDisks,
    // Disks present at this moment are judged anew, so an internal disk added since the last time
    // stops being offered.
    refreshSystemDisksCache() {
      systemDisksInitialized = false;
      return initializeSystemDisks();
    },
    // A failing query rejects here and is not turned into an empty list. The bus is written as USB
    // for each entry and is not looked up.
    async listRemovable(): Promise<UDiskEntry[]> {
      const system = await initializeSystemDisks();
      const rows = await query(ALL_DISKS);
      logRows(rows);
      return rows
        .filter(({ DeviceID }) => DeviceID && !system.has(letterOf(DeviceID)))
        .map(({ DeviceID, VolumeName, DriveType }) => ({
          path: `${DeviceID}\\`,
          diskNumber: letterOf(DeviceID),
          busType: 'USB',
          name: String(VolumeName ?? ''),
          driveType: DriveType === REMOVABLE ? 'Removable' : 'Fixed',
        }));
    },
  };
}

/** Asks Windows. */
export async function executePS(query: string): Promise<Row[]> {
  // Code page 65001 makes the output UTF-8, which is how it is read below. A query must hold no
  // double quotes, because they would end the -Command argument.
  const command = `chcp 65001 >nul & powershell -NoProfile -Command "& { ${query} } | ConvertTo-Json -Depth 3"`;
  const options = {
    encoding: 'utf8',
    maxBuffer: 1_048_576,
    windowsHide: true,
    windowsVerbatimArguments: true,
  } as const;
  // With /s, cmd strips just the outermost quotes and keeps those around the PowerShell command.
  // That works only because windowsVerbatimArguments stops Node from escaping them.
  const { stdout } = await promisify(execFile)('cmd.exe', ['/d', '/s', '/c', `"${command}"`], options);
  let rows: unknown;
  try {
    rows = JSON.parse(stdout.trim());
  } catch (error) {
    throw new Error(`JSON解析失败: ${(error as Error).message}`);
  }
  // ConvertTo-Json gives a bare object for a single row. Flattening makes one row and many rows
  // both a list, and null an empty one.
  return [rows ?? []].flat() as Row[];
}

/** The simulated drives: each folder in this one is a drive that is plugged in. */
export async function listSimulatedDisks(folder: string): Promise<UDiskEntry[]> {
  // A folder that cannot be read means no drives, not an error.
  const entries = await readdir(folder, { withFileTypes: true }).catch(() => []);
  return entries
    .filter((entry) => entry.isDirectory() && !entry.name.startsWith('.'))
    .map(({ name }) => ({
      path: `${join(folder, name).replaceAll('/', '\\')}\\`,
      diskNumber: name,
      busType: 'USB',
      name,
      driveType: 'Removable',
    }));
}
