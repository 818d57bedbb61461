import type { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import type { DeviceScreenInfo } from '../../../web/veskos/foundation/types/screen';
import type { DeviceState } from '../state';
import { type Step, snapshot } from '../transact';
import { entryFor, getWritableShares } from './lookups';
import { reportScreens } from './screenRecords';

/** A setting of a screen that has a report of its own. */
export interface ScreenSetting<Entry> {
  /** Writes the setting into the screen. The entry is a copy for this device's share alone. */
  write(screen: DeviceScreenInfo, entry: Entry, device: DeviceState): void;
  tag: DeviceReportTag;
  tell(screen: DeviceScreenInfo): object;
  /** The only devices that are meant. Without it all are. */
  snList?: string[];
}

/** Writes each entry into all shares of the screen that it names, with one report for each device. */
export function changeScreens<Entry>(
  step: Step,
  entries: Entry[],
  guidOf: (entry: Entry) => string,
  { write, tag, tell, snList }: ScreenSetting<Entry>,
): void {
  for (const { device, screens } of getWritableShares(step.state, entries.map(guidOf), snList)) {
    for (const screen of screens) write(screen, snapshot(entryFor(step.state, screen, entries, guidOf)), device);
    reportScreens(step, device, tag, screens, tell);
  }
}
