import { isRecord } from '../../common/isRecord';
import { isSuccess } from '../../veskos/api/client/serviceReply';
import { ModelId } from '../../veskos/foundation/enums/device';
import type { DeviceRecord } from '../../veskos/foundation/types/device';
import { request } from '../client/request';
import { useMiniPageStore } from '../stores/miniPageStore';

/** Reads all devices that the service knows. Says whether that succeeded. */
export async function readDevices(): Promise<boolean> {
  const reply = await request('GET node/list-detail');
  const list: unknown = isSuccess(reply) && isRecord(reply.data) && 'list' in reply.data && reply.data.list;
  if (!Array.isArray(list)) return false;
  const devices = (list as DeviceRecord[]).filter(({ sn }) => sn);
  const { setOrlanminiDeviceList, selectedMiniDeviceKey } = useMiniPageStore.getState();
  setOrlanminiDeviceList(devices.filter(({ modelId }) => modelId === ModelId.OrlanMini));
  useMiniPageStore.setState({ deviceBaseList: devices.filter(({ modelId }) => modelId !== ModelId.OrlanMini) });
  selectDesk(selectedMiniDeviceKey);
  return true;
}

/** Shows this small desk, or the first one when it is not there. */
export function selectDesk(sn: string): void {
  const { orlanminiDeviceList: desks } = useMiniPageStore.getState();
  const desk = desks.find((listed) => listed.sn === sn) ?? desks[0];
  useMiniPageStore.setState({ selectedMiniDeviceKey: desk?.sn ?? '', selectedMiniDeviceDetail: desk });
}
