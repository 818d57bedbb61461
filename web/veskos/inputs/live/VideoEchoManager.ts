// A device's preview streams play only while a view shows its sources: sixty decoders would choke the page.

import { isEqual } from '../../../common/isEqual';
import { FlvEchoPlayer } from '../../../kit/video/FlvEchoPlayer';
import { findPictureOrigin } from '../../device/connectors/pictureOrigin';
import { deviceManager } from '../../device/core/DeviceManager';
import { getEchoUrlByIp } from '../../device/echo/echoUrl';
import { findWindowInStream } from '../../device/echo/echoWindow';
import { isVirtualDevice } from '../../device/project/projectMembers';
import { DeviceOnlineState } from '../../foundation/enums/device';
import { EchoStatus, OnOff } from '../../foundation/enums/screen';
import { logger } from '../../foundation/logging/logger';
import type { MessageId } from '../../foundation/messages/lookup';
import { createAtom } from '../../foundation/stores/atom';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { getCurrentProjectId } from '../../foundation/stores/readDeviceSections';
import type { EchoEntry } from '../../foundation/types/echo';
import type { SourceReference } from '../../foundation/types/layer';
import { stopAll } from '../../foundation/utils/stopAll';
import { followDeviceEchoSwitches, getProjectEchoSwitch, projectEchoAtom } from './echoSwitches';
import { liveStreamsAtom } from './livePictures';

/**
 * For so long a stream plays on when no view shows it, so that a tile which is scrolled away and back finds it still
 * playing.
 */
const LINGER_MS = 5000;

interface DeviceEcho {
  viewerCount: number;
  streams: { entry: EchoEntry; player: FlvEchoPlayer }[];
  closeTimer?: ReturnType<typeof setTimeout>;
  stopWatching(): void;
}

const echoes = new Map<string, DeviceEcho>(); // @owner view

/** Why the devices whose sources are shown send no pictures, by serial number. @owner view */
export const echoObstaclesAtom = createAtom<Readonly<Record<string, MessageId | undefined>>>('echo-obstacles', {});

/** Lets preview streams follow the operator's switches. Gives the function that ends it. */
export const startVideoEchoes = () =>
  stopAll(
    followDeviceEchoSwitches(),
    projectEchoAtom.subscribe(() => echoes.forEach((echo, sn) => void playOffered(sn, echo))),
  );

/**
 * Has the preview streams of a device play while a view shows its sources. Gives the function that ends the view's
 * interest.
 */
export function openEchoConnect(sn: string): () => void {
  const echo = echoes.get(sn) ?? watch(sn);
  clearTimeout(echo.closeTimer);
  if (echo.viewerCount++ === 0) playOffered(sn, echo);
  return () => {
    if (--echo.viewerCount > 0) return;
    echo.closeTimer = setTimeout(() => {
      logger.info('video-echo:: EchoManager 销毁设备回显连接', { sn });
      echo.stopWatching();
      echoes.delete(sn);
      for (const { player } of echo.streams) player.destroy();
    }, LINGER_MS);
  };
}

/** Says why a source has no live picture, once `findLivePicture` has given none. */
export function findPictureObstacle(sn: string, source: SourceReference): MessageId {
  const origin = findPictureOrigin(sn, source);
  const obstacle = findEchoObstacle(origin.sn);
  if (obstacle) return obstacle;
  const offer = deviceManager.getDeviceStoreByKey(origin.sn, DeviceStoreKey.echoStatusData);
  const isOffered = offer?.list.some(({ echoLayout }) => findWindowInStream(echoLayout, origin.source));
  return isOffered ? 'live-picture-late' : 'live-picture-none';
}

/** Says why a device sends no pictures now. */
export function findEchoObstacle(sn: string): MessageId | undefined {
  if (deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.baseInfo)?.online !== DeviceOnlineState.online) {
    return 'offline';
  }
  if (isVirtualDevice(sn)) return 'device-badge-virtual';
  const ownSwitch = deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.sourceEchoSwitch);
  if ([getProjectEchoSwitch(getCurrentProjectId()), ownSwitch].includes(OnOff.off)) return 'input-echo-closed';
  const offer = deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.echoStatusData);
  return offer?.status === EchoStatus.completed ? undefined : 'live-picture-none';
}

function watch(sn: string): DeviceEcho {
  const stopWatching = deviceManager.watchDevice(sn, () => playOffered(sn, echo));
  const echo: DeviceEcho = { viewerCount: 0, streams: [], stopWatching };
  echoes.set(sn, echo);
  return echo;
}

function listOffered(sn: string): { entry: EchoEntry; url: string }[] {
  const device = deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.baseInfo);
  const offer = deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.echoStatusData);
  if (!device || !offer || findEchoObstacle(sn)) return [];
  return offer.list.flatMap((entry) => {
    const url = getEchoUrlByIp(entry.url, device);
    return url ? { entry, url } : [];
  });
}

/**
 * Plays the streams that a device offers now. One whose address stays goes on playing, whatever happens to its layout.
 */
function playOffered(sn: string, echo: DeviceEcho): void {
  noteObstacle(sn, findEchoObstacle(sn));
  const old = echo.streams;
  echo.streams = listOffered(sn).map(({ entry, url }) => ({
    entry,
    player:
      old.find(({ player }) => player.url === url)?.player ?? new FlvEchoPlayer(url, publish, logger, entry.index),
  }));
  const gone = old.filter(({ player }) => !echo.streams.some((kept) => kept.player === player));
  for (const { player } of gone) player.destroy();
  if (echo.streams.length > 0) {
    logLayout(old, echo.streams);
    if (gone.length > 0) logger.info('video-echo:: 回显 URL 变化，销毁并重建播放器', { sn });
  }
  publish();
}

function logLayout(old: DeviceEcho['streams'], streams: DeviceEcho['streams']): void {
  const [before, now] = [old, streams].map((some) => some.map(({ entry }) => entry.echoLayout));
  if (old.length === 0) logger.info('video-echo:: VideoPlayService回显初始化， ', now);
  else if (!isEqual(before, now)) logger.info('video-echo:: 回显布局更新 ', now);
}

function noteObstacle(sn: string, obstacle: MessageId | undefined): void {
  const known = echoObstaclesAtom.get();
  if (sn in known && known[sn] === obstacle) return;
  const echoSwitch = deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.sourceEchoSwitch) ?? OnOff.on;
  logger.info('video-echo 设备回显开关状态', { sn, echoSwitch });
  logger.info('video-echo设备拉流状态::', { sn, obstacle });
  echoObstaclesAtom.set({ ...known, [sn]: obstacle });
}

function publish(): void {
  const old = liveStreamsAtom.get();
  const live = [...echoes].flatMap(([sn, { streams }]) =>
    streams.flatMap(({ entry, player: { liveVideo } }) =>
      liveVideo ? { sn, video: liveVideo, layout: entry.echoLayout } : [],
    ),
  );
  const isSame = live.every(({ video, layout }, at) => old[at]?.video === video && old[at].layout === layout);
  if (!isSame || live.length !== old.length) liveStreamsAtom.set(live);
}
