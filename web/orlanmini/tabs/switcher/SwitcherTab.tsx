import type { DeskTabProps } from '../deskTab';

/** Binds the small desk to this computer and to a switcher. */
export function SwitcherTab({ desk }: DeskTabProps) {
  return <p>{desk.deviceName}</p>;
}
