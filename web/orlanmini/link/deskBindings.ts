import { isRecord } from '../../common/isRecord';
import { confirmChange } from '../../veskos/api/changes/confirmChange';
import { type Failure, isSuccess } from '../../veskos/api/client/serviceReply';
import { Retries } from '../../veskos/device/core/Retry';
import { ConfigManage } from '../../veskos/foundation/config/runtimeConfig';
import { DeviceOnlineState } from '../../veskos/foundation/enums/device';
import { DeviceReportTag as Tag } from '../../veskos/foundation/enums/reportTags';
import { stopAll } from '../../veskos/foundation/utils/stopAll';
import { request } from '../client/request';
import { type DeskBinding, type SmallDesk, useMiniPageStore } from '../stores/miniPageStore';
import { onReport } from './serviceLink';

const readBinding = (sn: string) => useMiniPageStore.getState().bindings[sn];

/** The newest reading under way, by the serial number of its desk. Answers of older ones may be out of date. */
const readings = new Map<string, symbol>();

const retries = new Retries();

/** Reads which computer and which switcher a small desk works for, and tries again after a pause if it does not say. */
export async function loadBinding(desk: SmallDesk): Promise<void> {
  const { setBinding } = useMiniPageStore.getState();
  const reading = Symbol();
  readings.set(desk.sn, reading);
  const [computer, switcher] = await Promise.all([
    request('GET video-station/client-binding', { device: desk }),
    request('GET video-station/binding', { device: desk }),
  ]);
  if (readings.get(desk.sn) !== reading) return;
  readings.delete(desk.sn);
  const retry = retries.of(desk.sn);
  if (isSuccess(computer) && isSuccess(switcher)) {
    retry.reset();
    setBinding(desk.sn, { uuid: computer.data?.uuid ?? '', deviceSn: switcher.data?.deviceSn ?? '' });
    return;
  }
  // The old binding stays, so that one lost answer takes no work out of the operator's hands.
  if (typeof readBinding(desk.sn) !== 'object') setBinding(desk.sn, 'unreadable');
  retry.later(() => {
    const listed = useMiniPageStore.getState().orlanminiDeviceList.find(({ sn }) => sn === desk.sn);
    // An offline desk is left out, since it is read anyway when it comes back.
    if (listed?.online === DeviceOnlineState.online) void loadBinding(listed);
  });
}

/** Binds a small desk to this computer, or to none. Gives the failure, or nothing when it has worked. */
export async function postVideoStationClientBinding(desk: SmallDesk, isBound: boolean): Promise<Failure | undefined> {
  const uuid = isBound ? ConfigManage.getInstance().getPCUUID() : '';
  const before = readBinding(desk.sn);
  const failure = await confirmChange(
    request('POST video-station/client-binding', { device: desk, body: { sn: desk.sn, uuid } }),
    () => request('GET video-station/client-binding', { device: desk }),
    (binding) => (binding?.uuid ?? '') === uuid,
  );
  noteOutcome(desk, before, { uuid }, failure);
  return failure;
}

/** Binds a small desk to this switcher, or to none. Gives the failure, or nothing when it has worked. */
export async function postVideoStationBinding(desk: SmallDesk, deviceSn: string): Promise<Failure | undefined> {
  const body = { videoStationSn: desk.sn, deviceSn };
  const before = readBinding(desk.sn);
  const failure = await confirmChange(
    request('POST video-station/binding', { device: desk, body }),
    () => request('GET video-station/binding', { device: desk }),
    (binding) => (binding?.deviceSn ?? '') === deviceSn,
  );
  noteOutcome(desk, before, { deviceSn }, failure);
  return failure;
}

/**
 * Notes what a desk has accepted. If another computer may have bound it since, or nobody knows what has come of the
 * change, the desk itself is asked.
 */
function noteOutcome(
  desk: SmallDesk,
  before: ReturnType<typeof readBinding>,
  changes: Partial<DeskBinding>,
  failure: Failure | undefined,
): void {
  if (!failure && readBinding(desk.sn) === before) change(desk.sn, changes);
  else if (!failure || failure.isInDoubt) void loadBinding(desk);
}

/** Follows the bindings, whoever changes them. Gives the function that ends it. */
export const followBindings = () =>
  stopAll(
    onReport(Tag.miniBindingReportTag, ({ protocolData: body }) => {
      if (isRecord(body) && typeof body.sn === 'string') change(body.sn, { uuid: String(body.uuid ?? '') });
    }),
    onReport(Tag.miniSwitcherBindingTag, ({ protocolData: body }) => {
      if (!isRecord(body) || typeof body.videoStationSn !== 'string') return;
      change(body.videoStationSn, { deviceSn: String(body.deviceSn ?? '') });
    }),
  );

/**
 * Changes what is known of a binding. While something is missing, or a reading is under way that may have missed the
 * change, everything is read anew.
 */
function change(sn: string, changes: Partial<DeskBinding>): void {
  const { orlanminiDeviceList, setBinding } = useMiniPageStore.getState();
  const old = readBinding(sn);
  const desk = orlanminiDeviceList.find((listed) => listed.sn === sn);
  if (typeof old === 'object') setBinding(sn, { ...old, ...changes });
  if (desk && (typeof old !== 'object' || readings.has(sn))) void loadBinding(desk);
}

export const isBoundHere = ({ uuid }: DeskBinding) => uuid !== '' && uuid === ConfigManage.getInstance().getPCUUID();

/** Whether a small desk works for another computer. Nobody knows until the console has told which one this is. */
export function isBoundElsewhere({ uuid }: DeskBinding): boolean {
  const own = ConfigManage.getInstance().getPCUUID();
  return uuid !== '' && own !== '' && uuid !== own;
}
