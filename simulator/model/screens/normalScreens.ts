import { CommandCategory } from '../../../web/veskos/foundation/enums/keyArea';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { ScreenType } from '../../../web/veskos/foundation/enums/screen';
import type { DeviceScreenInfo } from '../../../web/veskos/foundation/types/screen';
import { bindNewObject, type CreationKey } from '../desk/bindNewObject';
import { requireWritable } from '../deviceStatus';
import { listLayers } from '../layers/findLayers';
import { reportLayerList } from '../layers/layerReports';
import { refuse } from '../Refusal';
import type { DeviceState } from '../state';
import { type Step, snapshot } from '../transact';
import { blankScreen, combinationTypeOf } from './blankScreen';
import { findScreenByGuid, findSuperScreenOf, getOwnShares } from './lookups';
import { changeMembers, type MemberChange } from './membership';
import { requireFreeScreenName } from './screenNames';
import { reportMosaics, reportScreenList, toScreenRecord } from './screenRecords';
import { addShare, nextScreenId, removeShares } from './screenShares';
import { dropFromSuperScreens, reportSuperScreen } from './superScreens';

interface ScreenWish {
  snList: string[];
  name: string;
  type?: ScreenType;
  keyBinding?: CreationKey | null;
}

export function createScreen(step: Step, { snList, name, type = ScreenType.normal, keyBinding }: ScreenWish): void {
  if (type === ScreenType.superScreen) refuse('a super screen is made of screens');
  const devices = getDevicesOfOneProject(step, snList);
  const first = devices[0] ?? refuse('a screen needs a member');
  requireFreeScreenName(step.state, first, name);

  const screenId = nextScreenId(first);
  const guid = `${first.baseInfo.sn}-${screenId}`;
  const model = blankScreen({ screenId, guid, name, type, snList, createTime: step.machine.now() });
  if (keyBinding) model.keyPosition = [keyBinding.keyPosition];
  bindNewObject(step.state, CommandCategory.screen, guid, keyBinding);
  for (const device of devices) {
    const screen = addShare(device, model);
    step.report(device, DeviceReportTag.createNormalScreenTag, toScreenRecord(device, screen));
    reportMosaics(step, device, [screen]);
    reportScreenList(step, device);
    reportBackgrounds(step, device, screen);
  }
}

/** Changes on which devices a screen lies. It keeps its guid, also when the device that gave it leaves. */
export function changeScreenDevices(step: Step, guid: string, changes: MemberChange[]): void {
  const shares = getOwnShares(step.state, guid);
  const model = snapshot(shares[0]?.screen ?? refuse(`no screen ${guid}`));
  const snList = changeMembers(model.snList, changes);
  if (snList.join() === model.snList.join()) return;
  const isNew = (sn: string) => !model.snList.includes(sn);
  const ableList = shares.map(({ device }) => device.baseInfo.sn);
  getDevicesOfOneProject(step, [...ableList, ...snList.filter(isNew)]);

  // On a deletion report the console drops the whole screen. So this comes first, and the lists bring the rest back.
  for (const { device, screen } of shares.filter((share) => !snList.includes(share.device.baseInfo.sn))) {
    removeShares(step, device, [screen]);
    reportScreenList(step, device);
  }
  for (const device of snList.filter((sn) => isNew(sn) || ableList.includes(sn)).map(step.getDevice)) {
    const kept = findScreenByGuid(device, guid);
    const screen = kept ?? addShare(device, model);
    Object.assign(screen, { snList: [...snList], combinationType: combinationTypeOf(snList) });
    if (!kept) step.report(device, DeviceReportTag.createNormalScreenTag, toScreenRecord(device, screen));
    reportScreenList(step, device);
    if (!kept) reportBackgrounds(step, device, screen);
  }
  const superScreen = findSuperScreenOf(step.state, guid);
  if (superScreen) reportSuperScreen(step, superScreen);
}

export function deleteScreens(step: Step, guids: string[]): void {
  const shares = [...new Set(guids)].flatMap((guid) => getOwnShares(step.state, guid));
  for (const device of new Set(shares.map((share) => share.device))) {
    removeShares(
      step,
      device,
      shares.filter((share) => share.device === device).map(({ screen }) => screen),
    );
  }
  dropFromSuperScreens(step.state, guids);
}

function getDevicesOfOneProject({ getDevice }: Step, snList: string[]): DeviceState[] {
  const devices = snList.map((sn) => requireWritable(getDevice(sn)));
  const projects = new Set(devices.map(({ baseInfo }) => baseInfo.projectInfo.identify));
  return projects.size > 1 ? refuse('the devices of a screen must be in one project') : devices;
}

function reportBackgrounds(step: Step, device: DeviceState, { screenId }: DeviceScreenInfo): void {
  if (listLayers(device, screenId).length > 0) reportLayerList(step, device);
}
