/*
 * Tests how the companion and the multiviewer share the screen, with the desktop shell replaced by
 * a small imitation. Presses go through switchCompanion and switchMvr; the imitation keeps the
 * resulting flags, the half-screen state and the opening and closing of the window, and the tests
 * compare these. Configuration and split layout are shared by the whole module, so each test ends
 * by putting them back.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { unansweredReply } from '../../api/client/serviceReply';
import { OWN_DESK } from '../../api/contract/desk/addressees';
import * as station from '../../api/endpoints/stationRequests';
import { ConfigManage, cfg } from '../../foundation/config/runtimeConfig';
import { FuncCommandCode } from '../../foundation/enums/commands';
import { splitLayoutStore } from '../../foundation/stores/splitLayout';
import { closeMvrSplitLayout } from '../hardware/splitLayout';
import { followSettingWindow, switchCompanion, switchMvr } from './companionKey';

/** Notes what the shell is asked, and whether the main window has half of the screen, by the shell's own rules. */
const shell = { asked: [] as string[], isHalf: false, flags: {} as Record<string, boolean> };

// The shell object is emptied in place, because the bridge below and the tests hold on to the same
// one.
beforeEach(() => {
  Object.assign(shell, { asked: [], isHalf: false, flags: {} });
  const desktopBridge = {
    async openCompanion({ width }: { width?: number }) {
      shell.asked.push(`open ${width}`);
    },
    companionCloseWindow: () => void shell.asked.push('close'),
    async winOpenWindowState({ key, state }: { key: string; state: boolean }) {
      shell.flags[key] = state;
    },
    async winResize(isHalf: boolean) {
      // The size is frozen while either flag is set. So the screen must be halved before a flag
      // goes up, and a flag must come down before the screen can be given back.
      if (!shell.flags.mvr && !shell.flags.companion) shell.isHalf = isHalf;
    },
    getFullScreenState: async () => !shell.isHalf,
    msg: () => () => {},
  };
  const screen = { width: 1920 };
  vi.stubGlobal('window', {
    desktopBridge,
    screen,
    get innerWidth() {
      // A getter, so that the page's width follows isHalf at once: 1920 when full, 960 when
      // halved.
      return shell.isHalf ? screen.width / 2 : screen.width;
    },
  });
  onTestFinished(() => {
    vi.unstubAllGlobals();
    ConfigManage.getInstance().setConfig(cfg);
    splitLayoutStore.setState(splitLayoutStore.getInitialState(), true);
  });
});

test('on a larger console the companion has half of the screen, and gives it back to the multiviewer', () => {
  ConfigManage.getInstance().setConfig({ ...cfg, runtime: 'skeldapro' });
  // Reads the shell right after the press without waiting. That works because the imitation's
  // async functions contain no await and finish within the call.
  const press = (act: () => void) => {
    act();
    return [shell.isHalf, shell.flags.mvr, shell.flags.companion];
  };
  expect(press(() => switchCompanion(true))).toEqual([true, false, true]);
  expect(press(() => switchCompanion(false))).toEqual([false, false, false]);
  expect(press(switchMvr)).toEqual([true, true, false]);
  expect(press(() => switchCompanion(true))).toEqual([true, false, true]);
  expect(press(() => switchCompanion(true))).toEqual([true, false, true]);
  expect(press(() => switchCompanion(false))).toEqual([true, true, false]);
  expect(press(switchMvr)).toEqual([false, false, false]);
  expect(shell.asked).toEqual(['open 960', 'close', 'open 960', 'close']);
});

// Differs from the test before in companionSwitchOff: there the multiviewer returned when the
// companion closed, here the whole screen must be free afterwards.
test('the multiviewer that closes together with the companion does not come back when its window is gone', () => {
  ConfigManage.getInstance().setConfig({ ...cfg, runtime: 'skeldapro' });
  switchMvr();
  switchCompanion(true);
  closeMvrSplitLayout('test', { companionSwitchOff: true });
  switchCompanion(false);
  expect(shell).toMatchObject({ isHalf: false, flags: { mvr: false, companion: false } });
});

test('after a reload of the page the first press of the key closes the multiviewer that is still there', async () => {
  ConfigManage.getInstance().setConfig({ ...cfg, runtime: 'skeldapro' });
  // Only the page's store is reset while the shell keeps its flags and size, as a real reload
  // would leave them. The timeout lets the shell's answers arrive before the store is read.
  const reload = async () => {
    splitLayoutStore.setState(splitLayoutStore.getInitialState(), true);
    onTestFinished(followSettingWindow());
    await new Promise((resolve) => setTimeout(resolve));
    return splitLayoutStore.getState().source.mvr;
  };
  expect(await reload()).toBe(false);
  switchMvr();
  expect(await reload()).toBe(true);
  switchMvr();
  expect(shell).toMatchObject({ isHalf: false, flags: { mvr: false, companion: false } });
});

test('the desk is told when something else than its key has closed the companion, and again without an answer', async () => {
  ConfigManage.getInstance().setConfig({ ...cfg, runtime: 'skeldapro' });
  // Each message to the desk stays without an answer, which is what brings about the second
  // attempt.
  const tellDesk = vi.spyOn(station, 'sendKeyCommand').mockResolvedValue(unansweredReply() as never);
  const told = [{ index: 0, command: FuncCommandCode.companionSwitchOff }, OWN_DESK];
  const settle = () => new Promise((resolve) => setTimeout(resolve));
  switchCompanion(true);
  switchCompanion(false);
  expect(tellDesk).not.toHaveBeenCalled();
  switchCompanion(true);
  switchMvr();
  await settle();
  // Switching the companion off by its own key sent nothing; closing it through the multiviewer's
  // key gives one message and one repeat.
  expect(tellDesk.mock.calls).toEqual([told, told]);
  // The key that lights again meanwhile is not put out.
  switchCompanion(true);
  // The companion is on again before the pending work settles, so this closing gets no repeat. Two
  // earlier messages and this one make three.
  switchMvr();
  switchMvr();
  switchCompanion(true);
  await settle();
  expect(tellDesk).toHaveBeenCalledTimes(3);
});

// Runs with the default configuration. The window is opened without a width, and the flags stay
// empty because the shell is never told of a split.
test('elsewhere the companion has a window of its own, and there is no place for the multiviewer', () => {
  switchCompanion(true);
  switchMvr();
  switchCompanion(false);
  expect(shell).toEqual({ asked: ['open undefined', 'close'], isHalf: false, flags: {} });
});
