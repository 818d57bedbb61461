import { isSuccess } from '../../veskos/api/client/serviceReply';
import { Retries } from '../../veskos/device/core/Retry';
import { areLeversHeld, forgetHeldLevers, readHeldLevers } from '../../veskos/device/levers/heldLevers';
import { isLeverChecked } from '../../veskos/device/levers/leverCheck';
import { SliderKey } from '../../veskos/device/levers/sliders';
import { BarSendState, FadeLever } from '../../veskos/foundation/enums/deskConfig';
import { DeviceOnlineState } from '../../veskos/foundation/enums/device';
import { logger } from '../../veskos/foundation/logging/logger';
import type { LeverTolerance } from '../../veskos/foundation/types/deskConfig';
import type { PageReport } from '../../veskos/foundation/types/pageReport';
import { request } from '../client/request';
import { type SmallDesk, useMiniPageStore } from '../stores/miniPageStore';

/** The number of a small desk's lever. It has one, which is either a T-bar or a fader. */
export const getLeverKey = (desk: Pick<SmallDesk, 'fadeLever'> | undefined): SliderKey =>
  desk?.fadeLever === FadeLever.fader ? SliderKey.sider1 : SliderKey.sider0;

export async function loadTolerance(desk: SmallDesk): Promise<void> {
  const readKnown = () => useMiniPageStore.getState().miniTbarTolerance[desk.sn];
  const known = readKnown();
  const reply = await request('GET vexhub/video-station/midi/tbar-tolerance', { device: desk });
  // A change that was reported meanwhile may be newer than the answer.
  if (readKnown() !== known) return loadTolerance(desk);
  if (isSuccess(reply) && Array.isArray(reply.data)) {
    useMiniPageStore.getState().setMiniTbarTolerance(desk.sn, reply.data);
  }
}

/** Notes how sensitive a small desk's lever is after a change. The report does not say which lever that is. */
export function onTbarToleranceReport({ protocolHeader, protocolData }: PageReport<Partial<LeverTolerance>>): void {
  const sn = protocolHeader?.sn;
  if (!sn || !protocolData) return;
  const { orlanminiDeviceList, miniTbarTolerance, setMiniTbarTolerance } = useMiniPageStore.getState();
  const lever = getLeverKey(orlanminiDeviceList.find((desk) => desk.sn === sn));
  const list = miniTbarTolerance[sn]?.map((entry) =>
    entry.index === lever ? { ...entry, tolerance: protocolData.tolerance ?? entry.tolerance } : entry,
  );
  logger.info('Orlanmini设备T-Bar容差值上报', { protocolData, protocolHeader });
  if (list) setMiniTbarTolerance(sn, list);
}

/**
 * The small desks whose lever this window has to give back. At its start these are the desks of windows which died in a
 * check. The desk's own window may be checking others, which must not move anything on air meanwhile.
 */
const owed = new Set(readHeldLevers());

export const oweLever = (sn: string) => void owed.add(sn);

const retries = new Retries();

/** Tries again, unless the desk is away. When it comes back, its lever is looked after anyway. */
function tryAgain(sn: string): void {
  const desk = useMiniPageStore.getState().orlanminiDeviceList.find((listed) => listed.sn === sn);
  if (desk?.online === DeviceOnlineState.online) void freeLostLever(desk);
}

/** Gives a lever back that a check has left without effect, because its window died or the desk was gone. */
export async function freeLostLever(device: SmallDesk): Promise<void> {
  if (!owed.has(device.sn) || !areLeversHeld(device.sn)) return;
  const retry = retries.of(device.sn);
  const later = () => retry.later(() => tryAgain(device.sn));
  // This may be the check of another desk. If it is one of this desk, that gives the lever back at its end.
  if (isLeverChecked()) return later();
  const body = { isNotSend: BarSendState.need };
  const reply = await request('PUT vexhub/video-station/midi/bar-state', { device, body });
  // A check that has begun meanwhile may hold the lever again.
  if (!isSuccess(reply) || isLeverChecked()) return later();
  retry.reset();
  forgetHeldLevers(device.sn);
  owed.delete(device.sn);
}
