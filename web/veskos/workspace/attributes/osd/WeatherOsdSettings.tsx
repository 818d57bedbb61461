import { Select } from 'antd';
import { useEffect, useRef, useState } from 'react';
import { pageLanguageAtom } from '../../../foundation/stores/pageLanguageAtom';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import type { OsdWeather } from '../../../foundation/types/osd';
import type { WeatherCity } from '../../../foundation/types/picture';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { onWeatherOsdCitySearch } from '../../../layers/osd/searchWeatherCities';

interface WeatherOsdSettingsProps {
  sn: string;
  isDisabled: boolean;
  data: OsdWeather;
  /** Whether the device knows the weather of other places too. */
  isSupportQWeather: boolean;
  onChange(weather: OsdWeather): void;
}

const TYPING_PAUSE_MS = 300;

/** The place whose weather is shown. */
export function WeatherOsdSettings({ sn, isDisabled, data, isSupportQWeather, onChange }: WeatherOsdSettingsProps) {
  const formatMessage = useFormatMessage();
  const language = useAtomValue(pageLanguageAtom) ?? '';
  const [found, setFound] = useState<readonly WeatherCity[] | undefined>([]);
  const [isSearching, setSearching] = useState(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const newest = useRef('');
  useEffect(() => () => clearTimeout(timer.current), []);

  function search(text: string): void {
    newest.current = text;
    clearTimeout(timer.current);
    setFound([]);
    setSearching(text.trim() !== '');
    if (text.trim() === '') return;
    timer.current = setTimeout(async () => {
      const cities = await onWeatherOsdCitySearch(sn, text, language);
      // An answer to what was typed before would offer other cities.
      if (newest.current !== text) return;
      setFound(cities);
      setSearching(false);
    }, TYPING_PAUSE_MS);
  }

  const emptyId = found ? 'osd-city-none' : 'operation-failed-tip';
  return (
    <div className="osd-city">
      <span>{formatMessage({ id: 'osd-city' })}</span>
      <Select
        showSearch
        aria-label={formatMessage({ id: 'osd-city' })}
        size="small"
        filterOption={false}
        disabled={isDisabled || !isSupportQWeather}
        loading={isSearching}
        value={data.city.name}
        placeholder={formatMessage({ id: 'osd-city-search' })}
        notFoundContent={!isSearching && newest.current ? formatMessage({ id: emptyId }) : null}
        options={found?.map(({ id, name, country }) => ({ value: id, label: `${name}, ${country}` }))}
        onSearch={search}
        onChange={(chosen) => {
          const city = found?.find(({ id }) => id === chosen);
          if (city) onChange({ ...data, city });
          search('');
        }}
      />
    </div>
  );
}
