import { expect, test, vi } from 'vitest';
import { startLivePage, untilLoaded } from '../../../../tests/support/livePage';
import { openProject } from '../../device/project/projectActions';
import { PlayerAction, PlayState } from '../../foundation/enums/player';
import { ReplyCode } from '../../foundation/enums/replyCodes';
import { createUDiskPlayerLookup, playFile, playNext, playPrev, type UDiskPlayer } from './uDiskPlayer';

vi.mock('../../foundation/logging/logger');

const { stopped, playing } = PlayState;
const [ROOM, PLAYER] = ['SIM30006M', 56];

const listFiles = (count: number) =>
  Array.from({ length: count }, (_, index) => ({ index, name: `${index}.mp4`, playState: stopped }));

test.each([
  { playState: stopped, activeIndex: -1, count: 3, next: 1, previous: 2 },
  { playState: stopped, activeIndex: -1, count: 1, next: 0, previous: 0 },
  { playState: stopped, activeIndex: -1, count: 0, next: undefined, previous: undefined },
  { playState: playing, activeIndex: 2, count: 3, next: 0, previous: 1 },
  { playState: playing, activeIndex: 0, count: 3, next: 1, previous: 2 },
  { playState: playing, activeIndex: -1, count: 3, next: 0, previous: 2 },
])('of $count files, after $activeIndex comes $next and before it $previous', (row) => {
  const { count, next, previous, ...state } = row;
  const act = vi.fn<UDiskPlayer['act']>();
  const player = { ...state, interfaceId: PLAYER, files: listFiles(count), act };
  playNext(player);
  playPrev(player);
  const steps = [
    { action: PlayerAction.playNext, index: next },
    { action: PlayerAction.playPrevious, index: previous },
  ].filter(({ index }) => index !== undefined);
  expect(act.mock.calls.map(([step]) => step)).toMatchObject(steps);
  expect(act).toHaveBeenCalledTimes(steps.length);
});

test('a file is shown at once, and the one before it again when the device refuses', async () => {
  const { service, toasts } = await startLivePage();
  openProject('PRJ3');
  await untilLoaded();
  const old = createUDiskPlayerLookup();
  const read = () => createUDiskPlayerLookup().getPlayerInfo(ROOM, PLAYER)?.currentFileInfo?.name;
  expect(old.getPlayerInfo(ROOM, PLAYER)).toEqual({ interfaceId: PLAYER });
  const [first, second] = listFiles(2);
  const play = (file = first) =>
    playFile(ROOM, {
      interfaceId: PLAYER,
      action: PlayerAction.playNext,
      file: file ?? expect.unreachable(),
      index: 0,
    });

  const accepted = play(second);
  expect(read()).toBe('1.mp4');
  await accepted;
  expect(
    service.state.devices[ROOM]?.interfaceList.find(({ interfaceId }) => interfaceId === PLAYER)?.fileList,
  ).toEqual([
    { index: 0, name: 'Welcome.mp4', playState: stopped },
    { index: 1, name: 'Sponsors.mp4', playState: playing },
    { index: 2, name: 'Goodbye.mp4', playState: stopped },
  ]);
  service.faults.add({ kind: 'refusal', endpoint: 'PUT interface/player', code: ReplyCode.badParameter, times: 1 });
  const refused = play(first);
  expect(read()).toBe('0.mp4');
  await refused;
  expect(read()).toBe('1.mp4');
  expect(toasts.join()).toContain('Machine room');
  expect(old.getPlayerInfo(ROOM, PLAYER)).toEqual({ interfaceId: PLAYER });
});
