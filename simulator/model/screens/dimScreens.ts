import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import type { CabinetRecord } from '../../../web/veskos/foundation/types/cabinet';
import type { ScreenBrightness } from '../../../web/veskos/foundation/types/screenOutput';
import { idsOf, selectCabinets } from '../led/lookups';
import type { Step } from '../transact';
import { changeScreens } from './changeScreens';

/** A sub-screen is named by the guid of its screen, "&" and its id. */
export const nameSubScreen = (guid: string, id: number) => `${guid}&${id}`;

/** Gives screens and sub-screens this brightness, on those of their cabinets that are reached. */
export function dimScreens(
  step: Step,
  names: readonly string[],
  brightness: ScreenBrightness,
  isReached: (cabinet: CabinetRecord) => boolean = () => true,
): void {
  const parts = names.filter((name) => name.includes('&'));
  const whole = names.filter((name) => !parts.includes(name));
  changeScreens(step, whole, (guid) => guid, {
    tag: DeviceReportTag.screenBrightnessTag,
    write: ({ adjustment }) => Object.assign(adjustment.brightness, brightness),
    tell: ({ adjustment }) => adjustment.brightness,
  });
  for (const share of selectCabinets(step, { guidList: whole, list: selectSubScreens(step, parts) })) {
    const cabinets = share.cabinets.filter(isReached);
    if (cabinets.length === 0) continue;
    for (const { cabinetDisplayParam } of cabinets) Object.assign(cabinetDisplayParam.brightness, brightness);
    step.report(share.device, DeviceReportTag.cabinetBrightnessTag, { cabinetIDs: idsOf(cabinets), brightness });
  }
}

const selectSubScreens = ({ state }: Step, names: string[]) =>
  names.flatMap((name) => {
    const [guid, id] = name.split('&');
    return Object.values(state.devices).flatMap(({ baseInfo: { sn }, subScreenList }) =>
      subScreenList
        .filter((one) => one.screenGuid === guid && one.id === Number(id))
        .map(({ cabinetInfo }) => ({ sn, cabinetIDs: idsOf(cabinetInfo), netportIDs: [], canvasIDs: [] })),
    );
  });
