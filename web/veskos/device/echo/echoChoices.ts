// Where the operator's choices about live pictures are kept. The console's page makes them, and the page of the small
// desks, which has the same origin, reads them here.
import { isRecord } from '../../../common/isRecord';
import { OnOff } from '../../foundation/enums/screen';
import { pageStorage } from '../../foundation/storage/pageStorage';

/** The choices by project id or serial number. What is missing is on. */
export type EchoSwitches = Readonly<Record<string, unknown>>;

/** The names under which the two lists are kept. */
export const ECHO_MAP_NAMES = { projectEchoMap: 'sourceEchoMap', deviceEchoMap: 'deviceSourceEchoMap' } as const;

export type EchoMapName = (typeof ECHO_MAP_NAMES)[keyof typeof ECHO_MAP_NAMES];

export const toEchoSwitch = (value: unknown) => (value === OnOff.off ? OnOff.off : OnOff.on);

export function readEchoSwitches(name: EchoMapName): EchoSwitches {
  try {
    const kept: unknown = JSON.parse(pageStorage.getItem(name) ?? '{}');
    return isRecord(kept) ? kept : {};
  } catch {
    return {};
  }
}
