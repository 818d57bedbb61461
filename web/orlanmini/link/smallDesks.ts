import { isRecord } from '../../common/isRecord';
import { newestOnly } from '../../common/newestOnly';
import { isSuccess } from '../../veskos/api/client/serviceReply';
import { Retry } from '../../veskos/device/core/Retry';
import { DeviceBusinessState, DeviceOnlineState, ModelId } from '../../veskos/foundation/enums/device';
import { DeviceReportTag as Tag } from '../../veskos/foundation/enums/reportTags';
import type { DeviceRecord } from '../../veskos/foundation/types/device';
import { request } from '../client/request';
import { formatMessage } from '../messages/lookup';
import { type SmallDesk, useMiniPageStore } from '../stores/miniPageStore';
import { followBindings, loadBinding } from './deskBindings';
import { freeLostLever, loadTolerance, onTbarToleranceReport } from './deskLevers';
import { type MiniDeviceEntry, markOfflineMiniDevices, syncServiceDeviceList } from './serviceDevices';
import { onReport, openServiceLink } from './serviceLink';

const isOnline = ({ online }: Pick<DeviceRecord, 'online'>) => online === DeviceOnlineState.online;
const isFree = (desk: SmallDesk) => isOnline(desk) && desk.status === DeviceBusinessState.businessFree;

/** How many reports have changed the lists of devices. */
let changeCount = 0;

const readings = newestOnly();
let newestReading = Promise.resolve(false);

/** Reads all devices that the service knows, and everything about the small desks. Says whether the list came. */
export function readDevices(): Promise<boolean> {
  newestReading = readList(readings.begin());
  return newestReading;
}

async function readList(isNewest: () => boolean): Promise<boolean> {
  const countBefore = changeCount;
  const reply = await request('GET node/list-detail');
  // This list may be older than that of a later reading, which a new connection begins, for example.
  if (!isNewest()) return newestReading;
  const list: unknown = isSuccess(reply) && isRecord(reply.data) && 'list' in reply.data && reply.data.list;
  if (!Array.isArray(list)) return false;
  // A report that came meanwhile may be newer than this list, which would then take a present device for a lost one.
  if (changeCount !== countBefore) return readList(isNewest);
  const devices = (list as DeviceRecord[]).filter(({ sn }) => sn);
  // A device may have left for good while there was no connection. The service then no longer lists it.
  const known = useMiniPageStore.getState().deviceBaseList;
  const gone = known.filter(({ sn }) => !devices.some((device) => device.sn === sn));
  takeIn([
    ...devices.map((device) => ({ ...device, SN: device.sn, online: isOnline(device) })),
    ...gone.map((device) => ({ ...device, SN: device.sn, online: false })),
  ]);
  const desks = devices.filter(({ modelId }) => modelId === ModelId.OrlanMini);
  storeDesks(desks);
  for (const desk of desks) trackDesk(desk);
  return true;
}

function takeIn(entries: readonly MiniDeviceEntry[]): void {
  // This comes first, because a device that leaves the list takes its name with it.
  markOfflineMiniDevices(entries, formatMessage);
  syncServiceDeviceList(entries);
}

/** Stores the small desks. The selected one stays selected, and without any the first one is. */
function storeDesks(desks: readonly SmallDesk[]): void {
  useMiniPageStore.getState().setOrlanminiDeviceList(desks);
  selectDesk(useMiniPageStore.getState().selectedMiniDeviceKey);
}

export function selectDesk(sn: string): void {
  const { orlanminiDeviceList: desks, selectedMiniDeviceDetail: shown } = useMiniPageStore.getState();
  // A restarted service may not list the desk yet. Another one in its place would get what is meant for it.
  const missing = shown && { ...shown, online: DeviceOnlineState.offline };
  const desk = desks.find((listed) => listed.sn === sn) ?? missing ?? desks[0];
  useMiniPageStore.setState({ selectedMiniDeviceKey: desk?.sn ?? '', selectedMiniDeviceDetail: desk });
}

