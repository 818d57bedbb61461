import { hasPart, isEqual } from '../../../common/isEqual';
import { toast } from '../../../kit/toast/toast';
import { findRefuser, tellRefusal } from '../../api/changes/tellRefusal';
import { putScreenMosaic } from '../../api/endpoints/screenOutput';
import { atEnd, ownedBy } from '../../api/stores/owners';
import { lasting } from '../../api/stores/terms';
import { confirmOnDevices } from '../../device/core/confirmOnDevices';
import { isUnseen } from '../../device/reread/missedReports';
import { readUnseen } from '../../device/reread/readUnseen';
import { rereadWithin } from '../../device/reread/rereadSection';
import { findScreenByGuid } from '../../device/screenRules/screenLookup';
import { withScreenOutputs } from '../../device/screenRules/screenOutputs';
import { findDeviceObstacle, tellLeftOut, tellWait } from '../../device/settings/deviceRules';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { logger } from '../../foundation/logging/logger';
import { formatMessage } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceScreenList } from '../../foundation/stores/readDeviceSections';
import { changeScreenShares } from '../model/changeScreenShares';
import { type MosaicDraft, useScreenStore } from '../stores/screenStore';
import { findBasicBlended } from './changeWithBlending';
import { noteMosaicOutcome } from './failedMosaics';
import { withoutOuterFeathers } from './withoutOuterFeathers';

export interface ScreenMosaicTask extends MosaicDraft {
  guid: string;
}

/** For so long the outputs of a device are read before they are changed. */
const LONGEST_READING_MS = 300;

/** The end of the last task of each screen, by guid. */
const queues = ownedBy('project', new Map<string, Promise<boolean | undefined>>());
atEnd('project', () => useScreenStore.setState({ mosaicDrafts: {} }));

/**
 * Shows new outputs of screens at once, and sends them when the earlier edits of these screens are answered. They are
 * drawn over what the devices have reported, so a refused edit only has to be removed. True when the devices have taken
 * it, and nothing when they may still do so. The tasks of several screens go in one request, so that an output which
 * changes its screen is never in both or in neither.
 */
export async function runScreenMosaicTask(...tasks: ScreenMosaicTask[]): Promise<boolean | undefined> {
  const isSameProject = lasting();
  const drafts = showDrafts(tasks);
  const run = async (earlier: (boolean | undefined)[]) => {
    try {
      if (!isSameProject()) return false;
      // The task was made on top of the earlier ones. If one of them was refused, this one would bring it to the
      // devices after all.
      const tell = (error: unknown) => isSameProject() && tellFailure(error);
      const isTaken = !earlier.includes(false) && (await applyMosaics(drafts).catch(tell));
      // In the next project the same guids may mean other screens.
      if (isSameProject()) for (const { guid } of drafts) noteMosaicOutcome(guid, Boolean(isTaken));
      return isTaken;
    } finally {
      liftDrafts(drafts);
    }
  };
  const task = Promise.all(drafts.map(({ guid }) => queues.get(guid)?.then(Boolean))).then(run);
  for (const { guid } of drafts) queues.set(guid, task);
  const isTaken = await task;
  for (const { guid } of drafts) if (queues.get(guid) === task) queues.delete(guid);
  return isTaken;
}

/** Waits until no layout of this screen is on its way. Gives true when there was one. */
export async function untilLaidOut(guid: string): Promise<boolean> {
  const hadTask = queues.has(guid);
  for (let task = queues.get(guid); task; task = queues.get(guid)) await task;
  return hadTask;
}

/** Lists the devices that can tell what they have. What another one has can be taken from it all the same. */
const listPresent = (shares: readonly { sn: string }[]) =>
  [...new Set(shares.map(({ sn }) => sn))].filter((sn) => !findDeviceObstacle('layout', sn));

/** Shows the new outputs also for devices that are away. What these still have is read when they come back. */
function showOnAbsent(changes: readonly ReturnType<typeof toMosaicChange>[], present: readonly string[]): void {
  for (const { guid, mosaicList } of changes) {
    for (const { sn, mosaic } of mosaicList.filter((share) => !present.includes(share.sn)))
      changeScreenShares(sn, (share) => (share.guid === guid ? { ...share, mosaic } : share));
    tellLeftOut(mosaicList);
  }
}

