import { SubcardOnlineState } from '../../../web/veskos/foundation/enums/cards';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import type { DeviceScreenInfo, MosaicOutput, NormalScreenGroup } from '../../../web/veskos/foundation/types/screen';
import { findInterface } from '../interfaces/lookups';
import type { DeviceState, ServiceState } from '../state';
import type { Step } from '../transact';
import { findSuperScreenOf } from './lookups';

/** The record that the console gets, with the present names and states of the outputs. */
export const toScreenRecord = (device: DeviceState, screen: DeviceScreenInfo): DeviceScreenInfo => ({
  ...screen,
  mosaic: { ...screen.mosaic, outputs: screen.mosaic.outputs.map((output) => toOutputRecord(device, output)) },
});

export const listScreenRecords = (device: DeviceState) =>
  device.screenList.map((screen) => toScreenRecord(device, screen));

export function reportScreenList({ report }: Step, device: DeviceState): void {
  report(device, DeviceReportTag.screenListTag, listScreenRecords(device));
}

export function reportMosaics({ report }: Step, device: DeviceState, screens: DeviceScreenInfo[]): void {
  const entries = screens.map((screen) => {
    const { guid, screenId, snList, screenIdObj, mosaic, createTime } = toScreenRecord(device, screen);
    return { guid, screenId, sn: device.baseInfo.sn, snList, screenIdObj, mosaic, createTime };
  });
  report(device, DeviceReportTag.screenMosaicTag, entries);
}

/** Reports screens, each with what `tell` picks and with all the names by which the console finds it. */
export function reportScreens(
  { report }: Step,
  device: DeviceState,
  tag: DeviceReportTag,
  screens: DeviceScreenInfo[],
  tell: (screen: DeviceScreenInfo) => object,
): void {
  const entries = screens.map((screen) => ({
    screenId: screen.screenId,
    guid: screen.guid,
    screenGuid: screen.guid,
    ...tell(screen),
  }));
  if (entries.length > 0) report(device, tag, entries);
}

/** All normal screens, the oldest first: of one project, or of all. */
export function listNormalScreens(state: ServiceState, projectId?: string): NormalScreenGroup[] {
  const groups = new Map<string, NormalScreenGroup>();
  const entries = Object.values(state.devices)
    .filter(({ baseInfo }) => !projectId || baseInfo.projectInfo.identify === projectId)
    .flatMap((device) => listScreenRecords(device).map((screenInfo) => ({ sn: device.baseInfo.sn, screenInfo })))
    .sort((a, b) => a.screenInfo.createTime - b.screenInfo.createTime);
  for (const entry of entries) {
    const { guid, name, snList } = entry.screenInfo;
    const deviceList = [...(groups.get(guid)?.deviceList ?? []), entry];
    deviceList.sort((a, b) => snList.indexOf(a.sn) - snList.indexOf(b.sn));
    groups.set(guid, { guid, name, deviceList, superScreenGuid: findSuperScreenOf(state, guid)?.guid ?? '' });
  }
  return [...groups.values()];
}

function toOutputRecord(device: DeviceState, output: MosaicOutput): MosaicOutput {
  const record = findInterface(device, output.interfaceId);
  const card = device.subcardList.find(({ slotId }) => slotId === record?.interfaceIdObj.slotId);
  const isPluggedIn = card !== undefined && card.online !== SubcardOnlineState.pullOut;
  return { ...output, name: record?.general.name ?? output.name, interfaceOnline: isPluggedIn ? OnOff.on : OnOff.off };
}
