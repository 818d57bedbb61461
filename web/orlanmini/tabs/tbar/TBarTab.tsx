import type { DeskTabProps } from '../deskTab';

/** Calibrates the lever of the small desk. */
export function TBarTab({ desk }: DeskTabProps) {
  return <p>{desk.deviceName}</p>;
}