async function applyMosaics(drafts: readonly ScreenMosaicTask[]): Promise<boolean | undefined> {
  if (!(await areOutputsSeen(drafts))) return false;
  const body = drafts.map(toMosaicChange);
  const snList = listPresent(body.flatMap(({ mosaicList }) => mosaicList));
  const isStored = (sn: string) =>
    body.every(({ guid, mosaicList }) =>
      mosaicList.every(({ sn: owner, mosaic: { outputs, splice } }) => {
        const screen = findScreenByGuid(guid, readDeviceScreenList(sn));
        return owner !== sn || hasPart(screen?.mosaic, { outputs, splice });
      }),
    );
  const seq = tagSequence.next(DeviceReportTag.screenMosaicTag);
  const failure = await confirmOnDevices(snList, DeviceStoreKey.screenList, putScreenMosaic(body, { seq }), isStored);
  if (!failure) {
    showOnAbsent(body, snList);
    return true;
  }
  logger.error('screen mosaic serial task failed', failure);
  tellRefusal(findRefuser(snList), failure);
  return failure.isInDoubt ? undefined : false;
}

/**
 * Whether the page has the true outputs of these screens, and still the same project. If a device does not tell, the
 * operator hears so. A request names all outputs of its screen. Made on those of a late or missed report, it would put
 * them back on air.
 */
async function areOutputsSeen(drafts: readonly ScreenMosaicTask[]): Promise<boolean> {
  const isSameProject = lasting();
  const isEdited = ({ guid }: { guid: string }) => drafts.some((draft) => draft.guid === guid);
  const screens = useScreenStore.getState().normalScreenList.filter(isEdited);
  const snList = listPresent(screens.flatMap(({ deviceList }) => deviceList));
  const describe = () => snList.flatMap(readDeviceScreenList).flatMap((share) => (isEdited(share) ? share.mosaic : []));
  const shown = describe();
  await Promise.all(snList.map((sn) => rereadWithin(LONGEST_READING_MS, sn, DeviceStoreKey.screenList)));
  await readUnseen(snList, DeviceStoreKey.screenList);
  if (!isSameProject()) return false;
  if (!isEqual(shown, describe())) throw new Error('the outputs have changed');
  const silent = snList.filter((sn) => isUnseen(sn, DeviceStoreKey.screenList)).map((sn) => ({ sn }));
  if (silent.length > 0) tellWait(silent, true);
  return silent.length === 0;
}

/** Gives the request for a task. The screen may have gone, or lost a device, while the task was waiting. */
export function toMosaicChange({ guid, outputList, template, screenType }: ScreenMosaicTask) {
  const screen = findScreenByGuid(guid, useScreenStore.getState().normalScreenList);
  const screenIdObj = screen?.deviceList[0]?.screenInfo.screenIdObj;
  if (!screen || !screenIdObj) throw new Error(`screen ${guid} is gone`);
  const stranger = outputList.find(({ sn }) => !screen.deviceList.some((share) => share.sn === sn));
  if (stranger) throw new Error(`device ${stranger.sn} is not on screen ${guid}`);

  const { deviceList } = withScreenOutputs(screen, outputList, template);
  return {
    guid,
    screenIdObj: { ...screenIdObj, type: screenType ?? screenIdObj.type },
    mosaicList: deviceList.map(({ sn, screenInfo }) => ({ sn, mosaic: screenInfo.mosaic })),
  };
}

function tellFailure(error: unknown): false {
  logger.error('screen mosaic serial task failed', error);
  toast.error(formatMessage({ id: 'output-editor-screen-changed' }));
  return false;
}

/** Draws tasks ahead. Each was made on what the earlier drafts show, so it carries their grid and their type on. */
function showDrafts(tasks: readonly ScreenMosaicTask[]): ScreenMosaicTask[] {
  const { mosaicDrafts } = useScreenStore.getState();
  const settle = ({ outputList, ...task }: ScreenMosaicTask) => ({
    ...task,
    outputList: findBasicBlended(task.guid) ? withoutOuterFeathers(outputList) : outputList,
  });
  const drafts = tasks.map((task) => ({ ...mosaicDrafts[task.guid], ...settle(task) }));
  const byGuid = Object.fromEntries(drafts.map((draft) => [draft.guid, draft]));
  useScreenStore.setState({ mosaicDrafts: { ...mosaicDrafts, ...byGuid } });
  return drafts;
}

/** Stops drawing these drafts. Newer drafts of the same screens stay. */
function liftDrafts(drafts: readonly MosaicDraft[]): void {
  const shown = Object.entries(useScreenStore.getState().mosaicDrafts);
  const kept = shown.filter(([, draft]) => draft && !drafts.includes(draft));
  if (kept.length < shown.length) useScreenStore.setState({ mosaicDrafts: Object.fromEntries(kept) });
}
