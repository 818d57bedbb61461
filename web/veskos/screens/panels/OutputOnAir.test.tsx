import '../../../../tests/support/drawnInProcess';
import { setTimeout } from 'node:timers/promises';
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { findScreen, startLiveScreens } from '../../../../tests/support/liveScreens';
import { MAIN } from '../../../../tests/support/showBench';
import { askOperator } from '../../api/changes/askOperator';
import { LocaleId } from '../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { OutputHdcpSection } from './OutputColourSections';
import { ScreenOutputParamSection } from './ScreenOutputParamSection';

vi.mock('../../api/changes/askOperator', () => ({ askOperator: vi.fn() }));

afterEach(cleanup);

function resetHdr(): void {
  fireEvent.click(screen.getByRole('button', { name: 'Reset the HDR parameters' }));
}

async function protect(): Promise<void> {
  fireEvent.mouseDown(screen.getByRole('combobox'));
  fireEvent.click(await screen.findByTitle('HDCP 1.4'));
}

test.for([
  ['HDR values', ScreenOutputParamSection, resetHdr, 'PUT screen/reset/hdr'],
  ['copy protection', OutputHdcpSection, protect, 'PUT screen/hdcp'],
] as const)('the %s of a screen on air change only after one question', async ([_, Section, change, request]) => {
  const { readSent } = await startLiveScreens();
  setPageLanguage(LocaleId.enUS);
  const main = findScreen(MAIN) ?? expect.unreachable();
  for (const isWanted of [false, true]) {
    vi.mocked(askOperator).mockReset().mockResolvedValue(isWanted);
    const { unmount } = render(<Section screen={main} />, { wrapper: PageLanguageProvider });
    await change();
    await expect.poll(() => vi.mocked(askOperator).mock.calls).toMatchObject([[{ names: ['Main'] }]]);
    // What is sent in spite of a no would be sent by now.
    await setTimeout(100);
    expect(readSent(request).length > 0).toBe(isWanted);
    unmount();
  }
  expect(askOperator).toHaveBeenCalledOnce();
});
