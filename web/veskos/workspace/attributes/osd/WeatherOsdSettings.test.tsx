import '../../../../../tests/support/drawnInProcess';
import { fireEvent, render, screen } from '@testing-library/react';
import { test, vi } from 'vitest';
import { searchWeatherCity } from '../../../api/endpoints/fonts';
import { ReplyCode } from '../../../foundation/enums/replyCodes';
import { LocaleId } from '../../../foundation/messages/localeId';
import type { OsdWeather } from '../../../foundation/types/osd';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
import { WeatherOsdSettings } from './WeatherOsdSettings';

vi.mock('../../../foundation/logging/logger');
vi.mock('../../../api/endpoints/fonts');

test('a search for a city that has failed does not say that there is no such city', async () => {
  setPageLanguage(LocaleId.enUS);
  const data = { city: { name: 'Oslo' } } as OsdWeather;
  render(<WeatherOsdSettings sn="A" isDisabled={false} isSupportQWeather data={data} onChange={() => {}} />, {
    wrapper: PageLanguageProvider,
  });
  const type = (value: string) => fireEvent.change(screen.getByRole('combobox'), { target: { value } });
  vi.mocked(searchWeatherCity).mockResolvedValue({ code: ReplyCode.failure, message: 'offline', data: null });
  type('Ber');
  await screen.findByText(/^The operation failed/);
  vi.mocked(searchWeatherCity).mockResolvedValue({ code: ReplyCode.success, message: '', data: { location: [] } });
  type('Berx');
  await screen.findByText('No city found');
});
