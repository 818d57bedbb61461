import type { InterfaceRecord } from '../../foundation/types/interface';

/**
 * Gives interfaces that name their device. It need not say its own serial number in each of them, but lists that hold
 * the inputs of several devices tell these apart by it.
 */
export const withOwner = (sn: string, interfaces: readonly InterfaceRecord[]): readonly InterfaceRecord[] =>
  interfaces.every((one) => one.sn) ? interfaces : interfaces.map((one) => (one.sn ? one : { ...one, sn }));
