import type { DeskTabProps } from '../deskTab';

/** Names the small desk and sets its network. */
export function DeviceInfoTab({ desk }: DeskTabProps) {
  return <p>{desk.deviceName}</p>;
}
