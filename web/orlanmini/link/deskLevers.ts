import { isSuccess } from '../../veskos/api/client/serviceReply';
import type { Body } from '../../veskos/api/contract/index';
import { freeLostLevers, giveBackLevers } from '../../veskos/device/levers/heldLevers';
import { SliderKey } from '../../veskos/device/levers/sliders';
import { FadeLever } from '../../veskos/foundation/enums/deskConfig';
import { logger } from '../../veskos/foundation/logging/logger';
import type { LeverTolerance } from '../../veskos/foundation/types/deskConfig';
import type { PageReport } from '../../veskos/foundation/types/pageReport';
import { request } from '../client/request';
import { findNewest, type SmallDesk, useMiniPageStore } from '../stores/miniPageStore';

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

/** Has the lever of a small desk act on the show, or not. The desk may have got another address since it was opened. */
export const setBarState = (desk: SmallDesk, body: Body<'PUT vexhub/video-station/midi/bar-state'>) =>
  request('PUT vexhub/video-station/midi/bar-state', { device: findNewest(desk), body });

/** Gives the lever of a desk that can be reached back, where a check has left it without effect. */
export const freeLostLever = (desk: SmallDesk): void =>
  freeLostLevers(desk.sn, (check) => giveBackLevers(desk.sn, check, (body) => setBarState(desk, body)));
