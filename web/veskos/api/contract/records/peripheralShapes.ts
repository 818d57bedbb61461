import type { KvmSource, MediaServerType } from '../../../foundation/enums/peripherals';
import type { OnOff } from '../../../foundation/enums/screen';
import { anything, ID, partOf, shapeOf } from './shape';

export const MEDIA_SERVER = shapeOf({
  serverId: ID,
  name: '',
  ip: '',
  /** Whether the server is online. */
  state: 0 as OnOff,
  type: 0 as MediaServerType,
  version: '',
});

/** A programme of a media server. The first one may have the number 0. */
export const MEDIA_PROGRAM = shapeOf({
  programId: 0,
  programName: '',
  programIndex: 0,
  /** Whether the programme has contents. In spite of its name, true means that it does. */
  isEmpty: false,
});

/** What a report tells of a media server: the attributes that have changed. */
export const MEDIA_SERVER_CHANGE = partOf({
  serverId: ID,
  name: '',
  ip: '',
  state: 0,
  type: 0,
  version: '',
  programs: [MEDIA_PROGRAM],
});

export const KVM_SCREEN = shapeOf({
  /** The screen's number, from 1. */
  screenIndex: ID,
  screenWidth: 0,
  screenHeight: 0,
  presetID: anything<number | undefined>(),
});

export const KVM_PRESET = shapeOf({
  id: ID,
  name: '',
  active: 0 as OnOff,
  source: 0 as KvmSource,
  mainScreenIndex: 0,
  mediaScreens: [KVM_SCREEN],
});
