// Makes the project's lists of screens from the devices' shares. What has not changed stays the same object, the lists
// included.
import { keepIfEqual } from '../../../common/isEqual';
import { changeEach, replaceAll } from '../../device/reports/listChanges';
import { type ListedDevice, toScreenListItem } from '../../device/screenRules/screenList';
import { findScreenByGuid } from '../../device/screenRules/screenLookup';
import { withScreenOutputs } from '../../device/screenRules/screenOutputs';
import { mergeDeviceScreens, mergeSuperScreens } from '../../device/screenRules/screenRecords';
import { getCurrentProjectId, readDeviceScreenList } from '../../foundation/stores/readDeviceSections';
import type { NormalScreenGroup } from '../../foundation/types/screen';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import type { LedScreenShare } from '../../foundation/types/topology';
import type { ScreenFields } from '../stores/screenStore';
import { compareNormalScreens, groupScreenShares, type ScreenShares, toNormalScreen } from './groupScreenShares';

export type ScreenLists = Pick<ScreenFields, 'normalScreenList' | 'superScreenList' | 'allScreen' | 'screenList'>;

export interface ScreenSources {
  state: ScreenFields;
  devices: readonly ListedDevice[];
  ledScreenList: readonly LedScreenShare[];
}

export function deriveScreenLists(sources: ScreenSources): ScreenLists {
  const { state, devices } = sources;
  const groups = groupScreenShares(
    devices.map(({ sn }) => sn),
    state.emptyScreens.filter(({ projectId }) => projectId === getCurrentProjectId()),
  );
  // No report tells that a super screen has lost a deleted member, or is gone with its last one.
  const superScreens = state.reportedSuperScreens
    .map((screen) => ({ ...screen, normalScreenList: screen.normalScreenList.filter(({ guid }) => groups.has(guid)) }))
    .filter(({ normalScreenList }) => normalScreenList.length > 0);
  const holderOf = (guid: string) => superScreens.find((one) => findScreenByGuid(guid, one.normalScreenList))?.guid;
  const normalScreens = Array.from(groups, ([guid, shares]) => toDrafted(guid, shares, holderOf(guid) ?? '', state));

  const normalScreenList = replaceAll(state.normalScreenList, 'guid', normalScreens.sort(compareNormalScreens));
  const records = normalScreenList.flatMap((screen) => mergeDeviceScreens(screen, devices) ?? []);
  const superRecords = superScreens.flatMap((screen) => mergeSuperScreens(screen, records, devices) ?? []);
  const allScreen = replaceAll(state.allScreen, 'guid', [...records, ...superRecords]);
  const rows = allScreen.map((screen) => toRow(screen, sources));
  return {
    normalScreenList,
    superScreenList: replaceAll(state.superScreenList, 'guid', superScreens),
    allScreen,
    screenList: replaceAll(state.screenList, 'id', rows),
  };
}

/**
 * Makes the lists after a change on one device, if its screens have neither come, gone nor moved. That costs the work
 * of those screens alone.
 */
export function deriveScreensOfDevice(sn: string, sources: ScreenSources): ScreenLists {
  const { state, devices } = sources;
  const touched = new Map<string, NormalScreenGroup>();
  const normalScreenList = changeEach(state.normalScreenList, (old) => {
    if (!old.deviceList.some((share) => share.sn === sn)) return old;
    const shares = old.deviceList.map((share) => ({
      sn: share.sn,
      screenInfo: findScreenByGuid(old.guid, readDeviceScreenList(share.sn)) ?? share.screenInfo,
    }));
    const screen = keepIfEqual(old, toDrafted(old.guid, shares, old.superScreenGuid, state));
    touched.set(old.guid, screen);
    return screen;
  });

  const records = changeEach(state.allScreen, (old) => {
    const screen = touched.get(old.guid);
    return screen ? keepIfEqual(old, mergeDeviceScreens(screen, devices) ?? old) : old;
  });
  const allScreen = changeEach(records, (old) => {
    const screen = old.isSuperScreen && old.snList.includes(sn) && findScreenByGuid(old.guid, state.superScreenList);
    return screen ? keepIfEqual(old, mergeSuperScreens(screen, records, devices) ?? old) : old;
  });
  const rows = allScreen.filter(({ snList }) => snList.includes(sn)).map((screen) => toRow(screen, sources));
  const screenList = changeEach(state.screenList, (old) =>
    keepIfEqual(old, rows.find(({ id }) => id === old.id) ?? old),
  );
  return { normalScreenList, superScreenList: state.superScreenList, allScreen, screenList };
}

function toDrafted(guid: string, shares: ScreenShares, superScreenGuid: string, { mosaicDrafts }: ScreenFields) {
  const screen = toNormalScreen(guid, shares, superScreenGuid);
  const draft = mosaicDrafts[guid];
  return draft ? withScreenOutputs(screen, draft.outputList, draft.template) : screen;
}

const toRow = (screen: ScreenRecord, { state, devices, ledScreenList }: ScreenSources) =>
  toScreenListItem(screen, devices, ledScreenList, screen.guid in state.mosaicDrafts);
