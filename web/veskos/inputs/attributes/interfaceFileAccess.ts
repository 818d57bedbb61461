// The ways of the files that belong to single connectors, between a device and a disk.
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { deviceDirectory } from '../../foundation/instances/currentDevice';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';

const MOST_BYTES = 1024 * 1024;
/** What the shell answers for a file that no connector takes for its size. */
export const TOO_LARGE = 102;

/** The same rule for a file that was picked in the page, past the shell. */
export const isTooLarge = (file: File): boolean => file.size > MOST_BYTES;

/** How the shell reaches the connector's device, past the page. */
export const toFileAccess = async ({ sn, interfaceId }: Pick<DeviceInterface, 'sn' | 'interfaceId'>) => ({
  connectUrl: readDeviceBaseInfo(sn)?.connectUrl ?? '',
  token: await deviceDirectory.getDeviceToken(sn),
  interfaceId,
  interfaceIds: [{ interfaceId }],
});

/** Saves a file from a page in an ordinary browser, which has no other way to a disk. */
export function saveDownload(file: Blob, name: string): void {
  const link = document.createElement('a');
  link.href = URL.createObjectURL(file);
  link.download = name;
  link.click();
  URL.revokeObjectURL(link.href);
}
