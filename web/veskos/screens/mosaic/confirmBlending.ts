// Basic edge blending has one overlap for the whole screen, so it holds only for outputs in a regular grid.
import { isEqual } from '../../../common/isEqual';
import { tellRefusal } from '../../api/changes/tellRefusal';
import { isSuccess } from '../../api/client/serviceReply';
import { postScreenEdgeFusionMode, putScreenAssessEdgeFusionMode } from '../../api/endpoints/screenOutput';
import { getLayersBoundingBox } from '../../device/geometry/outputGeometry';
import { findScreenByGuid } from '../../device/screenRules/screenLookup';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { EdgeFusionMode, OnOff } from '../../foundation/enums/screen';
import { bottomInterfaceKey } from '../../foundation/ids/interfaceKey';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { changeScreenShares } from '../model/changeScreenShares';
import { useScreenStore } from '../stores/screenStore';
import type { Outputs } from './changeOutputs';
import { askAboutOutputs } from './outputQuestion';
import type { ScreenMosaicTask } from './runScreenMosaicTask';

const ADVANCED = { enable: OnOff.on, mode: EdgeFusionMode.advanced };

function findBasicBlended(guid: string): ScreenRecord | undefined {
  const screen = findScreenByGuid(guid, useScreenStore.getState().allScreen);
  return screen?.edgeFusion?.enable && screen.edgeFusion.mode === EdgeFusionMode.basic ? screen : undefined;
}

/** Only such changes have to wait for `confirmBlending`. All others are drawn at once. */
export const touchesBasicBlending = (tasks: readonly ScreenMosaicTask[]) =>
  tasks.some(({ guid }) => findBasicBlended(guid));

/** True when the changes may go on. Screens that need the advanced mode for them have then got it, after a yes. */
export async function confirmBlending(tasks: readonly ScreenMosaicTask[]): Promise<boolean> {
  const switching: ScreenRecord[] = [];
  for (const { guid, outputList } of tasks) {
    const screen = findBasicBlended(guid);
    const id = screen && (await findQuestion(screen, outputList));
    if (!id) continue;
    const text = formatMessage({ id });
    const question = { kind: 'blending', text: tasks.length > 1 ? `${screen.name}: ${text}` : text } as const;
    if (!(await askAboutOutputs(question))) return false;
    switching.push(screen);
  }
  return switching.length === 0 || switchToAdvanced(switching);
}

async function findQuestion({ guid, mosaic }: ScreenRecord, outputs: Outputs): Promise<MessageId | undefined> {
  if (outputs.length < 2) return undefined;
  const places = new Map(mosaic.outputs.map((output) => [bottomInterfaceKey(output), output.pos]));
  const hasMoved = outputs.some((output) => !isEqual(places.get(bottomInterfaceKey(output)) ?? output.pos, output.pos));
  if (hasMoved) return 'overlap-move-skip';

  const body = [{ guid, mosaic: { ...mosaic, outputs: [...outputs], window: getLayersBoundingBox(outputs) } }];
  const reply = await putScreenAssessEdgeFusionMode(body);
  // Without a verdict, the devices will judge the change itself.
  return isSuccess(reply) && reply.data?.[0]?.mode === EdgeFusionMode.advanced ? 'overlap-skip-advanced' : undefined;
}

async function switchToAdvanced(screens: readonly ScreenRecord[]): Promise<boolean> {
  const body = screens.map(({ guid }) => ({ guid, ...ADVANCED }));
  const seq = tagSequence.next(DeviceReportTag.screenEdgeFusionModeTag);
  const reply = await postScreenEdgeFusionMode(body, seq);
  if (!isSuccess(reply)) {
    tellRefusal('', reply);
    return false;
  }
  // The next change must not ask again because the report is late.
  for (const { guid, snList } of screens) {
    for (const sn of snList) {
      changeScreenShares(sn, (share) => (share.guid === guid ? { ...share, edgeFusion: ADVANCED } : share));
    }
  }
  return true;
}
