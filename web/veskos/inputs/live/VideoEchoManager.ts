// A device's preview streams play only while a view shows its sources: sixty decoders would choke the page.

import { FlvEchoPlayer } from '../../../kit/video/FlvEchoPlayer';
import { deviceManager } from '../../device/core/DeviceManager';
import { isVirtualDevice } from '../../device/project/projectMembers';
import { DeviceOnlineState } from '../../foundation/enums/device';
import { EchoStatus, OnOff } from '../../foundation/enums/screen';
import { logger } from '../../foundation/logging/logger';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { DeviceRecord } from '../../foundation/types/device';
import type { EchoEntry } from '../../foundation/types/echo';
import { liveStreamsAtom } from './livePictures';

/** A tile that is scrolled away and back finds its stream still playing. */
const LINGER_MS = 5000;
const DEFAULT_PORT = 8088;

interface DeviceEcho {
  viewerCount: number;
  streams: { entry: EchoEntry; player: FlvEchoPlayer }[];
  closeTimer?: ReturnType<typeof setTimeout>;
  stopWatching(): void;
}

const echoes = new Map<string, DeviceEcho>();

/** For a view, while it shows sources of the device. Gives the function that ends its interest. */
export function openEchoConnect(sn: string): () => void {
  const echo = echoes.get(sn) ?? watch(sn);
  clearTimeout(echo.closeTimer);
  if (echo.viewerCount++ === 0) playOffered(sn, echo);
  return () => {
    if (--echo.viewerCount > 0) return;
    echo.closeTimer = setTimeout(() => {
      echo.stopWatching();
      echoes.delete(sn);
      for (const { player } of echo.streams) player.destroy();
    }, LINGER_MS);
  };
}

/** A stream's address may be whole, a port with a path, or a path alone. */
export function getEchoUrlByIp(url: string, { ip, port, protocol }: Pick<DeviceRecord, 'ip' | 'port' | 'protocol'>) {
  if (/^wss?:\/\//.test(url)) return url;
  const portAndPath = url.includes(':') ? url.split(':').at(-1) : `${port || DEFAULT_PORT}${url}`;
  return `${protocol === 'https' ? 'wss' : 'ws'}://${ip}:${portAndPath}`;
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
  const isSwitchedOn = deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.sourceEchoSwitch) === OnOff.on;
  const isReachable = device?.online === DeviceOnlineState.online && !isVirtualDevice(sn);
  if (!isReachable || !isSwitchedOn || offer?.status !== EchoStatus.completed) return [];
  return offer.list.map((entry) => ({ entry, url: getEchoUrlByIp(entry.url, device) }));
}

/** A stream whose address stays goes on playing, whatever happens to its layout. */
function playOffered(sn: string, echo: DeviceEcho): void {
  const old = echo.streams;
  echo.streams = listOffered(sn).map(({ entry, url }) => ({
    entry,
    player: old.find(({ player }) => player.url === url)?.player ?? new FlvEchoPlayer(url, publish, logger),
  }));
  for (const { player } of old) if (!echo.streams.some((kept) => kept.player === player)) player.destroy();
  publish();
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
