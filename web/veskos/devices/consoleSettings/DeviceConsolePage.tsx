/*
 * Shows one settings tab at a time, which either the operator or a jump command from a store can
 * change. Both ways go through select, which hands the switch to the discard guard instead of
 * making it directly. The shown view reports through setNetworkChange whether it holds changes,
 * and the guard is told so by isEdited.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { logger } from '../../foundation/logging/logger';
import { pageJumpCommand } from '../../foundation/stores/consoleAtoms';
import { PTZ_FUNCTIONS, TIMECODE_FUNCTIONS } from '../../foundation/tables/consoleTabCommands';
import { useDiscardGuard } from '../../foundation/ui/DiscardGuard';
import { PanelRadioTabs } from '../../foundation/ui/PanelRadioTabs';
import { ViewGuard } from '../../foundation/ui/ViewGuard';
import { SettingsPage } from '../settingsPage/SettingsPage';
import { type ConsoleTabKey, DEVICE_CONSOLE_TABS } from './consoleTabs';

const LABEL_IDS = DEVICE_CONSOLE_TABS.map(({ labelId }) => labelId);

/**
 * The page with the settings of the hardware console that it runs on. Of all its tabs, only the last holds back
 * changes.
 */
export function DeviceConsolePage() {
  const [shownKey, show] = useState<ConsoleTabKey>('ptz');
  const [isNetworkChanged, setNetworkChange] = useState(false);
  const { leave, question } = useDiscardGuard({
    isEdited: isNetworkChanged,
    isOfConsole: true,
    onDiscard: () => setNetworkChange(false),
    onKeep: () => show('other'),
  });

  function select(key: ConsoleTabKey | undefined): void {
    // The tab already shown is skipped, so choosing it again raises no question. An index without
    // a tab gives undefined and is ignored too.
    if (key && key !== shownKey) leave(() => show(key));
  }
  // As an effect event this sees the shownKey and leave of the latest render, although the
  // subscription below is made with an empty dependency list.
  const followJump = useEffectEvent((jump: { command: number } | undefined) => {
    if (!jump) return;
    logger.info('[时间码/云台] 页面跳转指令：', jump);
    if (TIMECODE_FUNCTIONS.includes(jump.command)) select('dorazi');
    if (PTZ_FUNCTIONS.includes(jump.command)) select('ptz');
  });
  // The arrow hands the result of subscribe to React as the cleanup of the effect, so it must keep
  // returning it.
  useEffect(() => pageJumpCommand.subscribe((jump) => followJump(jump)), []);

  const shownIndex = DEVICE_CONSOLE_TABS.findIndex(({ key }) => key === shownKey);
  const View = DEVICE_CONSOLE_TABS[shownIndex]?.View;
  return (
    <SettingsPage
      titleId="common-nav-panel-setting"
      tools={
        <PanelRadioTabs
          tabArray={LABEL_IDS}
          clickedIndex={shownIndex}
          onClick={(index) => select(DEVICE_CONSOLE_TABS[index]?.key)}
        />
      }
    >
      <ViewGuard key={shownKey}>{View && <View setNetworkChange={setNetworkChange} />}</ViewGuard>
      {question}
    </SettingsPage>
  );
}
