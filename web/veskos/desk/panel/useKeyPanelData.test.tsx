/*
 * Checks the hook for the preset keys against a simulated console: where it places the areas, how
 * reported states change the keys, and which of two overlapping reads counts. The hook reads
 * nothing when it is mounted, so each test calls getActivedConfigDetail itself. The states of the
 * keys lie in an atom outside the component, so they outlive it and must be cleared after each
 * test.
 */
import '../../../../tests/support/drawnInProcess';
import { act, cleanup, renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../tests/support/liveConsole';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { ConsoleType } from '../../foundation/enums/deskConfig';
import { KeyLight, KeyStateCode } from '../../foundation/enums/deskKeys';
import { CommandCategory } from '../../foundation/enums/keyArea';
import { LocaleContext } from '../../foundation/instances/localeContext';
import { LocaleId } from '../../foundation/messages/localeId';
import { keysStateAtom } from '../../foundation/stores/deskAtoms';
import { useKeyPanelData } from './useKeyPanelData';

// React warns about updates inside act unless this flag is set.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

afterEach(() => {
  // Unmounting comes first, so that clearing the atom does not draw a hook that is still mounted.
  cleanup();
  keysStateAtom.set(undefined);
});

const InEnglish = ({ children }: { children: ReactNode }) => (
  <LocaleContext value={{ locale: LocaleId.enUS, setLocale() {} }}>{children}</LocaleContext>
);

// Each row holds the model, the ids of its preset areas, their tops and whether they are joined.
// The second of two joined areas stands one PARTNER_STEP lower, at 1 × 199.5.
test.for([
  [ConsoleType.orlan, [4], [0], false],
  [ConsoleType.orlanpro, [7, 8], [0, 199.5], true],
] as const)(
  'the preset keys of %s stand by themselves, lit as reported',
  async ([runtime, areaIds, tops, isJoined]) => {
    await startLiveConsole();
    // The inner getCfg() runs when the spy is in place but has no return value yet, so it still
    // gives the real configuration, of which only the runtime is replaced.
    vi.spyOn(ConfigManage, 'getCfg').mockReturnValue({ ...ConfigManage.getCfg(), runtime } as never);
    const { result } = renderHook(useKeyPanelData, { wrapper: InEnglish });
    await act(() => result.current.getActivedConfigDetail());

    const areas = () => result.current.keyBoardData;
    expect(areas().map(({ screenId }) => screenId)).toEqual(areaIds);
    expect(areas().map(({ x, y }) => [x, y])).toEqual(tops.map((y) => [0, y]));
    expect(result.current.isCombination).toBe(isJoined);

    const keys = () => areas().flatMap(({ children }) => children);
    // Bars are passed over, as they are labels. If no key is found, NaN equals no key, and the
    // checks below fail.
    const key = keys().find(({ isBar }) => !isBar)?.key ?? Number.NaN;
    const opener = { key, state: KeyStateCode.onAir, text: 'Opener', businessID: '4', page: 1 };
    const cue = { key: key + 1, state: KeyStateCode.cuePlaying, text: 'Film' };
    const off = { key: key + 2, state: KeyStateCode.disabled };
    act(() => result.current.setKeysState({ [key]: opener, [key + 1]: cue, [key + 2]: off }));
    expect(keys().find((one) => one.key === key)).toMatchObject({
      text: 'Opener',
      state: KeyLight.programme,
      businessID: '4',
      pageIndex: 1,
    });
    // Only the middle key has one of the cue states. Being on air or disabled does not count as a
    // cue.
    expect([key, key + 1, key + 2].map(result.current.isHasCueBind)).toEqual([false, true, false]);
    expect(keys().flatMap((one) => (one.disabled ? one.key : []))).toEqual([key + 2]);
    // The bar has no reported state and still keeps its label, where an ordinary key without a
    // state would lose its text.
    expect(keys().find(({ isBar }) => isBar)?.text).toBe('PRESET');
  },
);

test('a desk without an area for presets is told from one that is still loading', async () => {
  const { service } = await startLiveConsole();
  // The areas go from every configuration before the first read, so it does not matter which one
  // is in use.
  service.happen(({ state }) => {
    for (const config of state.desk.configs) {
      config.areaList = config.areaList.filter(({ areaType }) => areaType !== CommandCategory.preset);
    }
  });
  const { result } = renderHook(useKeyPanelData, { wrapper: InEnglish });
  expect(result.current).toMatchObject({ keyBoardData: [], isLoaded: false });
  await act(() => result.current.getActivedConfigDetail());
  expect(result.current).toMatchObject({ keyBoardData: [], isLoaded: true });
});

test('an answer that comes after a newer one does not bring the old keys back', async () => {
  const { service } = await startLiveConsole();
  const { result } = renderHook(useKeyPanelData, { wrapper: InEnglish });
  // Taken before the spy replaces the method, so that the held call can still get a real answer.
  const answer = service.answer.bind(service);
  let release = () => {};
  const released = new Promise<void>((resolve) => {
    release = resolve;
  });
  // Only the first call is held back. Its reply is made before the wait, so it carries the old
  // areas however late it arrives.
  const held = vi.spyOn(service, 'answer').mockImplementationOnce(async (command) => {
    const reply = await answer(command);
    await released;
    return reply;
  });
  const late = result.current.getActivedConfigDetail();
  // The first request must have reached the service before the areas are removed, or the second
  // read could be the one that is held.
  await expect.poll(() => held).toHaveBeenCalled();
  service.happen(({ state }) => {
    for (const config of state.desk.configs) config.areaList = [];
  });
  await act(() => result.current.getActivedConfigDetail());
  expect(result.current).toMatchObject({ keyBoardData: [], isLoaded: true });
  await act(async () => {
    release();
    await late;
  });
  // The late read has number 1, and number 2 is already shown. As 1 is less than 2, its reply is
  // dropped before it reaches the panel.
  expect(result.current.keyBoardData).toEqual([]);
});
