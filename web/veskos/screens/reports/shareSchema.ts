// The shape that a reported share must have. One share without these fields would break the lists of all screens.
import * as v from 'valibot';
import { filledText, id, listOf, recordOf } from '../../api/contract/fields';
import { wholeRecord } from '../../device/reports/readReport';
import type { DeviceScreenInfo } from '../../foundation/types/screen';

const mosaic = v.object({ outputs: listOf({ interfaceId: id, pos: recordOf() }) });

export const WITH_MOSAIC = v.object({ mosaic });

export const SHARE = wholeRecord<DeviceScreenInfo>({
  guid: filledText,
  screenId: id,
  screenIdObj: v.object({ type: id }),
  general: v.object({ name: v.string() }),
  mosaic,
});
