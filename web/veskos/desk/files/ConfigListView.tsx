/*
 * Shows the configurations of the desk and the habits of the one in use in a side column, next to
 * the keys of what is chosen. The flag `isConfiguring` in CustomConfigStore tells whether a
 * configuration or a habit counts as chosen, and so which list has a mark and which keys are
 * drawn. Both edit functions load first and then set `configType`, on which the page puts an
 * editor in place of this view. Picking or editing an entry takes a new turn from `choices`, which
 * outdates an edit that is still loading.
 */
import { useEffect, useMemo } from 'react';
import { useStore } from 'zustand';
import { newestOnly } from '../../../common/newestOnly';
import { ConfigType, ConsoleType, DeskUseType } from '../../foundation/enums/deskConfig';
import type { CustomConfig } from '../../foundation/types/deskConfig';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PanelSection } from '../../foundation/ui/PanelSection';
import { selectHabitConfig } from '../configuration/selectedHabit';
import { layConfiguration } from '../editor/layConfiguration';
import { BusinessListSync } from '../habits/BusinessListSync';
import { useHabitKeys } from '../habits/useHabitKeys';
import { getModelPanelLayout } from '../keys/layouts';
import { KeyPanelView } from '../panel/KeyPanelView';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { CustomConfigStore } from '../stores/customConfigStore';
import { ConfigFileList } from './ConfigFileList';
import { ConfigPickList } from './ConfigPickList';
import { applyHabit } from './configActions';
import { nameDefaultConfig } from './configList';
import { openConfiguration } from './openConfiguration';

/** Counts the choices in the view. An editor that loads no longer opens once the operator has gone on. */
const choices = newestOnly();

/**
 * Clears the chosen habit and sets `isConfiguring` before the load starts, so the mark leaves the
 * habits at once and does not wait for the service.
 */
async function chooseConfig(configID: number): Promise<void> {
  // The returned check is not needed, as no editor opens from here. The call only outdates an
  // earlier edit.
  choices.begin();
  useConsoleConfigStore.setState({ selectUsedConfigId: undefined });
  CustomConfigStore.setState({ isConfiguring: true });
  await openConfiguration(configID);
}

async function editConfig(configID: number): Promise<void> {
  const isNewest = choices.begin();
  const config = await openConfiguration(configID, { fillsDefaultEvents: true });
  // Without a configuration the list stays open. If Edit is clicked for 2 and a habit is picked
  // before 2 has loaded, `isNewest()` is false and `configType` stays `defalut`.
  if (config && isNewest()) CustomConfigStore.setState({ configType: ConfigType.customConfig });
}

function chooseHabit(habitId: number): void {
  choices.begin();
  void selectHabitConfig(habitId);
}

/**
 * The outcome of `selectHabitConfig` is read from the store, not from its result: the editor opens
 * only if the habit held there is the one that was asked for.
 */
async function editHabit(habitId: number): Promise<void> {
  const isNewest = choices.begin();
  await selectHabitConfig(habitId);
  if (isNewest() && useConsoleConfigStore.getState().selectedHabitConfig?.id === habitId) {
    CustomConfigStore.setState({ configType: ConfigType.useConfig });
  }
}

/** The view with the configurations of the desk and the habits of the one in use, beside the keys of the chosen one. */
export function ConfigListView() {
  const formatMessage = useFormatMessage();
  const { config, isConfiguring, customConfigList } = useStore(CustomConfigStore);
  const { usedConfigList, selectUsedConfigId, activeConfig } = useConsoleConfigStore();
  // Leaving the view counts as a choice too. Otherwise an editor that finishes loading later would
  // open over whatever is shown by then.
  useEffect(() => () => void choices.begin(), []);
  // The entry of the list is shown, as that is the first to have a new name.
  const inUse = customConfigList.find(({ configID }) => configID === activeConfig?.configID) ?? activeConfig;
  // At most one of the two lists gets a `selectedId`. While `isConfiguring` is set and no
  // configuration is there yet, nothing stands beside the lists.
  return (
    <div className="desk-config-list">
      <aside>
        <PanelSection className="configs" title={formatMessage({ id: 'common-config-management' })}>
          <ConfigFileList
            selectedId={isConfiguring ? config?.configID : undefined}
            onConfigSelect={chooseConfig}
            onConfig={editConfig}
            rememberChoice={choices.remember}
          />
        </PanelSection>
        <PanelSection
          className="habits"
          title={formatMessage({ id: 'desk-habits' })}
          note={inUse && nameDefaultConfig(inUse).configName}
        >
          <ConfigPickList
            list={usedConfigList}
            selectedId={isConfiguring ? undefined : selectUsedConfigId}
            onConfigSelect={chooseHabit}
            onConfig={editHabit}
            onApply={applyHabit}
          />
        </PanelSection>
      </aside>
      {isConfiguring ? config && <ConfigKeys config={config} /> : <HabitKeys />}
    </div>
  );
}

function ConfigKeys({ config }: { config: CustomConfig }) {
  const formatMessage = useFormatMessage();
  const { consoleType = ConsoleType.pc, orlanminiSelectedSn: miniSn } = useConsoleConfigStore();
  // The keys are laid out again only when one of these values is another one. A configuration that
  // is changed in place keeps its identity and would leave the old keys on the screen, so it has
  // to be replaced by a new object.
  const keyList = useMemo(
    () => layConfiguration(getModelPanelLayout(consoleType), config, { formatMessage, consoleType, miniSn }),
    [config, formatMessage, consoleType, miniSn],
  );
  return <KeyPanelView keyList={keyList} useType={DeskUseType.configModel} />;
}

/**
 * Being a component of its own, it runs its hook and the list sync only while habits are shown.
 */
function HabitKeys() {
  const { keyboard } = useHabitKeys();
  return (
    <>
      <BusinessListSync />
      <KeyPanelView keyList={keyboard.keyboard} useType={DeskUseType.configModel} />
    </>
  );
}
