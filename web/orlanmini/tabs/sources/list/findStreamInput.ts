import type { InterfaceRecord } from '../../../../veskos/foundation/types/interface';
import { SourceType } from '../../../model/enums';
import type { SignalRecord } from '../../../sources/model/records';

/**
 * Finds the input behind a source, if it gets its picture as a stream over IP. Cameras are numbered by themselves, so
 * one may have the number of an input, whose addresses are none of its business.
 */
export const findStreamInput = (
  { interfaceId, sourceType }: Pick<SignalRecord, 'interfaceId' | 'sourceType'>,
  interfaces: readonly InterfaceRecord[],
): InterfaceRecord | undefined =>
  sourceType === SourceType.input
    ? interfaces.find((input) => input.interfaceId === interfaceId && input.streamInfo && input.netInfo)
    : undefined;
