import { tellRefusal } from '../../api/changes/tellRefusal';
import { send } from '../../api/client/send';
import { isSuccess } from '../../api/client/serviceReply';
import { findScreenByGuid } from '../../device/screenRules/screenLookup';
import { withScreenOutputs } from '../../device/screenRules/screenOutputs';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { logger } from '../../foundation/logging/logger';
import { getCurrentProjectId } from '../../foundation/stores/readDeviceSections';
import { type MosaicDraft, useScreenStore } from '../stores/screenStore';
import { expectMosaicReports } from './expectMosaicReports';

export interface ScreenMosaicTask extends MosaicDraft {
  guid: string;
}

/** By guid, the end of the last task of each screen. */
const queues = new Map<string, Promise<boolean>>();

/**
 * Shows the outputs at once and sends them when the earlier edits of this screen are answered. They lie over what the
 * devices have reported, so to take a refused edit back is only to lift it. True when the devices took it.
 */
export async function runScreenMosaicTask({ guid, ...draft }: ScreenMosaicTask): Promise<boolean> {
  const projectId = getCurrentProjectId();
  setDraft(guid, draft);
  const run = async () => {
    try {
      return projectId === getCurrentProjectId() && (await applyMosaic(guid, draft));
    } catch (error) {
      logger.error('screen mosaic serial task failed', error);
      return false;
    } finally {
      if (isNewest(guid, draft)) setDraft(guid, undefined);
    }
  };
  const task = (queues.get(guid) ?? Promise.resolve()).then(run);
  queues.set(guid, task);
  const isTaken = await task;
  if (queues.get(guid) === task) queues.delete(guid);
  return isTaken;
}

async function applyMosaic(guid: string, draft: MosaicDraft): Promise<boolean> {
  const screen = findScreenByGuid(guid, useScreenStore.getState().normalScreenList);
  const [first] = screen?.deviceList ?? [];
  if (!screen || !first) return false;
  const snList = screen.deviceList.map(({ sn }) => sn);
  const stranger = draft.outputList.find(({ sn }) => !snList.includes(sn));
  if (stranger) throw new Error(`device ${stranger.sn} is not on screen ${guid}`);

  const { deviceList } = withScreenOutputs(screen, draft.outputList, draft.template);
  const mosaicList = deviceList.map(({ sn, screenInfo }) => ({ sn, mosaic: screenInfo.mosaic }));
  const seq = tagSequence.next(DeviceReportTag.screenMosaicTag);
  const reports = expectMosaicReports(snList, seq);
  try {
    const body = [{ guid, screenIdObj: first.screenInfo.screenIdObj, mosaicList }];
    const reply = await send('PUT vexhub/screen/mosaic', { body, seq });
    if (!isSuccess(reply)) {
      logger.error('screen mosaic serial task failed', reply);
      // The reply does not say which of several devices has refused.
      tellRefusal(snList.length === 1 ? first.sn : '', reply);
      return false;
    }
    // The reports come after the reply. Without this wait, earlier outputs would show in between.
    await reports.untilStored();
    return true;
  } finally {
    reports.stop();
  }
}

const isNewest = (guid: string, draft: MosaicDraft) => useScreenStore.getState().mosaicDrafts[guid] === draft;

function setDraft(guid: string, draft: MosaicDraft | undefined): void {
  const { [guid]: _old, ...others } = useScreenStore.getState().mosaicDrafts;
  useScreenStore.setState({ mosaicDrafts: draft ? { ...others, [guid]: draft } : others });
}
