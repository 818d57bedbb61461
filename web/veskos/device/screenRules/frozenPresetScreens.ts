import type { OnOff, ScreenType } from '../../foundation/enums/screen';

interface ScreenReference {
  screenIdObj: { id: number; type: ScreenType };
}

/** One device's share of a preset. */
interface SceneInfo {
  sn: string;
  /** The screens of the share. Devices list them either here or in `screenInfo`. */
  screens?: readonly ScreenReference[];
  screenInfo?: readonly ScreenReference[];
}

interface ListedScreen {
  deviceList: readonly { sn: string; screenInfo: ScreenReference & { freeze: OnOff } }[];
}

/** Whether a preset contains a frozen screen. A screen that is missing in `screens` counts as not frozen. */
export function isAnyPresetScreenFrozen(
  sceneInfoList: readonly SceneInfo[],
  screens: readonly ListedScreen[],
): boolean {
  const frozen = screens
    .flatMap(({ deviceList }) => deviceList)
    .flatMap(({ sn, screenInfo }) => (screenInfo.freeze ? toKey(sn, screenInfo) : []));
  return sceneInfoList.some(({ sn, screens, screenInfo }) =>
    [...(screens ?? []), ...(screenInfo ?? [])].some((screen) => frozen.includes(toKey(sn, screen))),
  );
}

const toKey = (sn: string, { screenIdObj }: ScreenReference) => `${sn} ${screenIdObj.type} ${screenIdObj.id}`;
