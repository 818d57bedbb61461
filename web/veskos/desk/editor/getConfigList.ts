/*
 * Fetches the saved configurations of one desk model, puts them into the shared store and also
 * returns them. A caller gets undefined when no console type is known or the reply fails, which
 * differs from an empty list.
 */
import { isSuccess } from '../../api/client/serviceReply';
import { fetchCustomKeyConfigList } from '../../api/endpoints/stationRequests';
import { formatMessage } from '../../foundation/messages/lookup';
import type { CustomConfigEntry } from '../../foundation/types/deskConfig';
import { getDeskModel } from '../configuration/activeConfig';
import { getDeskAddressee } from '../configuration/deskAddressee';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { CustomConfigStore } from '../stores/customConfigStore';

/** Reads the configurations of the desk's model again. When that fails, the list stays as it was. */
export async function getConfigList(): Promise<readonly CustomConfigEntry[] | undefined> {
  if (!useConsoleConfigStore.getState().consoleType) return undefined;
  const reply = await fetchCustomKeyConfigList({ deviceModel: getDeskModel() }, getDeskAddressee());
  if (!isSuccess(reply)) return undefined;
  const configName = formatMessage({ id: 'default-config' });
  // Only default entries are copied, to take their name from the message table. A successful reply
  // without data becomes an empty list, which does replace the stored one.
  const list = (reply.data ?? []).map((entry) => (entry.isDefault ? { ...entry, configName } : entry));
  CustomConfigStore.setState({ customConfigList: list });
  return list;
}
