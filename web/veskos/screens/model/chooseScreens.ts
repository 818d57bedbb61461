import { putScreenSelect } from '../../api/endpoints/screenCommands';
import { isReady } from '../../device/screenRules/commonState';
import { findDeviceObstacle } from '../../device/settings/deviceRules';
import { valueSetting } from '../../device/settings/valueSetting';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff, ScreenType } from '../../foundation/enums/screen';
import { businessLogger } from '../../foundation/logging/logger';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo, readDeviceScreenList, readDeviceXml } from '../../foundation/stores/readDeviceSections';
import { readScreen, useScreenStore } from '../stores/screenStore';
import { changeScreenShares } from './changeScreenShares';
import { readChoice, selectOwnChoice } from './screenSelection';

/** Makes the setting for what devices keep of their screens: whether these are selected, or have their preview on. */
export const screenMark = (field: 'select' | 'preview', send: typeof putScreenSelect, tag?: DeviceReportTag) =>
  valueSetting<OnOff>({
    source: DeviceStoreKey.screenList,
    tag,
    read: ({ sn, id }) => readDeviceScreenList(sn).find(({ screenId }) => screenId === id)?.[field],
    draw(edits) {
      for (const { sn, id, value } of edits) {
        changeScreenShares(sn, (share) =>
          share.screenId === id && share[field] !== value ? { ...share, [field]: value } : share,
        );
      }
    },
    send: (edits, device) =>
      send(
        edits.map(({ id, value }) => ({ screenId: id, select: value })),
        device,
      ),
  });

/**
 * Marks screens as selected on their devices. A refusal takes back the device's mark only: a screen that the operator
 * has let go must not come back into a take.
 */
const markOnDevices = screenMark('select', putScreenSelect, DeviceReportTag.screenSelectTag);

/**
 * Chooses the screens to show, edit and switch. A group stands for its members. A T-bar that is mid-way goes on with the
 * screens of its move.
 */
export async function chooseScreens(guids: readonly string[]): Promise<void> {
  const before = readChoice();
  const chosen = selectOwnChoice(keepChoosableTogether(guids.flatMap(listMembers)));
  const { normalScreenList } = useScreenStore.getState();
  const edits = normalScreenList.flatMap(({ guid, deviceList }) => {
    const value = chosen.includes(guid) ? OnOff.on : OnOff.off;
    // The marks that the page knows may be out of date, so the devices are told what the operator has changed in any
    // case.
    const isChanged = chosen.includes(guid) !== before.includes(guid);
    return deviceList
      .filter(
        ({ screenInfo }) =>
          (isChanged || screenInfo.select !== value) && screenInfo.screenIdObj.type !== ScreenType.MVR,
      )
      .filter(
        ({ sn }) => isReady({ deviceStatus: readDeviceBaseInfo(sn)?.status }) && !findDeviceObstacle('switch', sn),
      )
      .map(({ sn, screenInfo }) => ({ sn, id: screenInfo.screenId, value }));
  });
  await markOnDevices(edits, (now, { sn, id }) => edits.find((one) => one.sn === sn && one.id === id)?.value ?? now);
}

/** Adds one screen or group to the choice, or lets it go. */
export const setScreenChosen = (guid: string, isChosen: boolean): Promise<void> =>
  chooseScreens(listNextChoice(guid, isChosen));

/** Gives the choice as it is once this screen or group has been added or let go. */
export function listNextChoice(guid: string, isChosen: boolean): string[] {
  const chosen = readChoice();
  const members = listMembers(guid);
  return isChosen ? keepChoosableTogether([...chosen, ...members]) : chosen.filter((other) => !members.includes(other));
}

const listMembers = (guid: string) => readScreen(guid)?.normalScreenList?.map((member) => member.guid) ?? [guid];

/**
 * Leaves out the screens that cannot be chosen together. Of the screens of a device that works on one at a time, the
 * last stays.
 */
export function keepChoosableTogether(guids: readonly string[]): string[] {
  const screens = new Map(useScreenStore.getState().allScreen.map((screen) => [screen.guid, screen]));
  /** The devices that work on one screen at a time and already have one. */
  const claimed = new Set<string>();
  const kept = guids.toReversed().filter((guid) => {
    const limited = screens.get(guid)?.snList.filter((sn) => !isMultiScreenSelectSupported(sn)) ?? [];
    const isFree = !limited.some((sn) => claimed.has(sn));
    // A screen that is left out leaves its other devices free.
    if (isFree) for (const sn of limited) claimed.add(sn);
    return isFree;
  });
  return kept.reverse();
}

/** The descriptions of which the log has told. Views ask about them whenever they are drawn. */
const toldDescriptions = new WeakSet<object>();

/**
 * Whether a device works on several screens at a time. It is taken to do so until its description is loaded, and will
 * judge by itself.
 */
function isMultiScreenSelectSupported(sn: string): boolean {
  const description = readDeviceXml(sn);
  if (!description) return true;
  if (!toldDescriptions.has(description)) {
    toldDescriptions.add(description);
    const section = description.feature()?.child('ScreenMultipleSelect')?.data;
    businessLogger.info('获取多选按钮是否展示-XML', 'ScreenMultipleSelect：', JSON.stringify(section));
  }
  return description.supports('ScreenMultipleSelect');
}
