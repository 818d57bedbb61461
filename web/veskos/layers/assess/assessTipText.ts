import { AssessCheckResult } from '../../foundation/enums/source';
import type { MessageId } from '../../foundation/messages/lookup';

const TIPS: Readonly<Partial<Record<number, MessageId>>> = {
  [AssessCheckResult.resourceOverLimit]: 'layers-resource-limit',
  [AssessCheckResult.countOverLimit]: 'layers-number-limit',
  [AssessCheckResult.mainOverLimit]: 'main-layers-numbers-limit',
};

type Format = (message: { id: MessageId }) => string;

/** True for a verdict that names a limit of the device. */
export const namesLimit = (code: number) => code in TIPS;

const getAssessFailText = (format: Format) => format({ id: 'layer-resource-over-msg' });

/** Says in a short message why a change of the layers' shape does not fit their device. */
export function getAssessTipText(code: number, format: Format): string {
  const id = TIPS[code];
  return id ? format({ id }) : getAssessFailText(format);
}
