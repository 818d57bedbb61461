/*
 * Sets the brightness of LED screens and sub-screens, and works out how far it can go. A name with
 * "&" means a sub-screen, which has no brightness record here, so it is dimmed through its
 * cabinets alone. A whole screen gets the value in its own record and also in its cabinets. Both
 * exported functions that take a step find the cabinets through selectDimmed, so they mean the
 * same ones.
 */
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import type { CabinetRecord } from '../../../web/veskos/foundation/types/cabinet';
import type { ScreenBrightness } from '../../../web/veskos/foundation/types/screenOutput';
import { idsOf, selectCabinets } from '../led/lookups';
import type { Step } from '../transact';
import { changeScreens } from './changeScreens';

/** The name of a sub-screen: the guid of its screen, "&" and its id. */
export const nameSubScreen = (guid: string, id: number) => `${guid}&${id}`;

const isPart = (name: string) => name.includes('&');

/** Gives screens and sub-screens this brightness, on all of their cabinets that can be reached. */
export function dimScreens(
  step: Step,
  names: readonly string[],
  brightness: ScreenBrightness,
  isReached: (cabinet: CabinetRecord) => boolean = () => true,
): void {
  const whole = names.filter((name) => !isPart(name));
  changeScreens(step, whole, (guid) => guid, {
    tag: DeviceReportTag.screenBrightnessTag,
    // Merges into the existing object, so fields that the new brightness lacks keep their values.
    write: ({ adjustment }) => Object.assign(adjustment.brightness, brightness),
    tell: ({ adjustment }) => adjustment.brightness,
  });
  for (const share of selectDimmed(step, names)) {
    // Unreached cabinets keep their old brightness and are left out of the report, although the
    // screen record above has already changed.
    const cabinets = share.cabinets.filter(isReached);
    if (cabinets.length === 0) continue;
    for (const { cabinetDisplayParam } of cabinets) Object.assign(cabinetDisplayParam.brightness, brightness);
    step.report(share.device, DeviceReportTag.cabinetBrightnessTag, { cabinetIDs: idsOf(cabinets), brightness });
  }
}

const selectDimmed = (step: Step, names: readonly string[]) =>
  selectCabinets(step, {
    guidList: names.filter((name) => !isPart(name)),
    list: selectSubScreens(step, names.filter(isPart)),
  });

/** How bright these screens can all be, as a share of full brightness. Overdrive adds what a correction has left. */
export function getBrightnessReach(step: Step, names: readonly string[]): number {
  const cabinets = selectDimmed(step, names).flatMap((share) => share.cabinets);
  // With overdrive on, a brightnessCorrPre of 600 against a peak of 800 gives 0.75. Without it a
  // cabinet counts as 1.
  const reaches = cabinets.map(({ cabinetDisplayParam: { peakBrightness, brightnessOverdrive: drive } }) =>
    drive.brightnessOverdrive ? drive.brightnessCorrPre / peakBrightness.value : 1,
  );
  // The weakest cabinet sets the limit: 1 and 0.75 give 0.75. Math.min of nothing is Infinity, so
  // names without cabinets give 1.
  return reaches.length > 0 ? Math.min(...reaches) : 1;
}

const selectSubScreens = ({ state }: Step, names: string[]) =>
  names.flatMap((name) => {
    // "abc&3" becomes the guid "abc" and the id 3. All devices are searched, and a name that
    // matches nowhere adds nothing.
    const [guid, id] = name.split('&');
    return Object.values(state.devices).flatMap(({ baseInfo: { sn }, subScreenList }) =>
      subScreenList
        .filter((one) => one.screenGuid === guid && one.id === Number(id))
        .map(({ cabinetInfo }) => ({ sn, cabinetIDs: idsOf(cabinetInfo), netportIDs: [], canvasIDs: [] })),
    );
  });
