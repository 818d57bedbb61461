// @vitest-environment happy-dom
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { putVideoStationSmartscreenStaticpicture } from '../../../api/endpoints/videoStation';
import { LocaleId } from '../../../foundation/messages/localeId';
import { picturePollingState } from '../../../foundation/stores/consoleAtoms';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
import { SlideshowFields } from './SlideshowFields';
import { DEFAULT_SETTING } from './slideshow';

vi.mock('../../../api/endpoints/videoStation', async (original) => ({
  ...(await original<object>()),
  putVideoStationSmartscreenStaticpicture: vi.fn(async () => ({ code: 0, message: '', data: {} })),
}));

const Fields = () => <SlideshowFields polling={useAtomValue(picturePollingState)} />;

test('while the duration is unknown, a visit sets none, and the usual one can be set', async () => {
  setPageLanguage(LocaleId.enUS);
  render(<Fields />, { wrapper: PageLanguageProvider });
  const field = screen.getByRole('spinbutton', { name: 'Duration' });
  fireEvent.focus(field);
  fireEvent.blur(field);
  expect(putVideoStationSmartscreenStaticpicture).not.toHaveBeenCalled();

  const { switchSpeed } = DEFAULT_SETTING;
  fireEvent.focus(field);
  fireEvent.change(field, { target: { value: String(switchSpeed) } });
  fireEvent.blur(field);
  await expect.poll(() => picturePollingState.get().pollingSetting).toEqual({ switchSpeed });
  expect(putVideoStationSmartscreenStaticpicture).toHaveBeenCalledExactlyOnceWith(
    { pollingSetting: { switchSpeed } },
    { seq: expect.any(Number) },
  );
  fireEvent.focus(field);
  fireEvent.blur(field);
  expect(putVideoStationSmartscreenStaticpicture).toHaveBeenCalledOnce();
});
