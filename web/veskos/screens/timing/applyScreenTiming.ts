import { hasPart } from '../../../common/isEqual';
import { toast } from '../../../kit/toast/toast';
import { readAnswer } from '../../api/changes/confirmChange';
import { describeRefusal, findRefuser, tellRefusal } from '../../api/changes/tellRefusal';
import { type Failure, isSuccess } from '../../api/client/serviceReply';
import { putInterfacePresetTiming } from '../../api/endpoints/interfaceTiming';
import { putScreenThumbTiming } from '../../api/endpoints/screenOutput';
import { postSystemAuxiliaryAssessScreenThumbTiming } from '../../api/endpoints/system';
import { lastingOn } from '../../api/stores/terms';
import { getConnectRotateLimit } from '../../device/capabilities/rotateLimit';
import { confirmOnDevices } from '../../device/core/confirmOnDevices';
import { getLayerResourceState } from '../../device/resources/resourceVerdict';
import { findDeviceObstacle, tellLeftOut } from '../../device/settings/deviceRules';
import { findInterface } from '../../device/timing/connectorLabel';
import { toThumbTiming } from '../../device/timing/groupTiming';
import { findOverload } from '../../device/timing/reviewTiming';
import type { TimingChoice } from '../../device/timing/timingChoice';
import { AssessFailType } from '../../foundation/enums/screen';
import { LayerResourceState } from '../../foundation/enums/source';
import { TimingSelect } from '../../foundation/enums/timing';
import { findKnownDevice } from '../../foundation/instances/currentDevice';
import { formatMessage } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { getLayerResourceMessageKey } from '../../foundation/tables/resourceMessages';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import type { ThumbTiming } from '../../foundation/types/timing';
import { syncScreenEdid } from '../mosaic/syncScreenEdid';
import { readScreen } from '../stores/screenStore';
import { mayInterrupt } from './mayInterrupt';
import { listOutputInterfaces, listScreensWithOutputs } from './useScreenOutputs';

/** Lists the devices that can take a timing. The others keep theirs, and the page names them. */
export const listTakers = (snList: readonly string[]) =>
  [...new Set(snList)].filter((sn) => !findDeviceObstacle('setting', sn));

const nameDevices = (snList: readonly string[]) =>
  [...new Set(snList)].map((sn) => findKnownDevice(sn)?.deviceName ?? sn).join(', ');

/**
 * Gives a screen, or all members of a group, a new timing. True when every device has taken it. The operator is asked
 * only about a timing that can be had.
 */
export async function applyScreenTiming(screen: ScreenRecord, choice: TimingChoice): Promise<boolean> {
  const isAdvanced = choice.select === TimingSelect.presetTiming;
  const thumbTiming = isAdvanced ? toThumbTiming({ timing: choice.timing }) : choice.thumbTiming;
  const before = listScreensWithOutputs(screen);
  if (before.some((one) => isRotationTimingOverLimit(one, thumbTiming))) {
    toast.warning(formatMessage({ id: 'screen-interface-rotate-errMsg' }));
    return false;
  }
  const isSame = lastingOn(before.flatMap(({ snList }) => snList));
  if (!(await hasResources(before, thumbTiming))) return false;
  const takers = listTakers(screen.snList);
  const outputs = listOutputInterfaces(screen).filter(({ sn }) => takers.includes(sn));
  const overload = await findOverload(outputs, choice);
  if (!isSame()) return false;
  if (overload) toast.warning(overload);
  if (overload || !(await mayInterrupt(readScreen(screen.guid) ?? screen))) return false;

  // The screen may have got other outputs meanwhile, or have gone with its project.
  const now = readScreen(screen.guid);
  if (!now || !isSame()) return false;
  const screens = listScreensWithOutputs(now);
  const send = isAdvanced ? sendTiming(choice.timing) : sendThumbTiming(thumbTiming);
  const answers = await Promise.all(screens.map(send));
  // Some screens of a group may have taken the timing when others have not, and their outputs must follow.
  for (const { guid, mosaic } of screens.filter((_, at) => answers[at])) {
    void syncScreenEdid(guid, thumbTiming, mosaic.outputs);
  }
  if (answers.includes(false)) return false;
  toast.success(formatMessage({ id: 'success-msg1' }));
  tellLeftOut(screens.flatMap(({ deviceList }) => deviceList));
  return true;
}

