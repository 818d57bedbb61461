import type { WeatherCity } from '../../../web/veskos/foundation/types/picture';

/** In Chinese and in English, in the order of a request's `language`. */
type Names = [string, string];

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

export function findCities(address: string, language: 0 | 1): WeatherCity[] {
  const wanted = address.trim().toLowerCase();
  if (!wanted) return [];
  return CITIES.flatMap(([city, country], index) =>
    city.some((name) => name.toLowerCase().includes(wanted))
      ? [{ id: String(index + 1), name: city[language], country: country[language] }]
      : [],
  );
}
