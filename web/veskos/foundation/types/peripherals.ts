/*
 * Names the records of cameras, media servers and KVM equipment, derived from two groups of
 * contract shapes.
 */
import type { CAMERA } from '../../api/contract/records/consoleShapes';
import type { KVM_PRESET, KVM_SCREEN, MEDIA_PROGRAM, MEDIA_SERVER } from '../../api/contract/records/peripheralShapes';
import type { Of } from '../../api/contract/records/shape';

export type PtzSignalRecord = Of<typeof CAMERA>;
export type MediaServerRecord = Of<typeof MEDIA_SERVER>;
export type MediaProgramRecord = Of<typeof MEDIA_PROGRAM>;

/**
 * Extends the server record with its programs, so it fits wherever a `MediaServerRecord` is
 * expected.
 */
export interface MediaServerDetail extends MediaServerRecord {
  programs: MediaProgramRecord[];
}

export type KvmScreenRecord = Of<typeof KVM_SCREEN>;
export type KvmPresetRecord = Of<typeof KVM_PRESET>;
