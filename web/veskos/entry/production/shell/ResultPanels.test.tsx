import '../../../../../tests/support/drawnInProcess';
import { act, cleanup, fireEvent, render } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { LocaleId } from '../../../foundation/messages/localeId';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
import { logFor, productionConsoleLogState } from '../runner/productionLog';
import { type UploadOutcome, uploadResults } from './factorySystem';
import { ResultPanels } from './ResultPanels';

vi.mock('./factorySystem');

afterEach(cleanup);

test('the outcome of an upload names its device, since another one may be under test by then', async () => {
  await setPageLanguage(LocaleId.enUS);
  let answer = (_outcome: UploadOutcome) => {};
  vi.mocked(uploadResults).mockReturnValue(new Promise((resolve) => (answer = resolve)));
  const { rerender, container } = render(<ResultPanels sn="A7" />, { wrapper: PageLanguageProvider });
  fireEvent.click(container.querySelector('[data-command=upload-results]') ?? expect.unreachable());
  logFor({ sn: 'B8' });
  rerender(<ResultPanels sn="B8" />);
  await act(async () => answer({ isDone: true, id: 'production-mes-upload-success' }));
  expect(productionConsoleLogState.get().map(({ msg }) => msg)).toEqual(['A7: Results uploaded.']);
});