/** Reads what the record of a small desk does not tell, and has its lever work again. */
function trackDesk(desk: SmallDesk): void {
  if (!isOnline(desk)) return;
  void loadBinding(desk);
  void loadTolerance(desk);
  freeLostLever(desk);
}

const retry = new Retry();
let isLinkOpen = false;

/** Reads the devices, again and again until their list comes. */
async function catchUp(): Promise<void> {
  const isRead = await readDevices();
  // Without a connection there is nothing to do, since the next one reads the devices anyway.
  if (!isLinkOpen) return;
  if (!isRead) return retry.later(catchUp);
  retry.succeed();
  useMiniPageStore.setState({ service: 'connected' });
}

/** Reads everything anew on each connection, because all reports are lost while there is none. */
export function followService(): void {
  openServiceLink((isOpen) => {
    isLinkOpen = isOpen;
    retry.reset();
    if (isOpen) void catchUp();
    else useMiniPageStore.setState({ service: 'lost' });
  });
}

let isFollowing = false;

/** Follows all changes to the lists of devices, for as long as the page lives. Further calls do nothing. */
export function subscribeMiniDeviceList(): void {
  if (isFollowing) return;
  isFollowing = true;
  followBindings();
  onReport(Tag.tBarToleranceTag, onTbarToleranceReport);

  onReport<MiniDeviceEntry[]>(Tag.smallDeviceListTag, ({ protocolData: entries }) => {
    if (!Array.isArray(entries)) return;
    changeCount++;
    takeIn(entries);
    const { orlanminiDeviceList: desks } = useMiniPageStore.getState();
    const isNews = ({ SN, modelId, online }: MiniDeviceEntry) =>
      modelId === ModelId.OrlanMini && !desks.some((desk) => desk.sn === SN && isOnline(desk) === online);
    // A new device is read, because the entry lacks the address at which a desk takes requests.
    if (entries.some(isNews)) void catchUp();
  });

  onReport<DeviceRecord>(Tag.deviceBaseInfoTag, ({ protocolHeader, protocolData: record }) => {
    if (record?.ip) changeDesk(protocolHeader?.sn, (desk) => ({ ...desk, ...record, sn: desk.sn }));
  });
  onReport<NameReport>(Tag.renameDeviceTag, ({ protocolHeader, protocolData }) => {
    const sn = protocolHeader?.sn;
    const deviceName = protocolData?.deviceName ?? protocolData?.general?.name;
    if (deviceName === undefined) return;
    changeCount++;
    changeDesk(sn, (desk) => ({ ...desk, deviceName }));
    useMiniPageStore.setState(({ deviceBaseList }) => ({
      deviceBaseList: deviceBaseList.map((device) => (device.sn === sn ? { ...device, deviceName } : device)),
    }));
  });
  onReport<Partial<SmallDesk>>(Tag.BLOCK_STATUS_TAG, ({ protocolHeader, protocolData }) => {
    const { sn = protocolHeader?.sn, status, subStatus = [] } = protocolData ?? {};
    if (status !== undefined) changeDesk(sn, (desk) => ({ ...desk, status, subStatus }));
  });
}

interface NameReport {
  deviceName?: string;
  general?: { name?: string };
}

/** Changes the record of a small desk. Reports of other devices, of which there may be many, change nothing. */
function changeDesk(sn: string | undefined, change: (desk: SmallDesk) => SmallDesk): void {
  const { orlanminiDeviceList: desks, deviceBaseList } = useMiniPageStore.getState();
  const old = desks.find((desk) => desk.sn === sn);
  // It may be a desk that is just being read for the first time.
  if (!deviceBaseList.some((device) => device.sn === sn)) changeCount++;
  if (!old) return;
  const now = change(old);
  storeDesks(desks.map((desk) => (desk === old ? now : desk)));
  // A desk that is free again is read anew: what kept it away, such as a reset, may have changed everything.
  if (isFree(now) && !isFree(old)) trackDesk(now);
}
