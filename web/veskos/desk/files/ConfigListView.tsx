import { useEffect } from 'react';
import { useStore } from 'zustand';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { isSuccess } from '../../api/client/serviceReply';
import { fetchCustomKeyConfigList } from '../../api/endpoints/stationRequests';
import { ConfigType } from '../../foundation/enums/deskConfig';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { getDeskModel } from '../configuration/activeConfig';
import { getDeskAddressee } from '../configuration/deskAddressee';
import { CustomConfigStore } from '../stores/customConfigStore';
import { openConfiguration } from './openConfiguration';

/** The configurations of the desk's model. */
export function ConfigListView() {
  const formatMessage = useFormatMessage();
  const list = useStore(CustomConfigStore, ({ customConfigList }) => customConfigList);
  useEffect(() => {
    void fetchCustomKeyConfigList({ deviceModel: getDeskModel() }, getDeskAddressee()).then((reply) => {
      if (isSuccess(reply)) CustomConfigStore.setState({ customConfigList: reply.data ?? [] });
    });
  }, []);

  async function edit(configID: number): Promise<void> {
    const config = await openConfiguration(configID, { fillsDefaultEvents: true });
    if (config) CustomConfigStore.setState({ configType: ConfigType.customConfig, isConfiguring: true });
  }
  return (
    <ul>
      {list.map(({ configID, configName }) => (
        <li key={configID}>
          {configName}
          <KitButton onClick={() => edit(configID)}>{formatMessage({ id: 'configuration' })}</KitButton>
        </li>
      ))}
    </ul>
  );
}
