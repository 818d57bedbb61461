import '../../../../tests/support/drawnInProcess';
import { act, cleanup, render, screen } from '@testing-library/react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { startLiveSwitching } from '../../../../tests/support/liveSwitching';
import { B, MAIN } from '../../../../tests/support/showBench';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { LocaleId } from '../../foundation/messages/localeId';
import { PageLanguageProvider, showPageLanguage } from '../../foundation/ui/PageLanguage';
import { useEditorStore } from '../../layers/layerEditorStore';
import { leftBehindAtom } from '../../scenes/switching/leftBehind';
import { selectScreensForEdit } from '../../screens/model/screenSelection';
import { SwitchStatus } from './SwitchStatus';

const findObstacle = vi.hoisted(() => vi.fn<() => string | undefined>());
vi.mock('../../scenes/switching/switchObstacles', async (original) => ({
  ...(await original<object>()),
  findSwitchObstacle: findObstacle,
}));

const WALL = 'SIM25116A-1';

test('every screen that BLACK would darken is named, also one without a preview', async () => {
  await startLiveSwitching();
  await showPageLanguage(LocaleId.enUS);
  onTestFinished(cleanup);
  const wall = useEditorStore.getState().screenListModel.find(({ guid }) => guid === WALL)?.name;
  render(<SwitchStatus />, { wrapper: PageLanguageProvider });
  selectScreensForEdit([MAIN, WALL]);
  await screen.findByText(`2 targets: Main, ${wall}`);
  selectScreensForEdit([WALL]);
  expect(await screen.findByText(`Target: ${wall}`)).toBeDefined();

  // The reason why the keys are dead stands beside the target, and not in its place.
  findObstacle.mockReturnValue('Main is being taken');
  selectScreensForEdit([MAIN]);
  await screen.findByText('Main is being taken');
  expect(screen.getByText('Target: Main')).toBeDefined();
});

test('a device that has missed a switch is named also while a take runs, in a few words, and its tip says more', async () => {
  await startLiveSwitching();
  await showPageLanguage(LocaleId.enUS);
  onTestFinished(cleanup);
  findObstacle.mockReturnValue('Main is being taken');
  render(<SwitchStatus />, { wrapper: PageLanguageProvider });
  act(() => leftBehindAtom.set([{ guid: MAIN, sn: B, regions: [RegionFlag.PGM, RegionFlag.PVW] }]));
  await screen.findByText('Stage right: reload PVW, PGM');
  // A preset in the preview has brought half of it together.
  act(() => leftBehindAtom.set([{ guid: MAIN, sn: B, regions: [RegionFlag.PGM] }]));
  const line = await screen.findByText('Stage right: reload PGM');
  expect(line.parentElement?.title).toContain('Stage right shows another look than the rest');
  expect(screen.getByText('Main is being taken')).toBeDefined();
});
