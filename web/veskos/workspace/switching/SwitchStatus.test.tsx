import '../../../../tests/support/drawnInProcess';
import { cleanup, render, screen } from '@testing-library/react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { startLiveSwitching } from '../../../../tests/support/liveSwitching';
import { MAIN } from '../../../../tests/support/showBench';
import { LocaleId } from '../../foundation/messages/localeId';
import { PageLanguageProvider, showPageLanguage } from '../../foundation/ui/PageLanguage';
import { useEditorStore } from '../../layers/layerEditorStore';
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
