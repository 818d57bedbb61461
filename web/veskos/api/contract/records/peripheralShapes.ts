import type {
  KvmPresetRecord,
  KvmScreenRecord,
  MediaProgramRecord,
  MediaServerDetail,
  MediaServerRecord,
} from '../../../foundation/types/peripherals';
import { ID, partOf, shapeOf } from './shape';

export const MEDIA_SERVER = shapeOf<MediaServerRecord>({
  ...{ serverId: ID, name: '', ip: '', state: 0, type: 0, version: '' },
});

/** A programme of a media server. The first one may have the number 0. */
export const MEDIA_PROGRAM = shapeOf<MediaProgramRecord>({
  ...{ programId: 0, programName: '', programIndex: 0, isEmpty: false },
});

/** What a report tells of a media server: the attributes that have changed. */
export const MEDIA_SERVER_CHANGE = partOf<MediaServerDetail>({
  ...{ serverId: ID, name: '', ip: '', state: 0, type: 0, version: '' },
  programs: [MEDIA_PROGRAM],
});

const KVM_SCREEN = shapeOf<KvmScreenRecord>({ screenIndex: ID, screenWidth: 0, screenHeight: 0 });

export const KVM_PRESET = shapeOf<KvmPresetRecord>({
  ...{ id: ID, name: '', active: 0, source: 0, mainScreenIndex: 0 },
  mediaScreens: [KVM_SCREEN],
});
