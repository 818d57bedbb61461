// The player of an input that shows the files of a USB drive.
import { putInterfacePlayer } from '../../api/endpoints/interfaceSources';
import { deviceManager } from '../../device/core/DeviceManager';
import { putItems } from '../../device/reports/listChanges';
import { valueSetting } from '../../device/settings/valueSetting';
import { PlayerAction, PlayState } from '../../foundation/enums/player';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { PlayerEntry, PlayerFile } from '../../foundation/types/interface';

export interface UDiskPlayer {
  interfaceId: number;
  playState: PlayState;
  /** The place of the file that plays. It has no meaning while the player is stopped. */
  activeIndex: number;
  files: readonly PlayerFile[];
  act(step: PlayerStep): void;
}

export interface PlayerStep {
  interfaceId: number;
  action: PlayerAction;
  file: PlayerFile;
  index: number;
}

/**
 * Plays the next file, and after the last one the first. A stopped player has its first file ready, so the next one is
 * the second.
 */
export function playNext(player: UDiskPlayer): void {
  const { playState, activeIndex } = player;
  step(player, PlayerAction.playNext, (playState === PlayState.stopped ? 0 : activeIndex) + 1);
}

/** Plays the file before, and before the first one the last. A file that is in the list no more counts as the first. */
export function playPrev(player: UDiskPlayer): void {
  const { playState, activeIndex } = player;
  step(player, PlayerAction.playPrevious, (playState === PlayState.stopped ? 0 : Math.max(activeIndex, 0)) - 1);
}

function step({ interfaceId, files, act }: UDiskPlayer, action: PlayerAction, wanted: number): void {
  const index = (wanted + files.length) % files.length;
  const file = files[index];
  if (file) act({ interfaceId, action, file, index });
}

/** Finds the players of devices by their input. A lookup keeps what it has read, so each drawing needs a new one. */
export function createUDiskPlayerLookup() {
  const playerMap = new Map<string, ReadonlyMap<number, PlayerEntry>>();

  function getPlayerMapBySn(sn: string): ReadonlyMap<number, PlayerEntry> {
    const known = playerMap.get(sn);
    if (known) return known;
    const list = deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.uDiskPlayerData)?.list ?? [];
    const players = new Map(list.map((entry) => [entry.interfaceId, entry]));
    playerMap.set(sn, players);
    return players;
  }
  const getPlayerInfo = (sn: string, interfaceId: number) => getPlayerMapBySn(sn).get(interfaceId);
  return { playerMap, getPlayerInfo, getPlayerMapBySn };
}

interface Playing {
  currentFileInfo: PlayerFile | undefined;
  /** What the player is to do, in a change. */
  action?: PlayerAction;
}

const changePlaying = valueSetting<Playing>({
  source: DeviceStoreKey.uDiskPlayerData,
  tag: DeviceReportTag.interfaceFileStateTag,
  isSentAlone: true,
  actsAnew: true,
  read: ({ sn, id }) => ({ currentFileInfo: createUDiskPlayerLookup().getPlayerInfo(sn, id)?.currentFileInfo }),
  draw(edits) {
    for (const { sn, id, value } of edits) {
      const player = { interfaceId: id, currentFileInfo: value.currentFileInfo };
      deviceManager.changeDeviceSection(sn, DeviceStoreKey.uDiskPlayerData, (old) => ({
        list: putItems(old?.list ?? [], 'interfaceId', [player]),
      }));
    }
  },
  send([{ id, value }], device) {
    const { currentFileInfo, action = PlayerAction.playNext } = value;
    return putInterfacePlayer({ interfaceId: id, action, index: currentFileInfo?.index ?? 0 }, device);
  },
});

/** Shows the file at once, and the old one again when the device refuses. */
export const playFile = (sn: string, { interfaceId, action, file }: PlayerStep) =>
  changePlaying([{ sn, id: interfaceId }], () => ({
    action,
    currentFileInfo: { ...file, playState: PlayState.playing },
  }));
