import type { Setting } from '../../../kit/form/setting';
import { toast } from '../../../kit/toast/toast';
import { putScreenBaseGeneral } from '../../api/endpoints/screens';
import { section, whenDescribed } from '../../device/settings/section';
import { ScreenControlMode } from '../../foundation/enums/device';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { CurtainLayout } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import { logger } from '../../foundation/logging/logger';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import {
  readDeviceBaseInfo,
  readDeviceLayerList,
  readDeviceScreenList,
  readDeviceXml,
} from '../../foundation/stores/readDeviceSections';
import type { DeviceScreenInfo } from '../../foundation/types/screen';
import { type ScreenShare, screenFieldsSetting } from '../model/screenSetting';
import { readScreen } from '../stores/screenStore';
import { mayDisturb } from '../timing/mayInterrupt';

type LedSettings = Pick<DeviceScreenInfo, 'screenWorkMode' | 'lowDelayEnable' | 'layerLayout'>;

const MODES: readonly { value: ScreenControlMode; labelId: MessageId }[] = [
  { value: ScreenControlMode.VIDEO_CTRL, labelId: 'led-screen-video-ctrl' },
  { value: ScreenControlMode.INDEPENDENT_CTRL, labelId: 'led-screen-independent-ctrl' },
];

const setting = screenFieldsSetting(['screenWorkMode', 'lowDelayEnable', 'layerLayout'], {
  serves: 'screen',
  send([{ guid, screenWorkMode: mode, lowDelayEnable, layerLayout }], device) {
    const layout = layerLayout || CurtainLayout.layout_1x1;
    const screenName = readScreen(guid)?.name || undefined;
    return putScreenBaseGeneral({ guid, mode, lowDelayEnable, layout, screenName }, { ...device, screenGuid: guid });
  },
});

/** Whether the screen follows the frames of its source. A send-only controller does so with low latency. */
const isSynced = ({ lowDelayEnable, screenWorkMode }: LedSettings) =>
  Boolean(lowDelayEnable) && screenWorkMode === ScreenControlMode.INDEPENDENT_CTRL;

/** Names what the screen has on air. The device may have other screens, and layers that wait in a preview. */
function describeSource({ sn, guid }: ScreenShare): string {
  const layers = readDeviceLayerList(sn).filter(({ layerIdObj }) => layerIdObj.screenGuid === guid);
  const layer = layers.find(({ layerIdObj }) => layerIdObj.sceneType === RegionFlag.PGM) ?? layers[0];
  const { sourceType, sourceName = '' } = layer?.source?.general ?? {};
  return sourceType === LayerSourceType.internal ? formatMessage({ id: 'led-sync-internal-source' }) : sourceName;
}

const findShare = ({ sn, guid }: ScreenShare) => readDeviceScreenList(sn).find((share) => share.guid === guid);

/**
 * Asks before screens on air are driven in another way, once for all of a group. Tells the operator which source the
 * screen has been synced to, once the device has taken that.
 */
const tellingSetting: Setting<ScreenShare, LedSettings> = {
  ...setting,
  async set(things, change) {
    const screens = [...new Set(things.map(({ guid }) => guid))].flatMap((guid) => readScreen(guid) ?? []);
    if (!(await mayDisturb(screens, 'led-screen-settings'))) return false;
    const [first] = things;
    const wasSynced = first && isSynced(findShare(first) ?? first);
    const isTaken = await setting.set(things, change);
    const share = isTaken && !wasSynced && first && findShare(first);
    if (share && isSynced(share)) {
      toast.success(formatMessage({ id: 'led-screen-synced-to-source' }) + describeSource(first));
    }
    return isTaken;
  },
};

/** Finds what a device describes for this screen in the mode in which the device works. */
const findDeviceMode = ({ sn, type }: ScreenShare) =>
  readDeviceXml(sn)?.screen(type)?.find('DeviceModes.DeviceMode', readDeviceBaseInfo(sn)?.mode?.workMode);

const listWorkModes = (share: ScreenShare) =>
  (findDeviceMode(share)?.list('ScreenWorkModes.ScreenWorkMode') ?? []).filter((mode) => mode.supports());

function listLayouts(share: ScreenShare): number[] {
  const mode = listWorkModes(share).find((one) => one.number('Value') === share.screenWorkMode);
  return mode?.supports('LayerLayout') ? mode.numbers('LayerLayout.Enum') : [];
}

/** The devices whose description says nothing of the modes. Each is logged once. @owner page */
const undescribed = new Set<string>();

function offerModes(share: ScreenShare) {
  const offered = listWorkModes(share).map((mode) => mode.number('Value'));
  if (offered.length === 0 && !undescribed.has(share.sn)) {
    undescribed.add(share.sn);
    logger.error('screen xml 中未找到 ScreenWorkModes', { screenType: share.type });
  }
  return MODES.filter(({ value }) => offered.length === 0 || offered.includes(value));
}

/** Why a device has a fixed way of sending: its sender cards are in another capacity mode. */
export const findCapacityObstacle = (sn: string): MessageId | undefined =>
  readDeviceBaseInfo(sn)?.senderCapacityInfo?.capacity ? 'led-screen-capacity-fixed' : undefined;

/** Whether a device can send with low latency. Without that it says nothing of its latency either. */
const hasLowDelay = ({ sn, type }: ScreenShare) =>
  readDeviceXml(sn)?.screen(type)?.number('Features.LowDelayEnable.Support') !== 0;

/** Lists by how many frames the devices are late, each figure once. */
export const listProcessorLatencies = (shares: readonly ScreenShare[]): number[] => [
  ...new Set(shares.filter(hasLowDelay).flatMap(({ lowDelayInfo }) => lowDelayInfo?.processorLatency ?? [])),
];

/** How the device drives an LED screen. */
export const ledScreenSection = section<ScreenShare, LedSettings>({
  titleId: 'led-screen-settings',
  setting: tellingSetting,
  feature: whenDescribed,
  fields: [
    {
      kind: 'select',
      path: 'screenWorkMode',
      labelId: 'led-screen-output-mode',
      options: offerModes,
      isOffered: (_, share) => findDeviceMode(share)?.number('ScreenWorkModes.Support') !== 0,
    },
    {
      kind: 'select',
      path: 'layerLayout',
      labelId: 'led-screen-layer-layout',
      isOffered: (_, share) => listLayouts(share).length > 0,
      // The layouts are known by their numbers, and the first one is that of a single layer.
      options: (share) =>
        listLayouts(share).map((value) => ({ value, labelId: (value === 1 ? '1 × 1' : String(value)) as MessageId })),
    },
    {
      kind: 'switch',
      path: 'lowDelayEnable',
      labelId: 'low-latency',
      isOffered: (_, share) => hasLowDelay(share),
      findObstacle: (_, { sn }) => findCapacityObstacle(sn),
    },
  ],
});
