/*
 * Handles the commands that act on existing screens: holding the picture, transitions, selection,
 * preview, resources and sound. Commands under vexhub name screens by guid and reach their shares
 * on several devices, mostly through changeScreens or getWritableShares. The others work on the
 * one device of the step and name screens by screenId. Writing comes before reporting, because a
 * report is built by reading the changed screen.
 */
import type { SCREEN_COMMAND_ENDPOINTS } from '../../../web/veskos/api/contract/screens/commands';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import type { DeviceScreenInfo } from '../../../web/veskos/foundation/types/screen';
import { reportBaseInfo, requireOnline } from '../deviceStatus';
import { evenWhileBusy, type Handlers } from '../handler';
import { getScreenResources } from '../layers/assessLayers';
import { reportScreenResources } from '../layers/layerReports';
import type { Step } from '../transact';
import { changeScreens, type ScreenSetting } from './changeScreens';
import { getScreen, getShares, getWritableShares } from './lookups';
import { reportScreens } from './screenRecords';
import { cut, moveTbars, take } from './transitions';

/**
 * A setting that is on or off and excludes another one. switchHold uses isOn to find the screens
 * on which the other has to end.
 */
type Hold = ScreenSetting<OnOff> & { isOn(screen: DeviceScreenInfo): boolean };

const FREEZE: Hold = {
  tag: DeviceReportTag.screenFreezeTag,
  isOn: ({ freeze }) => freeze === OnOff.on,
  write: (screen, freeze) => Object.assign(screen, { freeze }),
  tell: ({ freeze }) => ({ freeze }),
};

/**
 * The flag sits inside ftb, so write changes that object in place and tell reports it whole,
 * whereas freeze is a plain field of the screen.
 */
const BLACK_OUT: Hold = {
  tag: DeviceReportTag.screenFtbTag,
  isOn: ({ ftb }) => ftb.enable === OnOff.on,
  write: ({ ftb }, enable) => Object.assign(ftb, { enable }),
  tell: ({ ftb }) => ({ ftb }),
};

/**
 * The key by which changeScreens matches an entry of the body to the screens it names.
 */
const byScreenGuid = ({ screenGuid }: { screenGuid: string }) => screenGuid;

export const commandHandlers: Handlers<typeof SCREEN_COMMAND_ENDPOINTS> = {
  'POST vexhub/screen/pgm-edit': (step) =>
    changeScreens(step, step.body, byScreenGuid, {
      tag: DeviceReportTag.screenPgmEditTag,
      snList: step.body[0]?.snList,
      write: (screen, { pgmEdit }) => Object.assign(screen, { pgmEdit }),
      tell: ({ pgmEdit }) => ({ pgmEdit }),
    }),
  'POST vexhub/screen/freeze': (step) => switchHold(step, step.body, step.body.freeze, FREEZE, BLACK_OUT),
  'POST vexhub/screen/ftb': (step) => switchHold(step, step.body, step.body.ftb.enable, BLACK_OUT, FREEZE),

  'POST vexhub/screen/cut': (step) => cut(step, step.body),
  'POST vexhub/screen/take': (step) => take(step, step.body),
  'POST vexhub/screen/tbar': (step) => moveTbars(step, step.body),
  'GET vexhub/screen/tbar': ({ state, query }) => ({
    list: getShares(state, query.screenGuids).map(({ device, screens }) => ({
      sn: device.baseInfo.sn,
      tBarInfos: screens.map(({ guid, tbar }) => ({ screenGuid: guid, percent: tbar.percent })),
    })),
  }),
  'PUT screen/global/swap'(step) {
    step.device.swapData.enable = step.body.enable;
    reportBaseInfo(step, step.device);
  },
  'GET screen/global/switch-effect': ({ device }) => device.switchEffectInfo,
  'PUT screen/global/switch-effect'({ device, body: { type, time } }) {
    // Takes over just these two fields of the body. storePreset falls back on this effect when a
    // preset is saved without one of its own.
    device.switchEffectInfo = { type, time };
  },

  'PUT screen/select'(step) {
    // Screens are looked up on this device alone. They are collected so that one report can cover
    // them all.
    const screens = step.body.map(({ screenId, select }) =>
      Object.assign(getScreen(step.device, screenId), { select }),
    );
    reportScreens(step, step.device, DeviceReportTag.screenSelectTag, screens, ({ select }) => ({ select }));
  },
  'PUT screen/selected/preview'({ body, device }) {
    // The body calls the value select, as in the command above, but here it sets preview and
    // leaves the selection alone.
    for (const { screenId, select } of body) getScreen(device, screenId).preview = select;
  },

  'PUT screen/resource-layer': evenWhileBusy(({ body, device }) =>
    body.map(({ screenId }) => getScreenResources(device, getScreen(device, screenId))),
  ),
  'POST vexhub/screen/resource-layer'(step) {
    for (const { device } of getShares(step.state, step.body.screenGuidList))
      reportScreenResources(step, requireOnline(device));
  },

  'POST vexhub/screen/audio': (step) =>
    changeScreens(step, step.body, byScreenGuid, {
      tag: DeviceReportTag.screenAudioTag,
      write: (screen, { audio }) => Object.assign(screen, { audio }),
      tell: ({ audio }) => ({ audio }),
    }),
};

/** Freezes screens or makes them black, or ends it. A screen is never both, so one switches the other off. */
function switchHold(
  step: Step,
  { screenGuidList, snList }: { screenGuidList: string[]; snList?: string[] },
  ...[value, hold, rival]: [OnOff, Hold, Hold]
): void {
  for (const { device, screens } of getWritableShares(step.state, screenGuidList, snList)) {
    // Must be collected before rival.write clears the flag, or the filter would find nothing.
    // Switching a hold off releases no rival. If screen A is frozen and B is not, blacking out
    // both gives [A]: the ftb report then covers A and B, and the freeze report A alone.
    const released = value === OnOff.on ? screens.filter(rival.isOn) : [];
    for (const screen of screens) hold.write(screen, value, device);
    for (const screen of released) rival.write(screen, OnOff.off, device);
    reportScreens(step, device, hold.tag, screens, hold.tell);
    reportScreens(step, device, rival.tag, released, rival.tell);
  }
}
