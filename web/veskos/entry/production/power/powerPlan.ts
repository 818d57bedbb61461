import type { MessageId } from '../../../foundation/messages/lookup';
import { createAtom } from '../../../foundation/stores/atom';

/** How the power of a device is switched off and on. */
export interface PowerPlan {
  /** The serial port that the power controller is on. */
  com?: string;
  /** Whether the cycles end after `count`. Otherwise they go on until the operator stops them. */
  isByCount: boolean;
  count: number;
  intervalMinutes: number;
  /** How long the device may take to come back. */
  powerOnMinutes: number;
}

export const powerPlanAtom = createAtom<PowerPlan>('production-power-plan', {
  isByCount: false,
  count: 10,
  intervalMinutes: 5,
  powerOnMinutes: 3,
});

type NumberField = 'count' | 'intervalMinutes' | 'powerOnMinutes';

export const listNumberFields = ({ isByCount }: PowerPlan): NumberField[] => [
  isByCount ? 'count' : 'intervalMinutes',
  'powerOnMinutes',
];

/** Why the cycles cannot start. */
export function findPlanFlaw(plan: PowerPlan): MessageId | undefined {
  if (!plan.com) return 'production-power-test-comPlaceholder';
  return listNumberFields(plan).some((field) => !(plan[field] >= 1)) ? 'production-power-below-one' : undefined;
}
