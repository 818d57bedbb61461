// Why something cannot be done now, in the operator's words. Buttons show it, and the actions ask again.
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { isBlockingScreens } from '../../api/stores/tasks/busyStates';
import { getDeviceStateTip, isDeviceBlocked } from '../../device/capabilities/deviceState';
import { isUnseen } from '../../device/reread/missedReports';
import { DeviceOnlineState } from '../../foundation/enums/device';
import { ScreenLoadingType } from '../../foundation/enums/screen';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import type { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import type { DeviceRecord } from '../../foundation/types/device';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { findUnseenChange, regionsOf } from '../../layers/actions/changeBegins';
import { useEditorStore } from '../../layers/layerEditorStore';
import { areLayersKnown } from '../../layers/lookups/areLayersKnown';
import { arePlayingKeyFrames } from '../../layers/lookups/editLock';
import { isLoadingToAir } from '../load/PresetLoad';
import { isOffered } from './offeredItems';
import { isPreviewAhead } from './previewAhead';
import type { SwitchKind } from './SwitchRun';
import { devicesOf, getHoldTargets, getSelectedScreens, getSwitchTargets, guidsOf } from './switchTargets';

const { cut, take } = ScreenLoadingType;

export const say = (id: MessageId, holds = true) => (holds ? formatMessage({ id }) : undefined);

/** Why a press does not count for the chosen screens: a later click has chosen others, or they show something else. */
export const findUnseenSwitch = (screens: readonly ScreenRecord[], pressedAtMs?: number) =>
  findUnseenChange(['chosen screens', ...regionsOf(guidsOf(screens))], pressedAtMs);

/** Why these screens have to wait for a T-bar: that of this console is mid-way, or another one on one of them. */
export const findTBarObstacle = (screens: readonly ScreenRecord[]) =>
  say('common-tbar-start', useEditorStore.getState().isTBarStart || isHeldAs(guidsOf(screens), ScreenLoadingType.tbar));

/**
 * Why swap and the time of the effect cannot be set. A running take is no obstacle: they may be set for the next one.
 */
export const findSettingObstacle = (screens = getSwitchTargets()) =>
  findTargetObstacle(screens) ?? findTBarObstacle(screens);

export const findEffectObstacle = () => findSettingObstacle() ?? say('switching-not-offered', !isOffered('effect'));

/** Why the T-bar cannot be moved. A move that has begun can always be brought to an end. */
export function findTBarMoveObstacle(): string | undefined {
  if (useEditorStore.getState().isTBarStart) return undefined;
  const screens = getSwitchTargets();
  return (
    findSwitchObstacle(ScreenLoadingType.take, screens) ??
    // Unlike a key, a hand at the T-bar cannot wait for a save or load, and the programme must not jump after it.
    say('preset-saving', isHeldAs(guidsOf(screens), ScreenLoadingType.save)) ??
    say('presets-apply-loading', isPreviewAhead(screens)) ??
    say('switching-not-offered', !isOffered('t-bar'))
  );
}

export const isHeldAs = (guids: readonly string[], ...types: readonly ScreenLoadingType[]) =>
  useEditorStore
    .getState()
    .screenBlockList.some(({ guid, loadingType }) => types.includes(loadingType) && guids.includes(guid));

/**
 * Why screens cannot be cut, matched or taken. What was pressed before, such as a load into the preview, is no obstacle
 * in most cases: the switch waits for it.
 */
export function findSwitchObstacle(operation: SwitchKind, screens = getSwitchTargets()): string | undefined {
  const guids = guidsOf(screens);
  // A cut may be asked for while another one is under way, and follows it.
  const isSwitching = isHeldAs(guids, take) || (operation === take && isHeldAs(guids, cut));
  return (
    findSettingObstacle(screens) ??
    say('presets-apply-loading', isLoadingToAir()) ??
    say('screen-take-tips', isSwitching) ??
    (isPreviewAhead(screens) ? findConnectionObstacle() : findReadinessObstacle(screens))
  );
}

const findConnectionObstacle = () => say('service-connection-lost', serviceConnectionAtom.get().state === 'lost');

/** Why screens cannot be switched, as far as that can change while a switch waits for the last edits. */
export function findReadinessObstacle(screens: readonly ScreenRecord[]): string | undefined {
  return (
    findConnectionObstacle() ??
    say('keyFrame-previewing', arePlayingKeyFrames(devicesOf(screens))) ??
    findDeviceStateObstacle(screens) ??
    describeBlockingDevice(screens, ({ sn }) => !areLayersKnown(sn), 'switching-layers-unknown')
  );
}

/** Why a switch cannot follow after it has waited for devices to be read again, whose reports were missed. */
export const findUnseenObstacle = (screens: readonly ScreenRecord[], listSections: (sn: string) => DeviceStoreKey[]) =>
  describeBlockingDevice(
    screens,
    ({ sn }) => listSections(sn).some((key) => isUnseen(sn, key)),
    'switching-layers-unread',
  );

/**
 * Why the devices of these screens cannot switch. One that is offline or busy stops all, since the service switches all
 * devices of a screen or none.
 */
export const findDeviceStateObstacle = (screens: readonly ScreenRecord[]) =>
  describeBlockingDevice(screens, (device) => isOffline(device) || isBlockingScreens(device));

/** Why screens cannot be frozen or made black. A running take is no obstacle, because both are for emergencies. */
export function findHoldObstacle(screens = getHoldTargets()): string | undefined {
  return (
    say('editor-please-select-the-screen-first', screens.length === 0) ??
    findTBarObstacle(screens) ??
    describeBlockingDevice(screens, isPresentlyBlocked)
  );
}

/** Names a device that may be why screens were not frozen or made black. A running take is no reason here either. */
export const findHoldCulprit = (screens: readonly ScreenRecord[]) =>
  describeBlockingDevice(screens, isPresentlyBlocked) ?? describeBlockingDevice(screens, isOffline);

function findTargetObstacle(screens: readonly ScreenRecord[]): string | undefined {
  if (screens.length > 0) return undefined;
  return say(getSelectedScreens().length > 0 ? 'switching-no-preview' : 'editor-please-select-the-screen-first');
}

const isOffline = ({ online }: DeviceRecord) => online === DeviceOnlineState.offline;

/** Whether a device that is there takes no commands. A press leaves out one that is away, also while that restarts. */
const isPresentlyBlocked = (device: DeviceRecord) => !isOffline(device) && isDeviceBlocked(device);

function describeBlockingDevice(
  screens: readonly ScreenRecord[],
  isInTheWay: (device: DeviceRecord) => boolean,
  reasonId?: MessageId,
) {
  const device = devicesOf(screens)
    .flatMap((sn) => readDeviceBaseInfo(sn) ?? [])
    .find(isInTheWay);
  if (!device) return undefined;
  const stateId = isOffline(device) ? 'del-current-device-msg' : getDeviceStateTip(device.status);
  const id = reasonId ?? stateId ?? 'device-is-busy';
  return `${device.deviceName}: ${say(id)}`;
}
