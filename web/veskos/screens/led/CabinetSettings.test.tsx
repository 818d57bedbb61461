import '../../../../tests/support/drawnInProcess';
import { cleanup, fireEvent, screen as page, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { startLiveScreens } from '../../../../tests/support/liveScreens';
import { useLedScreenStore } from '../../api/stores/ledScreenStore';
import { LocaleId } from '../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../foundation/ui/PageLanguage';
import { CabinetSettings } from './CabinetSettings';

afterEach(cleanup);

test('a test pattern that another console has put on the cabinets can be taken off', async () => {
  const { device, other } = await startLiveScreens();
  await setPageLanguage(LocaleId.enUS);
  const shares = useLedScreenStore.getState().ledScreenList;
  const [{ sn, guid } = expect.unreachable()] = shares;
  other('POST vexhub/cabinet/test-pattern', { body: { mode: 1, guidList: [guid], list: [] } });
  render(<CabinetSettings shares={shares} />, { wrapper: PageLanguageProvider });
  const field = page.getByRole('combobox', { name: 'Test pattern' });
  await expect.poll(() => field.closest('.ant-select')?.textContent).toContain('Red');
  fireEvent.mouseDown(field);
  fireEvent.click(await page.findByTitle('Normal'));
  const readPatterns = () => new Set(device(sn).cabinetList.map((one) => one.cabinetDisplayParam.testPattern));
  await expect.poll(readPatterns).toEqual(new Set([0]));
});
