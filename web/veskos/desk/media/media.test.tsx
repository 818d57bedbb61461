/*
 * Checks how reports and answers of the service change the atoms that hold the desk's key states,
 * media servers and cues. Reports are put straight on the bus while the listener is drawn; the
 * tests of reading again start a live console, whose own state serves as the measure. The atoms
 * outlive a test and only the key states are reset, so a test has to set up the media lists that
 * it relies on.
 */
import '../../../../tests/support/drawnInProcess';
import { render } from '@testing-library/react';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { DEVICE_REPORT_CHANNEL, deviceReportBus } from '../../device/reports/reportBus';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { MediaServerType } from '../../foundation/enums/peripherals';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import { cueListAtom, keysStateAtom, mediaListAtom, selectedMediaAtom } from '../../foundation/stores/deskAtoms';
import type { MediaServerDetail } from '../../foundation/types/peripherals';
import { KeyStateMediaListener } from './KeyStateMediaListener';
import { readMediaAgain, sortByName } from './mediaLists';

/**
 * A report that is given a sn is that of a small console, and the listener ignores its keys.
 */
const report = (tag: Tag, protocolData: unknown, sn = '') =>
  deviceReportBus.emit(DEVICE_REPORT_CHANNEL, { tag, protocolHeader: { sn }, protocolData });

/**
 * Mocks the one flag that the listener reads. While it is true, key states are skipped, but media
 * servers are still noted.
 */
const run = (isOrdinary: boolean) =>
  vi.spyOn(ConfigManage.getInstance(), 'getExpandCfg').mockReturnValue({ IsNormalScreen: isOrdinary } as never);

afterEach(() => {
  vi.restoreAllMocks();
  keysStateAtom.set(undefined);
});

test('on a hardware console the states of its own keys gather, and two codes leave what was known', () => {
  const ordinary = run(true);
  render(<KeyStateMediaListener />);
  report(Tag.keysStateTag, [{ key: 1, state: 3 }]);
  expect(keysStateAtom.get()).toBeUndefined();

  // The listener asks for the flag at each report, so it need not be drawn again.
  ordinary.mockReturnValue({ IsNormalScreen: false } as never);
  report(Tag.keysStateTag, [{ key: 1, state: 502 }]);
  // State 0 does not overwrite the 502 that key 1 has, while key 2 is new and comes in with 3.
  report(Tag.keysStateTag, [
    { key: 1, state: 0 },
    { key: 2, state: 3 },
  ]);
  // Key 2 keeps its 3, because this 7 is signed and so belongs to another key with the same
  // number.
  report(Tag.keysStateTag, [{ key: 2, state: 7 }], 'mini');
  expect(keysStateAtom.get()).toEqual({ 1: { key: 1, state: 502 }, 2: { key: 2, state: 3 } });
});

test('a media server keeps its name and place when its cues change, and the selected one shows them', () => {
  run(true);
  const cue = (programIndex: number) => ({ programIndex });
  const server = (serverId: number, name: string): MediaServerDetail => ({
    serverId,
    name,
    ip: '192.168.0.41',
    state: OnOff.on,
    type: MediaServerType.media,
    version: '',
    programs: [],
  });
  mediaListAtom.set([server(1, 'B'), server(2, 'C')]);
  selectedMediaAtom.set(server(1, 'B'));
  render(<KeyStateMediaListener />);
  // The report brings no name, so 'B' has to come from the entry that is known already.
  report(Tag.mediaServerTag, [{ serverId: 1, programs: [cue(2), cue(1)] }]);
  // Server 3 is appended as unknown, and sorting by name then moves it to the front.
  report(Tag.mediaServerTag, [{ ...server(3, 'A'), programs: [cue(5)] }]);
  expect(mediaListAtom.get()).toMatchObject([{ name: 'A' }, { name: 'B', programs: [cue(2), cue(1)] }, { name: 'C' }]);
  // The shown cues are sorted, while the server's own list keeps the order 2, 1. Cue 5 is missing
  // here because server 3 is not selected.
  expect(cueListAtom.get()).toEqual([cue(1), cue(2)]);

  // A server that is first heard of through its cues is listed too, ahead of the named ones.
  report(Tag.mediaServerTag, [{ serverId: 4, programs: [cue(7)] }]);
  expect(mediaListAtom.get().map(({ serverId }) => serverId)).toEqual([4, 3, 1, 2]);
});

test('media servers stand in the order of the numbers in their names', () => {
  // Compared letter by letter, 'Server 10' would come before 'Server 2'.
  const named = ['Server 10', 'Server 2', 'Server 1'].map((name) => ({ name }));
  expect(sortByName(named).map(({ name }) => name)).toEqual(['Server 1', 'Server 2', 'Server 10']);
});

test('of programmes that are reported in quick succession, the last ones stay', () => {
  run(true);
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  vi.advanceTimersByTime(1000);
  cueListAtom.set([]);
  selectedMediaAtom.set({ serverId: 1 } as MediaServerDetail);
  render(<KeyStateMediaListener />);
  const [old, next] = [{ programIndex: 1 }, { programIndex: 2 }];
  // The third list equals the one that is shown, while [next] still waits. The listener has to
  // cancel the waiting call, or [next] would be written last.
  for (const programs of [[old], [next], [old]]) report(Tag.mediaServerTag, [{ serverId: 1, programs }]);
  vi.runAllTimers();
  expect(cueListAtom.get()).toEqual([old]);
});

test('reading the servers again also renews the programmes of the selected one', async () => {
  const { service } = await startLiveConsole();
  await readMediaAgain();
  const [server] = mediaListAtom.get();
  selectedMediaAtom.set(server);
  // Emptied by hand, so that only the second read can bring the cues back.
  cueListAtom.set([]);
  await readMediaAgain();
  const stored = service.state.mediaServers.find(({ serverId }) => serverId === server?.serverId);
  expect(stored?.programs.length).toBeGreaterThan(0);
  expect(cueListAtom.get()).toEqual(stored?.programs);
});

test('what a media server reports while the lists are read is not undone by the answer', async () => {
  run(true);
  const { service, answer } = await startLiveConsole();
  render(<KeyStateMediaListener />);
  await readMediaAgain();
  const [server] = mediaListAtom.get();
  if (!server) return expect.unreachable();
  selectedMediaAtom.set(server);
  const programs = server.programs.slice(0, 1);
  const changes = new Map<string, Partial<MediaServerDetail>>([
    ['GET vexhub/media/list-thumb', { name: 'Gala' }],
    ['GET vexhub/media/list-detail', { programs }],
  ]);
  // The first answer to each request tells what held until a moment ago.
  answer.mockImplementation(async (command) => {
    // Copied before the change is made, so the answer is out of date by the time it arrives.
    const reply = structuredClone(service.carryOut(command));
    const change = changes.get(command.name);
    // Deleting succeeds once for each name. A repeated request therefore gets the current state,
    // and other commands pass unchanged.
    if (!changes.delete(command.name)) return { reply };
    service.happen(({ state }) => {
      for (const one of state.mediaServers) if (one.serverId === server.serverId) Object.assign(one, change);
    });
    // The report overtakes the answer, which is returned only afterwards.
    report(Tag.mediaServerTag, [{ serverId: server.serverId, ...change }]);
    return { reply };
  });
  await readMediaAgain();
  expect(mediaListAtom.get().map(({ name }) => name)).toContain('Gala');
  expect(cueListAtom.get()).toEqual(programs);
});
