// Asks before a change of outputs that ends the basic edge blending. That has one overlap for the whole screen, so it
// holds only for outputs in a regular grid.

import { isEqual } from '../../../common/isEqual';
import { isSuccess } from '../../api/client/serviceReply';
import { putScreenAssessEdgeFusionMode } from '../../api/endpoints/screenOutput';
import { lastingOn } from '../../api/stores/terms';
import { getLayersBoundingBox } from '../../device/geometry/outputGeometry';
import { isOnAny } from '../../device/screenRules/commonState';
import { EdgeFusionMode, OnOff } from '../../foundation/enums/screen';
import { bottomInterfaceKey } from '../../foundation/ids/interfaceKey';
import { colon } from '../../foundation/messages/colon';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import type { DeviceScreenInfo } from '../../foundation/types/screen';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { readScreen } from '../stores/screenStore';
import type { Outputs } from './changeOutputs';
import { askAboutOutputs } from './outputQuestion';
import type { ScreenMosaicTask } from './runScreenMosaicTask';
import { setEdgeFusionMode } from './setEdgeFusionMode';

/**
 * Why outputs change without being moved by the operator. An overlap keeps the grid, so nothing is asked. Outputs that
 * are rotated or have a new timing may not fit the grid.
 */
export type ChangeCause = 'overlap' | 'rotation' | 'timing';

export function findBasicBlended(guid: string): ScreenRecord | undefined {
  const screen = readScreen(guid);
  const isBasic = ({ edgeFusion }: DeviceScreenInfo) => edgeFusion?.enable && edgeFusion.mode === EdgeFusionMode.basic;
  return screen && isOnAny(screen, isBasic) ? screen : undefined;
}

/**
 * Whether changes touch a screen with basic blending. Only these have to wait for `changeWithBlending`. All others are
 * drawn at once.
 */
export const touchesBasicBlending = (tasks: readonly ScreenMosaicTask[]) =>
  tasks.some(({ guid }) => findBasicBlended(guid));

/**
 * Makes a change of outputs. Screens that need the advanced mode for it get that first, after a yes. If the change is
 * then refused, they get the basic mode back: their outputs still overlap as before. They keep the advanced one while
 * the change may still be made, which would end the basic blending on air.
 */
export async function changeWithBlending(
  tasks: readonly ScreenMosaicTask[],
  change: () => Promise<boolean | undefined>,
  cause?: ChangeCause,
): Promise<boolean | undefined> {
  const isOpen = lastingOn(tasks.flatMap(({ guid }) => readScreen(guid)?.snList ?? []));
  const agreed: string[] = [];
  for (const { guid, outputList } of tasks) {
    const screen = findBasicBlended(guid);
    const id = screen && (await findQuestion(screen, outputList, cause));
    if (!isOpen()) return false;
    if (!id) continue;
    const text = formatMessage({ id });
    const question = { kind: 'blending', text: tasks.length > 1 ? `${screen.name}${colon()}${text}` : text } as const;
    if (!(await askAboutOutputs(question))) return false;
    agreed.push(guid);
  }
  // During the questions another console may have ended the blending, which must not come back on air.
  const switching = agreed.filter(findBasicBlended);
  const switchTo = (mode: EdgeFusionMode) =>
    setEdgeFusionMode(switching.map((guid) => ({ guid, enable: OnOff.on, mode })));
  if (switching.length === 0) return change();
  if (!(await switchTo(EdgeFusionMode.advanced)) || !isOpen()) return false;
  const isTaken = await change();
  if (isTaken === false && isOpen()) await switchTo(EdgeFusionMode.basic);
  return isTaken;
}

async function findQuestion(
  { guid, mosaic }: ScreenRecord,
  outputs: Outputs,
  cause: ChangeCause | undefined,
): Promise<MessageId | undefined> {
  if (outputs.length < 2) return undefined;
  const places = new Map(mosaic.outputs.map((output) => [bottomInterfaceKey(output), output.pos]));
  const hasMoved = outputs.some((output) => !isEqual(places.get(bottomInterfaceKey(output)) ?? output.pos, output.pos));
  if (hasMoved && !cause) return 'overlap-move-skip';

  const isIrregular = await isIrregularLayout({ guid, mosaic }, outputs);
  return isIrregular ? 'overlap-skip-advanced' : undefined;
}

/**
 * Whether the devices can only blend these outputs one by one. Without a verdict, they will judge the change itself.
 */
export async function isIrregularLayout(
  { guid, mosaic }: Pick<ScreenRecord, 'guid' | 'mosaic'>,
  outputs: Outputs,
): Promise<boolean> {
  const body = [{ guid, mosaic: { ...mosaic, outputs: [...outputs], window: getLayersBoundingBox(outputs) } }];
  const reply = await putScreenAssessEdgeFusionMode(body);
  return isSuccess(reply) && reply.data?.[0]?.mode === EdgeFusionMode.advanced;
}
