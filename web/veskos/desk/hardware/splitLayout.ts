// The division of the main screen of the larger hardware consoles. Its right half can belong to the multiviewer or to
// the companion.
import type { CompanionWindowType } from '../../../../core/back/companionWindow';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { isRuntimeIn, PRO_CONSOLE_RUNTIMES } from '../../foundation/config/runtimeGroups';
import { logger } from '../../foundation/logging/logger';
import { isHalfScreenSource, type SplitLayoutSource, splitLayoutStore } from '../../foundation/stores/splitLayout';
import { openCompanionWindow } from '../companion/companionConsole';

const SETTING: CompanionWindowType.COMPANION_SETTING = 'companionSetting' as CompanionWindowType.COMPANION_SETTING;

/** The right half of the screen, in pixels. All models have the same screen. */
const RIGHT_HALF = { x: 960, y: 0, width: 960, height: 1080 };

const readRuntime = () => ConfigManage.getCfg()?.runtime?.toLowerCase();

export const hasSplitLayout = () => isRuntimeIn(PRO_CONSOLE_RUNTIMES, readRuntime());

/**
 * Changes what stands beside the console's page, which gets half of the screen or all of it. The on-screen keyboard and
 * the pages follow the store.
 */
export function applySplitLayoutState(change: (now: SplitLayoutSource) => SplitLayoutSource, reason: string): void {
  const { source: prev, setSplitLayoutSource } = splitLayoutStore.getState();
  const next = change(prev);
  if (prev.mvr === next.mvr && prev.companionSetting === next.companionSetting) return;
  const runtime = readRuntime();
  logger.info('半屏状态变更', { reason, runtime, prev, next });

  // The shell is told that both are closed, because it leaves the main window as it is while one of them is said to be
  // open.
  tellShell({ mvr: false, companion: false });
  const [wasHalf, isHalf] = [isHalfScreenSource(prev), isHalfScreenSource(next)];
  if (wasHalf && !isHalf) logger.info('store 退出半屏，同步恢复主窗全屏', { reason, runtime });
  if (wasHalf !== isHalf) void window.desktopBridge?.winResize(isHalf);
  tellShell({ mvr: next.mvr, companion: next.companionSetting });

  if (next.companionSetting && !prev.companionSetting)
    void openCompanionWindow({ isCompanionTag: SETTING, ...RIGHT_HALF });
  if (prev.companionSetting && !next.companionSetting) closeSettingWindow();
  setSplitLayoutSource(next);
}

export const closeSettingWindow = () => window.desktopBridge?.companionCloseWindow({ isCompanionTag: SETTING });

function tellShell(flags: Record<'mvr' | 'companion', boolean>): void {
  for (const [key, state] of Object.entries(flags)) void window.desktopBridge?.winOpenWindowState({ key, state });
}

/** Whether the companion has taken the place of the multiviewer, which then gets it back. */
let hasReplacedMvr = false;

/**
 * Takes over the multiviewer when this page was reloaded beside it. The main window then still has half of the screen,
 * and the key must close the multiviewer instead of opening it once more.
 */
export async function takeOverMvrPane(): Promise<void> {
  if (!hasSplitLayout()) return;
  const isFullScreen = await window.desktopBridge?.getFullScreenState().catch(() => true);
  // A desktop that plays a hardware console is not in full screen either, but its window is wider.
  if (isFullScreen !== false || window.innerWidth * 2 > window.screen.width) return;
  const { source, setSplitLayoutSource } = splitLayoutStore.getState();
  if (!isHalfScreenSource(source)) setSplitLayoutSource({ mvr: true, companionSetting: false });
}

export function showMvrPane(reason: string): void {
  applySplitLayoutState(() => ({ mvr: true, companionSetting: false }), reason);
}

export function showCompanionPane(reason: string): void {
  const { mvr, companionSetting } = splitLayoutStore.getState().source;
  // The key may say once more that the companion is to be shown.
  if (!companionSetting) hasReplacedMvr = mvr;
  applySplitLayoutState(() => ({ mvr: false, companionSetting: true }), reason);
}

/** Closes the multiviewer, and the companion too if that is wanted. The companion then no longer gives way to it. */
export function closeMvrSplitLayout(reason: string, { companionSwitchOff = false } = {}): void {
  if (companionSwitchOff) hasReplacedMvr = false;
  applySplitLayoutState(
    ({ companionSetting }) => ({ mvr: false, companionSetting: companionSetting && !companionSwitchOff }),
    reason,
  );
}

export function closeCompanionSplitLayout(reason: string): void {
  const mvr = hasReplacedMvr;
  hasReplacedMvr = false;
  applySplitLayoutState((now) => ({ mvr: now.mvr || mvr, companionSetting: false }), reason);
}
