import { toast } from '../../../../kit/toast/toast';
import { askOperator, type Question } from '../../../api/changes/askOperator';
import { formatMessage } from '../../../foundation/messages/lookup';
import { isSeen } from '../../../screens/air/isScreenOnAir';
import { findWallObstacle } from '../../../screens/led/wallObstacle';
import { readScreen } from '../../../screens/stores/screenStore';

/** One device's part of a wall, by the guid of the screen. */
export interface WallPart {
  guid: string;
  sn: string;
}

/**
 * Whether a wall may be changed now, after a question if there is one. Until the answer another console may have locked
 * the wall, which is told, or the wall may have gone with its project.
 */
export async function mayChangeWall({ guid, sn }: WallPart, question?: Question): Promise<boolean> {
  if (question && !(await askOperator(question))) return false;
  const wall = readScreen(guid);
  const obstacle = wall && findWallObstacle(wall, sn);
  if (obstacle) toast.info(obstacle);
  return Boolean(wall) && !obstacle;
}

/** Whether so many cabinets may leave a wall now. Asks first where the audience sees it. */
export function mayTakeOff(part: WallPart, num: number): Promise<boolean> {
  const screen = readScreen(part.guid);
  if (num === 0 || !screen || !isSeen(screen)) return mayChangeWall(part);
  const count = formatMessage({ id: 'box-maintain-select-data' }, { num });
  return mayChangeWall(part, {
    title: formatMessage({ id: 'common-delete' }),
    question: formatMessage({ id: 'wall-take-off-on-air' }),
    names: [`${screen.name} · ${count}`],
  });
}
