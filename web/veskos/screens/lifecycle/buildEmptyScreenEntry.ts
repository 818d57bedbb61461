import { EdgeFusionMode, OnOff, ScreenCombinationType, ScreenType } from '../../foundation/enums/screen';
import { randomUuid } from '../../foundation/ids/random';
import type { DeviceScreenInfo } from '../../foundation/types/screen';
import type { EmptyScreenEntry } from '../../foundation/types/screenRecord';

type EmptyScreenFacts = Pick<EmptyScreenEntry, 'projectId' | 'minIpSn' | 'creationKey'> &
  Pick<DeviceScreenInfo, 'name' | 'createTime'>;

const MOSAIC_TYPE = 2;
const { off, on } = OnOff;

/** It has every switch, and all are off. Timing and colour are missing: they come with the first output. */
export function buildEmptyScreenEntry(facts: EmptyScreenFacts): EmptyScreenEntry {
  const { projectId, minIpSn, name, createTime, creationKey } = facts;
  const guid = randomUuid();
  const screenInfo = {
    guid,
    name,
    createTime,
    general: { name },
    screenId: 0,
    screenIdObj: { id: 0, type: ScreenType.null },
    type: ScreenType.null,
    snList: [] as string[],
    keyPosition: creationKey ? [creationKey.keyPosition] : [],
    isSuperScreen: false,
    combinationType: ScreenCombinationType.default,
    enable: on,
    mosaic: {
      interfaceId: 0,
      type: MOSAIC_TYPE,
      window: { x: 0, y: 0, width: 0, height: 0 },
      splice: { row: 1, column: 1 },
      isShowRect: off,
      outputs: [],
    } as DeviceScreenInfo['mosaic'],
    template: { id: 0, type: 0, moduleType: 0 },
    edge: { enable: off, width: 0, height: 0 },
    edgeFusion: { enable: off, mode: EdgeFusionMode.basic },
    physicalSize: { enable: off, width: 0, height: 0 },
    testPattern: { enable: off },
    ftb: { enable: off },
    tbar: { percent: 0 },
    freeze: off,
    pgmEdit: off,
    select: off,
    preview: off,
  } as DeviceScreenInfo;
  return { projectId, minIpSn, guid, screenInfo, creationKey };
}
