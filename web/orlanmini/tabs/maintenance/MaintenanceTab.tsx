import type { DeskTabProps } from '../deskTab';

/** Updates and resets the small desk. */
export function MaintenanceTab({ desk }: DeskTabProps) {
  return <p>{desk.deviceName}</p>;
}
