import { type ReactNode, useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { describeRefusal } from '../../api/changes/tellRefusal';
import type { Failure } from '../../api/client/serviceReply';
import { ConfigManage, cfg } from '../../foundation/config/runtimeConfig';
import { ConfigType, ConfigUseState, type ConsoleType } from '../../foundation/enums/deskConfig';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PanelRadioTabs } from '../../foundation/ui/PanelRadioTabs';
import { RetryAlert } from '../../foundation/ui/RetryAlert';
import { DeskCalibration } from '../calibration/DeskCalibration';
import { followShownHabit } from '../configuration/selectedHabit';
import { ConfigEditor } from '../editor/ConfigEditor';
import { HabitEditor } from '../habits/HabitEditor';
import { isDeskWindow } from '../keyboard/switchSources';
import { getDeviceModel } from '../keys/definitions';
import { getConsoleType } from '../resolveConsoleType';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { CustomConfigStore } from '../stores/customConfigStore';
import { ConfigListView } from './ConfigListView';
import { loadConfigList, refreshConfigList } from './configList';
import { DeskConfigHeader } from './DeskConfigHeader';
import { loadControlEvents, loadCustomKeyFunctions } from './functionLists';
import { UnsaveWarning } from './UnsaveWarning';
import { leaveEditor } from './unsavedChanges';
import './deskConfigPage.css';

/** The views of the page, each of which fills it. One is left by setting `configType` back to `defalut`. */
const VIEWS = {
  [ConfigType.defalut]: ConfigListView,
  [ConfigType.customConfig]: ConfigEditor,
  [ConfigType.useConfig]: HabitEditor,
};

const TABS = ['common-config-management', 'common-check-management'] as const;

/**
 * The page on which a desk is laid out, with its configurations, its habits and the editors of both. Its levers are
 * calibrated here too. `wayBack` stands in the header of the list, where the page has no navigation beside it.
 */
export function DeskConfigPage({ wayBack }: { wayBack?: ReactNode }) {
  const formatMessage = useFormatMessage();
  const configType = useStore(CustomConfigStore, (state) => state.configType);
  const { consoleType, orlanminiSelectedSn } = useConsoleConfigStore();
  const { failure, load } = useConfigurations(consoleType, orlanminiSelectedSn);
  const [tab, setTab] = useState(0);
  const isListed = configType === ConfigType.defalut;
  const View = isListed && TABS[tab] === 'common-check-management' ? DeskCalibration : VIEWS[configType];
  return (
    <div className="desk-config">
      <header className="title-bar">
        <DeskConfigHeader leave={(go) => leaveEditor(() => leaveViewFor(go))} />
        {isListed && (
          <PanelRadioTabs tabArray={TABS} clickedIndex={tab} onClick={(next) => leaveEditor(() => setTab(next))} />
        )}
        {isListed && wayBack}
      </header>
      {failure && (
        <RetryAlert
          title={`${formatMessage({ id: 'desk-config-list-failed' })} ${describeRefusal(failure)}`}
          onRetry={load}
        />
      )}
      <View />
      <UnsaveWarning />
    </div>
  );
}

/** Leaves the open view first, because what is open in an editor belongs to the desk before. */
function leaveViewFor(go: () => void): void {
  CustomConfigStore.setState({ configType: ConfigType.defalut });
  go();
}

/** Keeps the lists of the desk that is laid out, for as long as the page is open. */
function useConfigurations(consoleType: ConsoleType | undefined, miniSn: string | undefined) {
  const formatMessage = useFormatMessage();
  const hasArrived = useStore(CustomConfigStore, ({ isReciveConfigShare }) => isReciveConfigShare);
  const activeId = useConsoleConfigStore(({ activeConfig }) => activeConfig?.configID);
  const [failure, setFailure] = useState<Failure>();
  const [attempt, setAttempt] = useState(0);

  useEffect(() => {
    // On a hardware console the model becomes known only with the first project, and its desk can be laid out before.
    if (consoleType) return;
    useConsoleConfigStore.setState({ consoleType: getConsoleType({ ...cfg, ...ConfigManage.getCfg() }) });
  }, [consoleType]);
  useEffect(() => {
    void [miniSn, attempt];
    if (!consoleType) return undefined;
    let isCurrent = true;
    CustomConfigStore.setState({ isConfiguring: true });
    void loadConfigList({ isStart: true }).then((reply) => isCurrent && setFailure(reply));
    return () => {
      isCurrent = false;
    };
  }, [consoleType, miniSn, attempt]);
  useEffect(() => {
    // The lists are loaded again in another language, as they name the default configuration.
    void formatMessage;
    loadCustomKeyFunctions(getDeviceModel(consoleType));
    loadControlEvents(getDeviceModel(consoleType));
  }, [consoleType, formatMessage]);
  useEffect(() => {
    // Another console has put this configuration in use.
    const entry = CustomConfigStore.getState().customConfigList.find(({ configID }) => configID === activeId);
    if (entry && entry.state !== ConfigUseState.used) void refreshConfigList();
  }, [activeId]);
  useEffect(() => {
    if (!hasArrived) return;
    CustomConfigStore.setState({ isReciveConfigShare: false });
    void refreshConfigList();
  }, [hasArrived]);
  // The desk's window follows all habits by itself, because nobody tells it which one is in use.
  useEffect(() => (isDeskWindow() ? undefined : followShownHabit()), []);
  useEffect(
    () => () => {
      CustomConfigStore.setState({ configType: ConfigType.defalut, isConfiguring: false });
      // The chosen habit is forgotten when the page closes. Its keys are those of this project, and the page may be
      // opened again in another one.
      useConsoleConfigStore.setState({ selectedHabitConfig: undefined, selectUsedConfigId: undefined });
    },
    [],
  );

  return { failure, load: () => setAttempt((count) => count + 1) };
}
