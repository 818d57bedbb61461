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

interface Share extends ScreenReference {
  freeze?: OnOff;
}

interface ListedScreen extends Share {
  sn?: string;
  deviceList?: readonly { sn: string; screenInfo?: Share }[];
}

/** Whether a preset contains a frozen screen. A screen that is missing in `screens` counts as not frozen. */
export function isAnyPresetScreenFrozen(
  sceneInfoList: readonly SceneInfo[],
  screens: readonly ListedScreen[],
): boolean {
  // A screen over several devices is listed under its first one, and a preset may name it by any of them.
  const frozen = screens
    .flatMap((screen) => [{ sn: screen.sn, screenInfo: screen }, ...(screen.deviceList ?? [])])
    .flatMap(({ sn, screenInfo }) => (screenInfo?.freeze ? toKey(sn, screenInfo) : []));
  return sceneInfoList.some(({ sn, screens, screenInfo }) =>
    [...(screens ?? []), ...(screenInfo ?? [])].some((screen) => frozen.includes(toKey(sn, screen))),
  );
}

const toKey = (sn: string | undefined, { screenIdObj }: ScreenReference) =>
  `${sn} ${screenIdObj.type} ${screenIdObj.id}`;
