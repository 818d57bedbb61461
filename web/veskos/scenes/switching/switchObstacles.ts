// What the page itself refuses, in the operator's words. All else it sends, and the devices judge. Buttons show the same.
import { serviceConnectionAtom } from '../../api/stores/serviceConnection';
import { isDeviceStatusBusy } from '../../api/stores/tasks/busyStates';
import { getDeviceStateTip } from '../../device/capabilities/deviceState';
import { DeviceOnlineState } from '../../foundation/enums/device';
import { ScreenLoadingType } from '../../foundation/enums/screen';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import type { DeviceRecord } from '../../foundation/types/device';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useEditorStore } from '../../layers/layerEditorStore';
import { isLoadingToAir } from '../load/PresetLoad';
import { isOffered } from './offeredItems';
import { listSwitchRuns } from './SwitchRun';
import { canFollow, devicesOf, getHoldTargets, getSelectedScreens, getSwitchTargets, guidsOf } from './switchTargets';

type Screens = readonly ScreenRecord[];
type Bar = (screens: Screens) => string | undefined;

export const say = (id: MessageId, holds = true) => (holds ? formatMessage({ id }) : undefined);

export const isHeldAs = (guids: readonly string[], ...types: readonly ScreenLoadingType[]) =>
  useEditorStore
    .getState()
    .screenBlockList.some(({ guid, loadingType }) => types.includes(loadingType) && guids.includes(guid));

const lacksTarget: Bar = ({ length }) =>
  say(getSelectedScreens().length > 0 ? 'switching-no-preview' : 'editor-please-select-the-screen-first', length === 0);
const lacksScreen: Bar = ({ length }) => say('editor-please-select-the-screen-first', length === 0);

/** Why these screens have to wait for a T-bar: that of this console is mid-way, or another one on one of them. */
export const findTBarObstacle: Bar = (screens) =>
  say('common-tbar-start', useEditorStore.getState().isTBarStart || isHeldAs(guidsOf(screens), ScreenLoadingType.tbar));

const loadsToAir: Bar = () => say('presets-apply-loading', isLoadingToAir());
/** Why these screens have to wait for a switch of this kind. While the page only waits for the new layers, none is running. */
export const findRunning = (kind: ScreenLoadingType, guids: readonly string[]) =>
  say(
    'screen-take-tips',
    listSwitchRuns().some(
      (run) => run.kind === kind && run.isRunning && run.guids.some((guid) => guids.includes(guid)),
    ),
  );
const cuts: Bar = (screens) => findRunning(ScreenLoadingType.cut, guidsOf(screens));
const takes: Bar = (screens) => findRunning(ScreenLoadingType.take, guidsOf(screens));
const isCutOff: Bar = () => say('service-connection-lost', serviceConnectionAtom.get().state === 'lost');
const takesNoCommand: Bar = (screens) =>
  devicesOf(screens).some(canFollow) ? undefined : describeDevice(screens, ({ sn }) => !canFollow(sn));
const lacksEffect: Bar = () => say('switching-not-offered', !isOffered('effect'));
const lacksTBar: Bar = () => say('switching-not-offered', !isOffered('t-bar'));

const BARS = {
  cut: [lacksTarget, findTBarObstacle, loadsToAir, takes, isCutOff],
  take: [lacksTarget, findTBarObstacle, loadsToAir, takes, cuts, isCutOff],
  match: [lacksTarget, findTBarObstacle, isCutOff],
  tbar: [lacksTarget, findTBarObstacle, loadsToAir, takes, cuts, isCutOff, lacksTBar],
  setting: [lacksTarget, findTBarObstacle, takesNoCommand],
  effect: [lacksTarget, findTBarObstacle, takesNoCommand, lacksEffect],
  hold: [lacksScreen, findTBarObstacle],
} satisfies Record<string, readonly Bar[]>;

export type BarredPress = keyof typeof BARS;

function findBar(press: BarredPress, screens: Screens): string | undefined {
  for (const bar of BARS[press]) {
    const obstacle = bar(screens);
    if (obstacle) return obstacle;
  }
  return undefined;
}

export const findSwitchObstacle = (press: 'cut' | 'take' | 'match', screens: Screens = getSwitchTargets()) =>
  findBar(press, screens);

/** Why the T-bar cannot be moved. A move that has begun can always be brought to an end. */
export const findTBarMoveObstacle = () =>
  useEditorStore.getState().isTBarStart ? undefined : findBar('tbar', getSwitchTargets());

/** Why swap and the time of the effect cannot be set. A running take is no obstacle: they may be set for the next one. */
export const findSettingObstacle = (screens: Screens = getSwitchTargets()) => findBar('setting', screens);

export const findEffectObstacle = () => findBar('effect', getSwitchTargets());

/** Why screens cannot be frozen or made black. Both are for emergencies. */
export const findHoldObstacle = (screens: Screens = getHoldTargets()) => findBar('hold', screens);

const isOffline = ({ online }: DeviceRecord) => online === DeviceOnlineState.offline;

/**
 * Names a device that may be why the service has refused a press, since it answers for all devices at once. Work under way
 * is a reason for switches alone.
 */
export const findDeviceCulprit = (screens: Screens, isSwitch = false) =>
  describeDevice(screens, (device) => !isOffline(device) && !canFollow(device.sn)) ??
  describeDevice(screens, (device) => isOffline(device) || (isSwitch && isDeviceStatusBusy(device)));

function describeDevice(screens: Screens, isMeant: (device: DeviceRecord) => boolean): string | undefined {
  const device = devicesOf(screens)
    .flatMap((sn) => readDeviceBaseInfo(sn) ?? [])
    .find(isMeant);
  if (!device) return undefined;
  const stateId = isOffline(device) ? 'del-current-device-msg' : getDeviceStateTip(device.status);
  return `${device.deviceName}: ${say(stateId ?? 'device-is-busy')}`;
}
