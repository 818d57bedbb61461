import type { DataChangePayload } from '../../foundation/types/businessSnapshot';

/** Snapshots share its lists, and none of them is ever changed in place. */
export const EMPTY_BUSINESS_SNAPSHOT: Readonly<DataChangePayload> = {
  screens: [],
  layers: [],
  inputs: [],
  presets: [],
  medias: [],
  cues: [],
  funcs: [],
  additionInfos: [],
  newProtocol: 1,
};
