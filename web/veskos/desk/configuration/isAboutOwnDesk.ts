import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { ModelId } from '../../foundation/enums/device';
import type { PageReport } from '../../foundation/types/pageReport';
import { isOwnDeskReport } from '../keys/isOwnDeskReport';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';

/** Whether the sender of a report is the desk that this page serves. */
export function isAboutOwnDesk(protocolHeader: PageReport['protocolHeader']): boolean {
  const { consoleType, orlanminiSelectedSn } = useConsoleConfigStore.getState();
  const { allDeviceList } = useDeviceListStore.getState();
  const minis = allDeviceList.flatMap(({ modelId, sn }) => (modelId === ModelId.OrlanMini ? sn : []));
  return isOwnDeskReport(consoleType, { protocolHeader }, orlanminiSelectedSn, minis);
}
