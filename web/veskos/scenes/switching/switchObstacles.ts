// What the page itself refuses, in the operator's words. All else it sends, and the devices judge. Buttons show the same.
import type { Work } from '../../device/capabilities/obstacles';
import { describeDeviceObstacle } from '../../device/settings/deviceRules';
import { ScreenLoadingType } from '../../foundation/enums/screen';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useEditorStore } from '../../layers/layerEditorStore';
import { isLoadingToAir } from '../load/PresetLoad';
import { isOffered } from './offeredItems';
import { listSwitchRuns } from './SwitchRun';
import { devicesOf, getHoldTargets, getSelectedScreens, getSwitchTargets, guidsOf } from './switchTargets';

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

/** Why these screens have to wait for a T-bar: this or another console has one of them mid-way. */
export const findTBarObstacle: Bar = (screens) =>
  say('common-tbar-start', isHeldAs(guidsOf(screens), ScreenLoadingType.tbar));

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
const isForbidden =
  (work: Work): Bar =>
  (screens) =>
    describeDeviceObstacle(work, ...devicesOf(screens));
const [takesNoSwitch, takesNoHold] = [isForbidden('switch'), isForbidden('rescue')];
const lacksEffect: Bar = () => say('switching-not-offered', !isOffered('effect'));
const lacksTBar: Bar = () => say('switching-not-offered', !isOffered('t-bar'));

const BARS = {
  cut: [lacksTarget, findTBarObstacle, loadsToAir, takes, takesNoSwitch],
  take: [lacksTarget, findTBarObstacle, loadsToAir, takes, cuts, takesNoSwitch],
  match: [lacksTarget, findTBarObstacle, takesNoSwitch],
  tbar: [lacksTarget, findTBarObstacle, loadsToAir, takes, cuts, takesNoSwitch, lacksTBar],
  setting: [lacksTarget, findTBarObstacle, takesNoSwitch],
  effect: [lacksTarget, findTBarObstacle, takesNoSwitch, lacksEffect],
  hold: [lacksScreen, findTBarObstacle, takesNoHold],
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

/**
 * Names a device that may be why the service has refused a press, since it answers for all devices at once. Work under way
 * is a reason for switches alone.
 */
export const findDeviceCulprit = (screens: Screens, isSwitch = false): string | undefined =>
  (['switch', isSwitch && 'upkeep'] as const)
    .flatMap((work) => devicesOf(screens).map((sn) => work && describeDeviceObstacle(work, sn)))
    .find(Boolean) || undefined;
