import type {
  KvmPresetRecord,
  KvmScreenRecord,
  MediaProgramRecord,
  MediaServerRecord,
} from '../../../foundation/types/peripherals';
import { ID, shapeOf } from './shape';

export const MEDIA_SERVER = shapeOf<MediaServerRecord>({
  ...{ serverId: ID, name: '', ip: '', state: 0, type: 0, version: '' },
});

/** A programme of a media server. The first one may have the number 0. */
export const MEDIA_PROGRAM = shapeOf<MediaProgramRecord>({
  ...{ programId: 0, programName: '', programIndex: 0, isEmpty: false },
});

const KVM_SCREEN = shapeOf<KvmScreenRecord>({ screenIndex: ID, screenWidth: 0, screenHeight: 0 });

export const KVM_PRESET = shapeOf<KvmPresetRecord>({
  ...{ id: ID, name: '', active: 0, source: 0, mainScreenIndex: 0 },
  mediaScreens: [KVM_SCREEN],
});
