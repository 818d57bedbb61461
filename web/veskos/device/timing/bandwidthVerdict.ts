import { toast } from '../../../kit/toast/toast';
import { TimingCheckState } from '../../foundation/enums/timing';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import type { BandwidthEstimate } from '../../foundation/types/timing';

/** The least bandwidth that a connector takes. The console sets no limit of its own: what the device says counts. */
export const MIN_INTERFACE_BANDWIDTH = 0;

export type EstimatedBandwidth = Pick<BandwidthEstimate, 'currentBandwidth' | 'maxBandwidth'> & {
  state?: TimingCheckState;
};

/** Lists the reasons against an estimate. A timing that the connector does not know has no bandwidth to exceed. */
export function listBandwidthFlaws({ state, currentBandwidth, maxBandwidth }: EstimatedBandwidth): MessageId[] {
  const flaws: MessageId[] = [];
  if (state === TimingCheckState.nonstandard) flaws.push('nonstandard-msg-edid-over');
  else if (currentBandwidth > maxBandwidth) flaws.push('bandwidth-exceeded-msg-edid-max-over');
  if (currentBandwidth < MIN_INTERFACE_BANDWIDTH) flaws.push('bandwidth-exceeded-msg-edid-min-over');
  return flaws;
}

/** Tells the operator which connector cannot carry the choice. Answers whether there was anything to tell. */
export function warnOfBandwidth(flaws: readonly MessageId[], slotNumber: string, interfaceType: string): boolean {
  for (const id of flaws) toast.warning(formatMessage({ id }, { slotNumber, interfaceType }));
  return flaws.length > 0;
}
