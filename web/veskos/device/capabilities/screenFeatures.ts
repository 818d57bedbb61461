// Finds what a device offers for its screens. `read…` takes the description, and the others look it up.
import { DeviceWorkMode, ModelId } from '../../foundation/enums/device';
import { ScreenSortWay, ScreenType } from '../../foundation/enums/screen';
import type { LayerSourceType } from '../../foundation/enums/source';
import { logger } from '../../foundation/logging/logger';
import { readDeviceBaseInfo, readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { Description } from '../utils/xml/readers';

const SCREEN_TYPE_SHIFT = 8;

const loggedWarnings = new Set<string>(); // @owner page

/** Logs each warning only once. Views would otherwise repeat it whenever they are drawn. */
function warnOnce(text: string): void {
  if (!loggedWarnings.has(text)) logger.warn(text);
  loggedWarnings.add(text);
}

/**
 * Finds a feature of a screen type. Descriptions list features either inside the `Features` element of the type or
 * beside it.
 */
function findScreenFeature(description: Description, type: ScreenType, name: string) {
  const screen = description?.screen(type);
  return screen?.child(`Features.${name}`) ?? screen?.child(name);
}

/** Reads what layers on a screen of this type can show. */
export function readScreenSourceTypes(description: Description, type: ScreenType): LayerSourceType[] {
  const sourceList = findScreenFeature(description, type, 'SourceList');
  return sourceList?.supports() ? sourceList.numbers('Enum') : [];
}

/** Reads how many live backgrounds a screen of this type can have. Gives nothing where it can have none. */
export function readLiveBkgLimit(description: Description, type: ScreenType): number | undefined {
  const feature = findScreenFeature(description, type, 'LiveBKG');
  return feature?.supports() ? (feature.number('MaxCount') ?? 0) : undefined;
}

/** Whether a device has live backgrounds for any of its screens. */
export const offersLiveBkgs = (description: Description) =>
  [ScreenType.normal, ScreenType.LED].some((type) => readLiveBkgLimit(description, type) !== undefined);

/**
 * Gives the number by which a `SourceList` allows screens of this type to be shown as this kind of source. For a normal
 * screen this is the source type itself. For any other screen, the byte above contains the screen type.
 */
export const screenPgmSourceCode = (sourceType: LayerSourceType, screenType: ScreenType): number =>
  screenType === ScreenType.normal ? sourceType : (screenType << SCREEN_TYPE_SHIFT) | sourceType;

/** Whether a screen of the active type may show the programme or the preview of a screen of the source type. */
export const canScreenShowScreenSource = ({
  sn,
  activeScreenType,
  sourceScreenType,
  sourceType,
}: {
  sn: string;
  activeScreenType: ScreenType;
  sourceScreenType: ScreenType;
  sourceType: LayerSourceType;
}) =>
  readScreenSourceTypes(readDeviceXml(sn), activeScreenType).includes(
    screenPgmSourceCode(sourceType, sourceScreenType),
  );

export function readScreenFeatureSupport(
  description: Description,
  type: ScreenType,
  workMode: DeviceWorkMode | undefined,
) {
  const isOn = (name: string) => findScreenFeature(description, type, name)?.supports() ?? false;
  const mode = description?.screen(type)?.find('DeviceModes.DeviceMode', workMode);
  return {
    resourceDisplay: isOn('ResourceDisplay'),
    capture: workMode !== DeviceWorkMode.ByPass && isOn('Capture'),
    PGMEdit: mode?.supports('PGMEdit') ?? false,
    /** The `LayerTypeBit` of each kind of layer that such a screen has. */
    layerTypes: mode?.numbers('LayerTypes.LayerType') ?? [],
    sourceTypes: readScreenSourceTypes(description, type),
  };
}

export const getScreenFeatureSupport = (sn: string, type: ScreenType) =>
  readScreenFeatureSupport(readDeviceXml(sn), type, readDeviceBaseInfo(sn)?.mode?.workMode);

const DEFAULT_FTB_TIME_MS = 500;
const FTB_TIME_LIMITS_S = { min: 0, max: 10 };

/** Gives how long a fade to black may take on such screens, in seconds. Without a type these are the defaults. */
export function getFtbTimeRange(description: Description, type?: ScreenType) {
  const time = type === undefined ? undefined : findScreenFeature(description, type, 'FTB')?.child('Time');
  const inSeconds = (name: string) => {
    const valueMs = time?.number(name);
    return valueMs === undefined ? undefined : valueMs / 1000;
  };
  return {
    defaultValue: inSeconds('Value') ?? DEFAULT_FTB_TIME_MS / 1000,
    min: inSeconds('Min') ?? FTB_TIME_LIMITS_S.min,
    max: inSeconds('Max') ?? FTB_TIME_LIMITS_S.max,
  };
}

/** Whether the operator may delete screens of this type. Gives nothing when the type is not described. */
export function readCustomScreenDeleteSupport(description: Description, type: ScreenType): boolean | undefined {
  if (!description?.screen(type)) return undefined;
  const custom = findScreenFeature(description, type, 'Custom');
  return custom?.supports() ? custom.supports('Delete') : false;
}

/**
 * Whether the operator may try to delete screens of this type. Where the description says nothing, the device itself
 * will decide.
 */
export function isCustomScreenDeleteSupported(
  sn: string,
  type: ScreenType,
  description: Description = readDeviceXml(sn),
): boolean {
  const isSupported = readCustomScreenDeleteSupport(description, type);
  if (isSupported === undefined) warnOnce(`未找到设备 ${sn} 屏幕类型 ${type} 的XML配置`);
  return isSupported ?? true;
}

/** Reads in which order the device lists its screens. Gives nothing when the description does not mention screens. */
export function readScreenSortWay(description: Description, modelId: ModelId | undefined): ScreenSortWay | undefined {
  if (modelId === ModelId.Fyrn3) return ScreenSortWay.createTime;
  const screens = description?.feature()?.child('Features.Screen');
  if (!screens) {
    if (description) warnOnce(`未找到设备 ${description.id} 屏幕的XML配置`);
    return undefined;
  }
  const way = screens.supports('Sort') && screens.getData('Sort.Value');
  return way === ScreenSortWay.createTime || way === 'createTime' ? ScreenSortWay.createTime : ScreenSortWay.default;
}
