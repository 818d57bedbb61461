/*
 * Turns the displays and an application's window record into a position, at times with a size, and
 * a step that tells which case applied. The desktop and console rules both return the chosen
 * display beside the placement, because the log names the display while the caller gets the
 * placement alone. No choice ends as step 0 without coordinates.
 */
import { CONSOLE_MAIN_SCREEN, CONSOLE_SUB_SCREEN } from '../core/config';
import { appLog } from '../core/log';
import type { WindowOptionsRecord } from '../core/packagedConfig';
import { getScreenByName } from '../core/tool/consoleScreens';
import type { Bounds, Display } from '../platform/index';

/**
 * The values count up from 0 in this order, so a member inserted in the middle renumbers those
 * after it.
 */
export enum BoundsStep {
  notShown,
  firstDisplay,
  externalDisplay,
  onlyMainScreen,
  onlyKeyScreen,
  keyScreenOfBoth,
  mainScreenOfBoth,
  desktop,
}

/**
 * Bounds may be missing: the key screen cases give only x and y, and notShown gives nothing.
 */
export interface Placement extends Partial<Bounds> {
  boundsStep: BoundsStep;
}

const STEP_TEXTS: Record<BoundsStep, string> = {
  [BoundsStep.notShown]: '默认不显示，屏幕数量不足或配置错误',
  [BoundsStep.firstDisplay]: '正常显示，屏幕数量充足且配置正确（基础状态）',
  [BoundsStep.externalDisplay]: '外接屏幕显示主屏软件，无控台屏幕时使用外接屏',
  [BoundsStep.onlyMainScreen]: '控台单屏幕显示主屏应用，控台只有一个屏幕时使用',
  [BoundsStep.onlyKeyScreen]: '控台单屏幕显示副屏应用，控台只有一个屏幕但需要显示副屏应用',
  [BoundsStep.keyScreenOfBoth]: '控台双屏幕显示副屏应用，控台有主屏和副屏时显示副屏应用',
  [BoundsStep.mainScreenOfBoth]: '控台双屏幕显示主屏应用，控台有主屏和副屏时显示主屏应用',
  [BoundsStep.desktop]: 'PC环境显示，非控台运行时环境',
};

type Choice = [display: Display, placement: Placement] | undefined;

/** Decides where an application's main window goes on these displays, and whether it can be shown at all. */
export function reviseBounds(
  displays: readonly Display[],
  ops: WindowOptionsRecord,
  isConsoleRuntime: boolean,
): Placement {
  const choice = isConsoleRuntime ? placeOnConsole(displays, ops) : placeOnDesktop(displays);
  const [display, placement = { boundsStep: BoundsStep.notShown }] = choice ?? [];
  const names = `屏幕名称-${display?.label ?? ''}, 软件名称-${ops.name ?? ''}`;
  appLog.info(`[位置]: ${names}，屏幕界限状态-${STEP_TEXTS[placement.boundsStep]} ${JSON.stringify(placement)}`);
  return placement;
}

function placeOnDesktop(displays: readonly Display[]): Choice {
  // An empty list leaves this undefined, which becomes notShown.
  const primary = displays.find(({ isPrimary }) => isPrimary) ?? displays[0];
  return primary && [primary, { boundsStep: BoundsStep.desktop, ...primary.bounds }];
}

function placeOnConsole(displays: readonly Display[], { area = 0, width }: WindowOptionsRecord): Choice {
  const mainScreen = getScreenByName(CONSOLE_MAIN_SCREEN, displays);
  const keyScreen = getScreenByName(CONSOLE_SUB_SCREEN, displays);

  // A missing area counts as 0 and so means the main screen.
  if (area > 0) {
    if (!keyScreen) return undefined;
    const { bounds } = keyScreen;
    const boundsStep = mainScreen ? BoundsStep.keyScreenOfBoth : BoundsStep.onlyKeyScreen;
    // A window of fixed width sits at the right edge.
    return [keyScreen, { boundsStep, x: width ? bounds.x + bounds.width - width : bounds.x, y: bounds.y }];
  }

  const [first] = displays;
  if (!first) return undefined;
  if (!mainScreen) {
    return [first, { boundsStep: keyScreen ? BoundsStep.firstDisplay : BoundsStep.externalDisplay, ...first.bounds }];
  }
  const boundsStep = keyScreen ? BoundsStep.mainScreenOfBoth : BoundsStep.onlyMainScreen;
  // The size comes from the first display and the place from the main screen. The spread must stay
  // before x and y, or it would overwrite them.
  return [mainScreen, { boundsStep, ...first.bounds, x: mainScreen.bounds.x, y: mainScreen.bounds.y }];
}
