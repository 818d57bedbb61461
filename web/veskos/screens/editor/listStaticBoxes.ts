import { getBoundingRect, rightOf } from '../../../common/geometry/rectangles';
import type { Rectangle } from '../../../common/geometry/shapes';
import { ScreenType } from '../../foundation/enums/screen';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import type { LedScreenShare } from '../../foundation/types/topology';
import { toLedOutputLayoutItems, toOutputLayoutItems } from '../canvas/outputLayoutItems';

export interface StaticBox {
  id: string;
  name: string;
  /** The name of the screen that the box belongs to. */
  screenName: string;
  layout: Rectangle;
}

const MEMBER_GAP_PX = 200;

/**
 * Lists the boxes that can only be looked at: the canvases of an LED screen, or the members of a group side by side.
 */
export function listStaticBoxes(screen: ScreenRecord, ledShares: readonly LedScreenShare[]): StaticBox[] {
  if (!screen.isSuperScreen && screen.type !== ScreenType.LED) return [];
  let left = 0;
  return (screen.normalScreenList ?? [screen]).flatMap((member) => {
    const items = listItems(member, ledShares);
    const box = getBoundingRect(items.map(({ layout }) => layout));
    const shift = left - box.x;
    left = rightOf(box) + shift + MEMBER_GAP_PX;
    return items.map(({ id, name, layout }) => ({
      id: `${member.guid} ${id}`,
      name,
      screenName: member.name,
      layout: { ...layout, x: layout.x + shift, y: layout.y - box.y },
    }));
  });
}

function listItems({ guid, type, mosaic }: ScreenRecord, ledShares: readonly LedScreenShare[]) {
  if (type !== ScreenType.LED) return toOutputLayoutItems(mosaic.outputs);
  return ledShares
    .filter((share) => share.guid === guid)
    .flatMap(({ sn, canvasInfoList }) => toLedOutputLayoutItems(canvasInfoList.map((canvas) => ({ ...canvas, sn }))));
}
