import { OsdLanguage } from '../../../web/veskos/foundation/enums/layer';
import type { OsdWeather } from '../../../web/veskos/foundation/types/osd';
import type { WeatherCity } from '../../../web/veskos/foundation/types/picture';
import { refuse } from '../Refusal';

/** The Chinese and the English name, in the order of a request's `language`. */
type Names = [string, string];

const CONDITIONS: Names[] = [
  ['晴', 'Sunny'],
  ['多云', 'Cloudy'],
  ['小雨', 'Light rain'],
];

const CITIES: [city: Names, country: Names][] = [
  [
    ['北京', 'Beijing'],
    ['中国', 'China'],
  ],
  [
    ['柏林', 'Berlin'],
    ['德国', 'Germany'],
  ],
  [
    ['伦敦', 'London'],
    ['英国', 'United Kingdom'],
  ],
  [
    ['伦敦', 'London'],
    ['加拿大', 'Canada'],
  ],
  [
    ['纽约', 'New York'],
    ['美国', 'United States'],
  ],
  [
    ['上海', 'Shanghai'],
    ['中国', 'China'],
  ],
  [
    ['悉尼', 'Sydney'],
    ['澳大利亚', 'Australia'],
  ],
  [
    ['东京', 'Tokyo'],
    ['日本', 'Japan'],
  ],
];

/** The template with the weather filled in, which is the same every day. */
export function withWeather(
  weather: Pick<OsdWeather, 'isMultiLine' | 'componentSpace' | 'city'>,
  language: OsdLanguage = OsdLanguage.english,
): OsdWeather {
  const place = CITIES[Number(weather.city.id) - 1] ?? refuse(`no city ${weather.city.id}`);
  const at = CITIES.indexOf(place);
  const [name, country] = [place[0][language], place[1][language]];
  const condition = CONDITIONS[at % CONDITIONS.length]?.[language] ?? '';
  const city = { id: weather.city.id, name, country };
  return { ...weather, city, condition, temperatureCelsius: 9 + at * 3, humidityPercent: 80 - at * 5 };
}

export function findCities(address: string, language: 0 | 1): WeatherCity[] {
  const wanted = address.trim().toLowerCase();
  if (!wanted) return [];
  return CITIES.flatMap(([city, country], index) =>
    city.some((name) => name.toLowerCase().includes(wanted))
      ? [{ id: String(index + 1), name: city[language], country: country[language] }]
      : [],
  );
}
