import { CONSOLE_CREATE_SEQ } from '../../foundation/config/requestConstants';
import type { LayerSourceTabLabel } from '../../foundation/enums/source';
import type { DataChangeManager } from '../DataChangeManager';

/** Where a report comes from. */
export interface Reporter {
  sn: string;
  seq?: number;
  /** Whether the report answers a request of this console. */
  isOwn: boolean;
}

/**
 * Whether an object was created by a press on a free key of the desk. It is not shown before that key is known, or it
 * would flash up on the first free one.
 */
export const isCreatedOnKey = ({ isOwn, seq }: Reporter) => isOwn && Number(seq) === CONSOLE_CREATE_SEQ;

/** Whether the keys show sources of this device, of one of these tabs. */
export const dataUpdatePrecheck = ({ model }: DataChangeManager, sn: string, tabs: readonly LayerSourceTabLabel[]) =>
  model.getCurrentPanelDevice()?.sn === sn && tabs.includes(model.getSignalType());
