import { useDeviceListStore } from '../../api/stores/deviceListStore';
import {
  type AggregatedPreset,
  isLoadable,
  listPresetScreenGuids,
  type SceneInfo,
} from '../../device/presets/presetList';
import { loadsToPreview } from '../../device/presets/presetRequests';
import { isAnyPresetScreenFrozen } from '../../device/screenRules/frozenPresetScreens';
import { describeDeviceObstacle } from '../../device/settings/deviceRules';
import { DeviceOnlineState, DeviceType } from '../../foundation/enums/device';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { PresetLoadType } from '../../foundation/enums/presets';
import { ScreenLoadingType } from '../../foundation/enums/screen';
import { colon } from '../../foundation/messages/colon';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo, readDeviceDataLoadList } from '../../foundation/stores/readDeviceSections';
import type { DeviceRecord } from '../../foundation/types/device';
import { useEditorStore } from '../../layers/layerEditorStore';
import { findRunning, isHeldAs, say } from '../switching/switchObstacles';
import { canFollow, findScreens } from '../switching/switchTargets';
import { namesOf } from '../switching/tellOperator';
import { listLoads, type WantedPreset } from './PresetLoad';

/** The region into which presets are loaded. The operator's choice counts only in a project that has a preview. */
export const getLoadTarget = (devices: readonly DeviceRecord[], loadToState: RegionFlag) =>
  devices.some(loadsToPreview) ? loadToState : RegionFlag.PGM;

/** Gives the region into which a press loads a preset now. */
export const readLoadTarget = () =>
  getLoadTarget(useDeviceListStore.getState().deviceList, useEditorStore.getState().loadToState);

export const chooseLoadTarget = (loadToState: RegionFlag) => useEditorStore.setState({ loadToState });

/** Why a press on these shares would load nothing, in the operator's words. All else the devices judge. */
export function findLoadObstacle(shares: readonly SceneInfo[], region: RegionFlag): string | undefined {
  const { screenListModel } = useEditorStore.getState();
  const guids = listPresetScreenGuids(shares);
  // Other devices load presets while they are frozen, and one that is away may not know that it was released.
  const onSwitchers = shares.filter(({ sn }) => canFollow(sn) && readDeviceBaseInfo(sn)?.type === DeviceType.switch);
  const isFrozen = region === RegionFlag.PGM && isAnyPresetScreenFrozen(onSwitchers, screenListModel);
  return (
    say('preset-screens-gone', shares.length === 0) ??
    say('screen-tbar-tips', isHeldAs(guids, ScreenLoadingType.tbar)) ??
    findRunning(ScreenLoadingType.take, guids) ??
    say('preset-load-fail-screenFrz', isFrozen) ??
    describeDeviceObstacle('switch', ...shares.map(({ sn }) => sn)) ??
    sayOfDevice(shares, 'preset-load-no-preview', (device) => region === RegionFlag.PVW && !loadsToPreview(device))
  );
}

export const toWanted = (serial: number, shares: readonly SceneInfo[], region: RegionFlag): WantedPreset => ({
  serial,
  region,
  guids: listPresetScreenGuids(shares),
  isRelative: shares.some(({ loadType }) => loadType === PresetLoadType.relative),
});

/**
 * Whether the newer load takes the place of the older one, as when the operator leafs through the presets. One that
 * leaves out a screen of the older, or adds its layers to the older look, comes after it instead.
 */
export const takesPlaceOf = (newer: WantedPreset, older: WantedPreset): boolean =>
  newer.region === older.region &&
  (newer.serial === older.serial || (!newer.isRelative && older.guids.every((guid) => newer.guids.includes(guid))));

/**
 * Why a load cannot wait for those under way. Into the programme it follows one, but not where that brings its own look on
 * air, and it is never the third.
 */
export function findQueueObstacle({ region, guids }: Pick<WantedPreset, 'region' | 'guids'>): string | undefined {
  const loads = listLoads();
  const isBehindAir = loads.some(
    ({ wanted }) => wanted.region === RegionFlag.PGM && wanted.guids.some((guid) => guids.includes(guid)),
  );
  return say('presets-apply-loading', region === RegionFlag.PGM && (isBehindAir || loads.length > 1));
}

/** Why no preset at all can be loaded now. Nothing as long as one of them can. */
export function findListObstacle(presets: readonly AggregatedPreset[], region: RegionFlag): string | undefined {
  let first: string | undefined;
  for (const { sceneInfoList } of presets) {
    const shares = sceneInfoList.filter(isLoadable);
    const obstacle =
      findLoadObstacle(shares, region) ?? findQueueObstacle({ region, guids: listPresetScreenGuids(shares) });
    if (!obstacle) return undefined;
    first ??= obstacle;
  }
  return first;
}

/**
 * Names the devices of the preset's screens for which it has nothing. They would keep their old part of the picture.
 * Gives nothing when the preset is whole.
 */
export function describeLackingDevices(shares: readonly SceneInfo[]): string | undefined {
  const holds = (sn: string, guid: string) =>
    shares.some((share) => share.sn === sn && share.screens.some((screen) => screen.guid === guid));
  const lacking = findScreens(listPresetScreenGuids(shares)).flatMap(({ guid, deviceList }) =>
    deviceList.flatMap(({ sn }) => (holds(sn, guid) ? [] : sn)),
  );
  const isOffline = (sn: string) => readDeviceBaseInfo(sn)?.online === DeviceOnlineState.offline;
  const isRead = (sn: string) => readDeviceDataLoadList(sn).includes(DeviceStoreKey.presetList);
  // An offline or unread device may well have its share, so that is said instead.
  const reasons = [
    ['del-current-device-msg', lacking.filter(isOffline)],
    ['preset-list-unknown', lacking.filter((sn) => !isRead(sn))],
    ['preset-lacks-device', lacking],
  ] as const;
  const [id, snList] = reasons.find(([, sns]) => sns.length > 0) ?? [];
  return id && `${namesOf([...new Set(snList)])}${colon()}${formatMessage({ id })}`;
}

function sayOfDevice(shares: readonly SceneInfo[], id: MessageId, holds: (device: DeviceRecord) => boolean) {
  const device = shares.flatMap(({ sn }) => readDeviceBaseInfo(sn) ?? []).find(holds);
  return device && `${device.deviceName}${colon()}${formatMessage({ id })}`;
}
