/*
 * Checks that findStreamInput gives the very record of an input that has both stream and network
 * data, and nothing for other signals.
 */
import { expect, test } from 'vitest';
import type { InterfaceRecord } from '../../../../veskos/foundation/types/interface';
import { SourceType } from '../../../model/enums';
import { toCropSignalRecord, toSignalRecord } from '../../../sources/model/signalRecords';
import { findStreamInput } from './findStreamInput';

const STREAM = { interfaceId: 5, streamInfo: {}, netInfo: {} } as InterfaceRecord;
const HDMI = { interfaceId: 6 } as InterfaceRecord;
const INPUT = { sourceId: 5, sourceType: SourceType.input };

// Input 6 is in the list but has no stream data. The camera shares number 5 with the stream, so
// only its source type keeps it from matching.
test.each([
  ['the input itself', toSignalRecord(INPUT), STREAM],
  ['another input', toSignalRecord({ ...INPUT, sourceId: 6 }), undefined],
  ['a crop of the input', toCropSignalRecord({ cropId: 1, cropIdObj: { sourceId: 5 } }, INPUT), undefined],
  ['a camera with its number', toSignalRecord({ ...INPUT, sourceType: SourceType.IPC }), undefined],
])('the addresses of a stream are looked for at %s', (_, signal, input) => {
  expect(findStreamInput(signal, [HDMI, STREAM])).toBe(input);
});
