import { newestOnly } from '../../../common/newestOnly';
import { toast } from '../../../kit/toast/toast';
import { describeRefusal } from '../../api/changes/tellRefusal';
import { failedReply, isSuccess } from '../../api/client/serviceReply';
import { fetchCustomKeyConfig } from '../../api/endpoints/stationRequests';
import { ConsoleType } from '../../foundation/enums/deskConfig';
import { logger } from '../../foundation/logging/logger';
import { formatMessage } from '../../foundation/messages/lookup';
import type { CustomConfig } from '../../foundation/types/deskConfig';
import { loadDefaultBindEvents } from '../../sync/knobs/chooseControls';
import { withAllControls } from '../areas/configQueries';
import { getDeskAddressee, rememberDesk } from '../configuration/deskAddressee';
import { noteStored } from '../editor/storedConfiguration';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { CustomConfigStore } from '../stores/customConfigStore';

interface Opening {
  /**
   * Whether unsaved changes of the same configuration stay in the working copy. On a small console, which others may
   * work at too, what is stored counts.
   */
  keepsEdits?: boolean;
  /** Whether knobs and faders get the events that hold by default, for the default configuration, which names none. */
  fillsDefaultEvents?: boolean;
}

const openings = newestOnly(rememberDesk);

/** Gives the test whether no configuration has been opened since, nor asked for. */
export const rememberOpening = openings.remember;

/**
 * Loads a configuration as the open one, for the editor and for the list. When it cannot be read, the operator is told
 * and what is open stays. It also stays when another configuration or desk has been chosen since.
 */
export async function openConfiguration(configID: number, opening: Opening = {}): Promise<CustomConfig | undefined> {
  const isNewest = openings.begin();
  const reply = await fetchCustomKeyConfig({ configID }, getDeskAddressee());
  if (!isNewest()) return undefined;
  if (!isSuccess(reply) || !Array.isArray(reply.data?.areaList)) {
    toast.error(describeRefusal(isSuccess(reply) ? failedReply('the configuration cannot be read') : reply));
    return undefined;
  }

  let config = reply.data;
  if (config.isDefault) config = { ...withAllControls(config), configName: formatMessage({ id: 'default-config' }) };
  if (config.isDefault && opening.fillsDefaultEvents) {
    logger.info('默认配置加载默认绑定事件--_config.isDefault: ', config.isDefault);
    config = loadDefaultBindEvents(config);
  }
  const { draftConfig } = CustomConfigStore.getState();
  const isMini = useConsoleConfigStore.getState().consoleType === ConsoleType.orlanmini;
  const isKept = opening.keepsEdits && !isMini && draftConfig?.configID === configID;
  // Edits that are kept began with an earlier state. What others have saved since is not in them.
  if (!isKept) noteStored(reply.data);
  CustomConfigStore.setState({
    selectedConfigId: configID,
    config,
    draftConfig: isKept ? draftConfig : config,
    attrSetVisiable: false,
    activeKey: undefined,
    activeKeyType: undefined,
  });
  return config;
}
