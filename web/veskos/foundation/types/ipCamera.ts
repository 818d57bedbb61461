/*
 * Derives the decoding types from one contract shape.
 */
import type { IPC_DECODE_INFO } from '../../api/contract/records/ipCameraShapes';
import type { Of } from '../../api/contract/records/shape';

/**
 * Excludes null and undefined, so a reader must check `decodeStateInfo` before using it as this.
 */
export type IpcDecodeState = NonNullable<IpcDecodeInfo['decodeStateInfo']>;
export type IpcFetchState = NonNullable<IpcDecodeInfo['fetchStateInfo']>;
export type IpcDecodeDetail = IpcDecodeInfo['decodeDetails'][number];
export type IpcDecodeInfo = Of<typeof IPC_DECODE_INFO>;
