/*
 * Derives the echo entry from its contract shape, and the layout element from that entry.
 */
import type { ECHO_ENTRY } from '../../api/contract/records/deviceShapes';
import type { Of } from '../../api/contract/records/shape';

export type EchoLayoutEntry = EchoEntry['echoLayout'][number];
export type EchoEntry = Of<typeof ECHO_ENTRY>;
