import { SCREEN_SHARE } from '../../api/contract/records/screenShapes';
import { makeWhole } from '../../api/contract/records/shape';
import { OnOff, ScreenCombinationType, ScreenType } from '../../foundation/enums/screen';
import { randomUuid } from '../../foundation/ids/random';
import type { DeviceScreenInfo } from '../../foundation/types/screen';
import type { EmptyScreenEntry } from '../../foundation/types/screenRecord';

type EmptyScreenFacts = Pick<EmptyScreenEntry, 'projectId' | 'minIpSn' | 'creationKey'> &
  Pick<DeviceScreenInfo, 'name' | 'createTime'>;

const MOSAIC_TYPE = 2;

/**
 * Makes the record of a screen without outputs. It is as whole as that of a device, with all that can be switched off.
 * Timing and colour come with the first output.
 */
export function buildEmptyScreenEntry(facts: EmptyScreenFacts): EmptyScreenEntry {
  const { projectId, minIpSn, name, createTime, creationKey } = facts;
  const guid = randomUuid();
  const screenInfo = makeWhole(SCREEN_SHARE, {
    guid,
    name,
    createTime,
    general: { name },
    screenId: 0,
    type: ScreenType.null,
    keyPosition: creationKey ? [creationKey.keyPosition] : [],
    combinationType: ScreenCombinationType.default,
    enable: OnOff.on,
    mosaic: { type: MOSAIC_TYPE, splice: { row: 1, column: 1 } },
  }) as DeviceScreenInfo;
  return { projectId, minIpSn, guid, screenInfo, creationKey };
}
