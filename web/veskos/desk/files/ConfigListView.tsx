import { useStore } from 'zustand';
import { ConfigType, ConsoleType, DeskUseType } from '../../foundation/enums/deskConfig';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PanelHeader } from '../../foundation/ui/PanelHeader';
import { selectHabitConfig } from '../configuration/selectedHabit';
import { layConfiguration } from '../editor/layConfiguration';
import { getModelPanelLayout } from '../keys/layouts';
import { KeyPanelView } from '../panel/KeyPanelView';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { CustomConfigStore } from '../stores/customConfigStore';
import { ConfigFileList } from './ConfigFileList';
import { ConfigPickList } from './ConfigPickList';
import { applyHabit } from './configActions';
import { openConfiguration } from './openConfiguration';

async function chooseConfig(configID: number): Promise<void> {
  useConsoleConfigStore.setState({ selectUsedConfigId: undefined });
  CustomConfigStore.setState({ isConfiguring: true });
  await openConfiguration(configID);
}

async function editConfig(configID: number): Promise<void> {
  const config = await openConfiguration(configID, { fillsDefaultEvents: true });
  if (config) CustomConfigStore.setState({ configType: ConfigType.customConfig });
}

async function editHabit(habitId: number): Promise<void> {
  await selectHabitConfig(habitId);
  if (useConsoleConfigStore.getState().selectedHabitConfig?.id === habitId) {
    CustomConfigStore.setState({ configType: ConfigType.useConfig });
  }
}

/** The configurations of the desk and the habits of the one in use, beside the keys of the chosen one. */
export function ConfigListView() {
  const formatMessage = useFormatMessage();
  const { config, isConfiguring } = useStore(CustomConfigStore);
  const { usedConfigList, selectUsedConfigId, consoleType = ConsoleType.pc, ...desk } = useConsoleConfigStore();
  const { activeConfig, orlanminiSelectedSn: miniSn } = desk;
  const shown = isConfiguring ? config : activeConfig;
  const keyList =
    shown && layConfiguration(getModelPanelLayout(consoleType), shown, { formatMessage, consoleType, miniSn });

  return (
    <div className="desk-config-list">
      <aside>
        <section>
          <PanelHeader title={formatMessage({ id: 'common-config-management' })} />
          <ConfigFileList
            selectedId={isConfiguring ? config?.configID : undefined}
            onConfigSelect={chooseConfig}
            onConfig={editConfig}
          />
        </section>
        <section>
          <PanelHeader title={formatMessage({ id: 'desk-habits' })} note={activeConfig?.configName} />
          <ConfigPickList
            list={usedConfigList}
            selectedId={isConfiguring ? undefined : selectUsedConfigId}
            onConfigSelect={selectHabitConfig}
            onConfig={editHabit}
            onApply={applyHabit}
          />
        </section>
      </aside>
      {keyList && <KeyPanelView keyList={keyList} useType={DeskUseType.configModel} />}
    </div>
  );
}
