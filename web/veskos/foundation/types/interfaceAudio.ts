import type { CHANNEL } from '../../api/contract/records/interfaceShapes';
import type { Of } from '../../api/contract/records/shape';
import type { OnOff } from '../enums/screen';
import type { InterfaceRecord } from './interface';

export type AudioChannel = Of<typeof CHANNEL>;
export type InterfaceAudio = NonNullable<InterfaceRecord['audio']>;

/** The connections from columns to rows. A header is a text "slot,connector,channel,interfaceId,isValid". */
export interface AudioMatrix {
  columnHeader: string[];
  rowHeader: string[];
  /** The connections, row by row. A row is fed by at most one column. */
  matrixData: OnOff[][];
}