/** Whether the picture would be too large for the devices to turn. */
function isRotationTimingOverLimit({ snList, mosaic }: ScreenRecord, { width, height }: ThumbTiming): boolean {
  const { isCheckLimit, limit } = getConnectRotateLimit(snList);
  const isRotated = mosaic.outputs.some(({ rotate }) => rotate?.enable);
  return isCheckLimit && isRotated && limit !== null && (width > limit.hLimit || height > limit.vLimit);
}

const toWish = ({ width, height, frame, interlaced, standardType, hBlank }: ThumbTiming) => ({
  width,
  height,
  frame,
  interlaced,
  standardType,
  // Only a timing with reduced blanking has this value.
  ...(hBlank && { hBlank }),
});

async function hasResources(screens: readonly ScreenRecord[], thumbTiming: ThumbTiming): Promise<boolean> {
  const wish = toWish(thumbTiming);
  const reply = await postSystemAuxiliaryAssessScreenThumbTiming(
    screens.map(({ guid }) => ({ guid, thumbTiming: wish })),
  );
  if (!isSuccess(reply)) {
    toast.error(describeRefusal(reply));
    return false;
  }
  const state = getLayerResourceState(reply.data);
  if (state === LayerResourceState.notOver) return true;
  toast.error(formatMessage({ id: getLayerResourceMessageKey(state) }));
  return false;
}

/**
 * Sends a short timing, in one request for all devices of a screen. The answer lists the outputs that have kept their
 * timing.
 */
const sendThumbTiming =
  (thumbTiming: ThumbTiming) =>
  async ({ guid, screenId: ownId, sn: mainSn, snList: all, deviceList, mosaic }: ScreenRecord): Promise<boolean> => {
    const snList = listTakers(all);
    const sn = snList.includes(mainSn) ? mainSn : (snList[0] ?? mainSn);
    const screenId = deviceList.find((share) => share.sn === sn)?.screenInfo.screenId ?? ownId;
    const request = putScreenThumbTiming([{ screenId, thumbTiming: toWish(thumbTiming) }], { sn, screenGuid: guid });
    const hasTaken = ({ sn: device, interfaceId }: { sn: string; interfaceId: number }) =>
      hasPart(findInterface(device, interfaceId)?.presetThumbTiming, toWish(thumbTiming));
    const isSet = (device: string) => mosaic.outputs.every((output) => output.sn !== device || hasTaken(output));
    const refusal = await confirmOnDevices(snList, DeviceStoreKey.interfaceList, request, isSet);
    if (refusal) {
      tellRefusal(findRefuser(snList), refusal);
      return false;
    }
    const failures = (await readAnswer(request)) ?? [];
    if (failures.length === 0) return true;
    const isFrozen = failures.some(({ failType }) => failType === AssessFailType.screenFreeze);
    if (isFrozen) toast.error(formatMessage({ id: 'confirm-apply-timing-freeze' }));
    const others = failures.filter(({ failType }) => failType !== AssessFailType.screenFreeze);
    // The answer names no device, and two of them may use the same id.
    const failed = mosaic.outputs.filter(
      (output) =>
        !hasTaken(output) &&
        others.some(({ interfaceId }) => interfaceId === undefined || interfaceId === output.interfaceId),
    );
    if (others.length > 0) {
      const devices = nameDevices(failed.length > 0 ? failed.map((output) => output.sn) : snList);
      toast.error(formatMessage({ id: 'timing-apply-partly' }, { devices }));
    }
    return false;
  };

/** Sends a full timing. Every output gets it from its own device. */
const sendTiming =
  (timing: TimingChoice['timing']) =>
  async ({ mosaic }: ScreenRecord): Promise<boolean> => {
    const { hBlank: _, ...presetTiming } = timing;
    const snList = listTakers(mosaic.outputs.map(({ sn }) => sn));
    const failures = await Promise.all(
      snList.map(async (sn): Promise<Failure | undefined> => {
        const own = mosaic.outputs.filter((output) => output.sn === sn);
        const request = putInterfacePresetTiming(
          own.map(({ interfaceId }) => ({ interfaceId, presetTiming })),
          { sn },
        );
        const isSet = () =>
          own.every(({ interfaceId }) => hasPart(findInterface(sn, interfaceId)?.presetTiming, presetTiming));
        const failure = await confirmOnDevices([sn], DeviceStoreKey.interfaceList, request, isSet);
        if (failure) tellRefusal(sn, failure);
        return failure;
      }),
    );
    return !failures.some(Boolean);
  };
