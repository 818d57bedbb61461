// Small values that the device and screen pages share.
import { DeviceOnlineState } from '../../foundation/enums/device';
import { logger } from '../../foundation/logging/logger';
import type { MessageId } from '../../foundation/messages/lookup';
import { createAtom } from '../../foundation/stores/atom';

/** Why a cabinet did not take a file: its model, the file, or something else. */
export const CABINET_FAIL_MESSAGE_IDS: readonly MessageId[] = [
  'cabinet-fail-for-type',
  'cabinet-fail-for-file',
  'cabinet-fail-for-other',
];

/** What the keys of the desk are about, as the service has told it last. */
export const panelBtnConfigAtom = createAtom<unknown>('panel-btn-config', undefined);
panelBtnConfigAtom.subscribe((states) => logger.info(`全量按键业务状态::${JSON.stringify(states)}`));

export const isValidId = (id: unknown): boolean =>
  typeof id === 'number' ? id >= 0 : typeof id === 'string' && id !== '';

/** Whether something has a place, for searches that give nothing or -1 when there is none. */
export const isValidIndex = (index: number | undefined): index is number => (index ?? -1) >= 0;

export const isDeviceOnline = ({ online }: { online?: unknown }): boolean =>
  online === true || online === DeviceOnlineState.online;
