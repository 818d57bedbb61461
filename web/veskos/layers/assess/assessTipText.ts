import { AssessCheckResult } from '../../foundation/enums/source';
import type { MessageId } from '../../foundation/messages/lookup';

const TIPS: Readonly<Partial<Record<number, MessageId>>> = {
  [AssessCheckResult.resourceOverLimit]: 'layers-resource-limit',
  [AssessCheckResult.countOverLimit]: 'layers-number-limit',
  [AssessCheckResult.mainOverLimit]: 'main-layers-numbers-limit',
};

/** True for a verdict that names a limit of the device. */
export const namesLimit = (code: number) => code in TIPS;

/** Says in a short message why a change of the layers' shape does not fit their device. */
export const getAssessTipText = (code: number, format: (message: { id: MessageId }) => string) =>
  format({ id: TIPS[code] ?? 'layer-resource-over-msg' });
