import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { OrlanMiniControlModel } from '../../api/stores/miniControlStore';
import { ModelId } from '../../foundation/enums/device';
import type { PageReport } from '../../foundation/types/pageReport';
import { VIRTUAL_ORLANMINI_DEVICE } from '../constants';
import { isOwnDeskReport } from '../keys/isOwnDeskReport';
import { useBizModelStore } from '../stores/bizModelStore';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';

function listSmallConsoles(): string[] {
  // The desk's window knows only the small consoles, and it knows them from the main page.
  const { orlanminiDeviceList } = useBizModelStore.getState();
  const devices = [...useDeviceListStore.getState().allDeviceList, ...orlanminiDeviceList];
  const listed = devices.flatMap(({ modelId, sn }) => (modelId === ModelId.OrlanMini ? sn : []));
  // One that has told for whom it works need not be listed yet, or not again after a restart of the service.
  return [...listed, ...Object.keys(OrlanMiniControlModel.getState().miniBindingConfigMap)];
}

/** Whether a small console has sent a report. */
export const isOfSmallConsole = ({ protocolHeader }: PageReport) =>
  listSmallConsoles().includes(protocolHeader?.sn ?? '');

/** Whether the sender of a report is the desk that this page serves. */
export function isAboutOwnDesk(protocolHeader: PageReport['protocolHeader']): boolean {
  const { consoleType, orlanminiSelectedSn } = useConsoleConfigStore.getState();
  // The service plays the virtual small console itself, and signs no report about it.
  const isPlayed = orlanminiSelectedSn === VIRTUAL_ORLANMINI_DEVICE.sn;
  const minis = listSmallConsoles();
  return isOwnDeskReport(isPlayed ? undefined : consoleType, { protocolHeader }, orlanminiSelectedSn, minis);
}
