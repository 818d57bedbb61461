/** By how much the speed of a sound fan may differ from its standard. */
const TOLERANCE = 0.15;
/** Below this temperature the computer may let its fan stand still. */
const STANDSTILL_LIMIT_CELSIUS = 40;

export interface FanSpeed {
  speed: number;
  /** The speed that the fan should have. For the fan of the console's computer it is unknown. */
  standardSpeed?: number;
  temperature: number;
}

/** Whether a fan turns as fast as it should. One whose standard is unknown is not judged by it. */
export const isAtStandardSpeed = ({ speed, standardSpeed }: Required<Omit<FanSpeed, 'temperature'>>) =>
  standardSpeed > 0 && Math.abs(speed - standardSpeed) <= standardSpeed * TOLERANCE;

export function isFanNormal({ speed, standardSpeed, temperature }: FanSpeed): boolean {
  if (standardSpeed === undefined) return speed > 0 || temperature <= STANDSTILL_LIMIT_CELSIUS;
  return isAtStandardSpeed({ speed, standardSpeed });
}
