import type { Size } from '../../../common/geometry/shapes';
import type { Field } from '../../../kit/form/section';
import { withFirstValue } from '../../../kit/form/withFirstValue';
import { isTaken } from '../../api/changes/confirmChange';
import { postScreenPhysicalSize } from '../../api/endpoints/screenOutput';
import { describeScreen, section } from '../../device/settings/section';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import type { MessageId } from '../../foundation/messages/lookup';
import { CANVAS_EXTENT } from '../../foundation/tables/canvasLimits';
import type { SwitchedSize } from '../../foundation/types/screen';
import { findOutputsObstacle } from '../model/memberShares';
import { type ScreenShare, screenSetting } from '../model/screenSetting';
import { resetLayerAspectRatios } from '../reports/resetLayerAspectRatios';
import { readScreen } from '../stores/screenStore';

export const PHYSICAL_SIZE_LIMITS = { realWidth: 64, realHeight: 64 };
const MOST_SCALE = 10;

/** A size may be ten times that of the screen, as long as the screen then still fits on half of the canvas. */
function getLimit({ guid }: Pick<ScreenShare, 'guid'>, side: keyof Size): number {
  const window = readScreen(guid)?.mosaic.window;
  const [extent, start] = side === 'width' ? [CANVAS_EXTENT.w, window?.x] : [CANVAS_EXTENT.h, window?.y];
  if (!window) return extent;
  const end = Math.abs((start ?? 0) + window[side]) || 1;
  const scale = Math.round((extent / 2 / end) * 100) / 100;
  return Math.floor(window[side] * Math.min(scale || MOST_SCALE, MOST_SCALE));
}

const sideField = (side: keyof Size, labelId: MessageId): Field<ScreenShare, SwitchedSize, MessageId> => ({
  kind: 'number',
  path: side,
  labelId,
  isExact: true,
  range: (_, share) => ({ min: PHYSICAL_SIZE_LIMITS.realWidth, max: getLimit(share, side) }),
});

/** Gives a size that was never set as that of the screen in pixels. This scales nothing, and is never too small. */
function withSize(size: SwitchedSize, { guid }: Pick<ScreenShare, 'guid'>): SwitchedSize {
  const window = readScreen(guid)?.mosaic.window;
  const isSet = size.width >= PHYSICAL_SIZE_LIMITS.realWidth && size.height >= PHYSICAL_SIZE_LIMITS.realHeight;
  if (isSet || !window) return size;
  const { realWidth, realHeight } = PHYSICAL_SIZE_LIMITS;
  return { ...size, width: Math.max(window.width, realWidth), height: Math.max(window.height, realHeight) };
}

/** How large the screen is in reality. The places of its layers are then told in these units. */
export const physicalSizeSection = section({
  titleId: 'screen-attr-virtual-point',
  setting: withFirstValue(
    screenSetting('physicalSize', {
      serves: 'screen',
      tag: DeviceReportTag.screenPhysicalSizeTag,
      pace: 'end',
      findObstacle: findOutputsObstacle,
      async send([{ guid, physicalSize }], { seq }) {
        const body = { guid, reqScreenPhysicalSize: [{ physicalSize }] };
        const request = postScreenPhysicalSize(body, { seq });
        // A ratio that was fixed in pixels does not hold in the new units. A refused size leaves the layers alone.
        if (physicalSize.enable && (await isTaken(request))) void unlockScreenLayerAspectRatios(guid);
        return request;
      },
    }),
    withSize,
  ),
  feature: (share) => describeScreen(share, 'Features.PhysicalSize'),
  switchPath: 'enable',
  fields: [
    sideField('width', 'screen-attr-virtual-point-width'),
    sideField('height', 'screen-attr-virtual-point-height'),
  ],
});

/**
 * Lets go of the fixed ratios of a screen's layers. Each device gets its own layers: their ids are unique there only.
 */
export async function unlockScreenLayerAspectRatios(guid: string): Promise<void> {
  await Promise.all((readScreen(guid)?.snList ?? []).map((sn) => resetLayerAspectRatios(guid, sn)));
}
