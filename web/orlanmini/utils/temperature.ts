// Converts temperatures inside free text, which the operator may read in either unit.

const NUMBER = /-?\d+(?:\.\d+)?/g;

/** Rounds to tenths. Halves go up, also below zero, and adding 0 takes the sign from a negative zero. */
const toTenths = (value: number) => (Math.round(value * 10) / 10 + 0).toFixed(1);

const converter =
  (convert: (degrees: number) => number, fromUnit: string, toUnit: string) =>
  (text = ''): string =>
    text.replace(NUMBER, (degrees) => toTenths(convert(Number(degrees)))).replace(fromUnit, toUnit);

const toCelsius = converter((degrees) => ((degrees - 32) * 5) / 9, '℉', '℃');
const toFahrenheit = converter((degrees) => (degrees * 9) / 5 + 32, '℃', '℉');

/** Converts the numbers in a text. A range such as "10~20℃" has two, and is converted like a single value. */
export const convertTemperatureText = {
  convertFahrenheitToCelsius: toCelsius,
  convertFahrenheitRangeToCelsius: toCelsius,
  convertCelsiusToFahrenheit: toFahrenheit,
  convertCelsiusRangeToFahrenheit: toFahrenheit,
};
