import '../../../../tests/support/drawnInProcess';
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { startLivePage } from '../../../../tests/support/livePage';
import * as presetFeatures from '../../device/capabilities/presetFeatures';
import { PageLanguageProvider } from '../../foundation/ui/PageLanguage';
import { PresetEffectFields } from './PresetEffectFields';

test('an effect that could not be read says why, and can be read again', async () => {
  vi.spyOn(presetFeatures, 'supportsPresetSwitchEffect').mockReturnValue(true);
  const { service } = await startLivePage();
  service.faults.add({ kind: 'refusal', endpoint: 'GET system/ctrl/preset-switch-effect', code: 4711, times: 1 });
  onTestFinished(cleanup);
  render(<PresetEffectFields />, { wrapper: PageLanguageProvider });
  expect((await screen.findByRole('alert')).textContent).toContain('4711');
  fireEvent.click(screen.getByRole('button'));
  expect(await screen.findByRole('spinbutton')).toBeTruthy();
  expect(screen.queryByRole('alert')).toBeNull();
});
