import type { Body } from '../../../web/veskos/api/contract/index';
import type { SCREEN_LED_ENDPOINTS } from '../../../web/veskos/api/contract/screens/led';
import { DeviceBusinessState } from '../../../web/veskos/foundation/enums/device';
import { NetportBackupVerify } from '../../../web/veskos/foundation/enums/ports';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import type { DeviceScreenInfo } from '../../../web/veskos/foundation/types/screen';
import type { Handlers } from '../handler';
import { configureCabinets } from '../led/cabinetHandlers';
import { getCanvas, getNetPort, getWritable, shareOf } from '../led/lookups';
import { reportCabinetRects, settleTopology } from '../led/settleTopology';
import { refuse } from '../Refusal';
import type { DeviceState } from '../state';
import { snapshot } from '../transact';
import { toLowDelayInfo } from './blankScreen';
import { dimScreens, getBrightnessReach } from './dimScreens';
import { getOwnShares } from './lookups';
import { settleMosaics } from './mosaics';
import { renameScreen } from './screenNames';
import { reportScreens } from './screenRecords';

type PortBackupWish = Body<'PUT vexhub/screen/netport-backup'>;

const NO_PORT_BACKUP = { enableType: OnOff.off, verify: NetportBackupVerify.off };

export const ledScreenHandlers: Handlers<typeof SCREEN_LED_ENDPOINTS> = {
  'PUT screen/base/general'(step) {
    const { guid, screenName, ...wish } = step.body;
    for (const { device, screen } of getOwnShares(step.state, guid)) {
      if (screenName && screenName !== screen.name) renameScreen(step, guid, screenName);
      const {
        mode = screen.screenWorkMode,
        lowDelayEnable = screen.lowDelayEnable,
        layout = screen.layerLayout,
      } = wish;
      Object.assign(screen, { screenWorkMode: mode, lowDelayEnable, layerLayout: layout });
      if (screen.ledScreenBaseInfo) screen.ledScreenBaseInfo.mode = mode;
      if (screen.lowDelayInfo) screen.lowDelayInfo = toLowDelayInfo(lowDelayEnable);
      const { name, general, lowDelayInfo } = screen;
      step.report(device, DeviceReportTag.ledScreenGeneralTag, {
        guid,
        screenName: name,
        general,
        mode,
        lowDelayEnable,
        lowDelayInfo,
        layout,
      });
    }
  },

  'POST vexhub/screen/brightness'(step) {
    const { guidList, brightness: wish } = step.body;
    const { ratio, ratioScale, nit = 0 } = wish;
    if (ratio > ratioScale * getBrightnessReach(step, guidList)) refuse('the cabinets cannot be so bright');
    dimScreens(step, guidList, { ratio, ratioScale, nit });
  },

  'POST vexhub/screen/update-canvas'(step) {
    for (const { sn, canvasInfo } of step.body) {
      const device = getWritable(step, sn);
      const canvases = canvasInfo.map(({ canvasID, canvasSize, canvasPosition }) => {
        if (canvasSize.canvasWidth === 0 || canvasSize.canvasHeight === 0) refuse(`canvas ${canvasID} would be empty`);
        const canvas = getCanvas(device, canvasID);
        Object.assign(canvas.canvasSize, canvasSize);
        Object.assign(canvas.canvasPosition, canvasPosition);
        return canvas;
      });
      settleTopology(device);
      const screens = device.screenList.filter(({ screenId }) =>
        canvases.some((canvas) => canvas.screenId === screenId),
      );
      settleMosaics(step, { device, screens });
      reportCabinetRects(step, device, canvases);
    }
  },

  'PUT vexhub/screen/netport-backup'(step) {
    const { sn, list, dualCard, ...wish } = step.body;
    const device = getWritable(step, sn);
    if (dualCard?.enable) getWritable(step, dualCard.sn);
    if (dualCard) device.kept.dualCard = dualCard;
    const ledScreens = device.screenList.filter(({ ledScreenBaseInfo }) => ledScreenBaseInfo);
    if (list) pairUpPorts(device, ledScreens, list);
    const named = ledScreens.filter(({ screenId }) => screenId === wish.screenId);
    if (wish.screenId !== undefined)
      switchPortBackup(device, named[0] ?? refuse(`no LED screen ${wish.screenId}`), wish);
    const changed = list ? ledScreens : named;
    reportScreens(step, device, DeviceReportTag.netportBackupTag, changed, ({ netportBackup }) => netportBackup);
  },

  'PUT vexhub/screen/painter'(step) {
    const { guid, list, source } = step.body;
    const cabinets = getOwnShares(step.state, guid).flatMap(({ device }) => device.cabinetList);
    const { width, height, cabinetDisplayParam } =
      cabinets.find(({ cabinetID }) => cabinetID === source.cabinetID) ?? refuse(`no cabinet ${source.cabinetID}`);
    const format = snapshot({ width, height, cabinetDisplayParam });
    for (const { sn, cabinetIDs } of list) {
      configureCabinets(step, shareOf(step.getDevice(sn), cabinetIDs), DeviceBusinessState.isFormatBrush, format);
    }
  },
};

/** Sets which ports back each other up. The list is complete, and an empty one switches the backup off. */
function pairUpPorts(device: DeviceState, screens: DeviceScreenInfo[], list: DeviceState['netportBackupPairs']): void {
  const ids = list.flatMap(({ masterNetportId, backupNetportId }) => [masterNetportId, backupNetportId]);
  if (new Set(ids.map((id) => getNetPort(device, id))).size < ids.length) refuse('a net port is in two pairs');
  device.netportBackupPairs = list.map(({ masterNetportId, backupNetportId }) => ({
    masterNetportId,
    backupNetportId,
  }));
  for (const port of device.netPortList) {
    const standsBy = list.some(({ backupNetportId }) => backupNetportId === port.netportID);
    port.backupState = standsBy ? OnOff.on : OnOff.off;
  }
  for (const screen of screens) {
    screen.netportBackup = ids.length > 0 ? { ...screen.netportBackup, enableType: OnOff.on } : { ...NO_PORT_BACKUP };
  }
}

/** Switches the backup of ports on or off. The pairs stay, so that it can come on again as it was. */
function switchPortBackup(
  device: DeviceState,
  { netportBackup }: DeviceScreenInfo,
  wish: Pick<PortBackupWish, 'enableType' | 'verify'>,
): void {
  const { enableType = netportBackup.enableType, verify = netportBackup.verify } = wish;
  if ((enableType || verify) && device.netportBackupPairs.length === 0) refuse('no net port stands by for another one');
  Object.assign(netportBackup, { enableType, verify });
}
