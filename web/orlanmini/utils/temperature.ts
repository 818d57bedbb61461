// Temperatures inside free text, which the operator may read in either unit.

const NUMBER = /-?\d+(?:\.\d+)?/g;

/** Halves go up, also below zero. The sum takes the sign from a zero that was rounded up to. */
const toTenths = (value: number) => (Math.round(value * 10) / 10 + 0).toFixed(1);

const converter =
  (convert: (degrees: number) => number, fromUnit: string, toUnit: string) =>
  (text = ''): string =>
    text.replace(NUMBER, (degrees) => toTenths(convert(Number(degrees)))).replace(fromUnit, toUnit);

const toCelsius = converter((degrees) => ((degrees - 32) * 5) / 9, '℉', '℃');
const toFahrenheit = converter((degrees) => (degrees * 9) / 5 + 32, '℃', '℉');

/** A range such as "10~20℃" is a text with two numbers, so it is converted like a single value. */
export const convertTemperatureText = {
  convertFahrenheitToCelsius: toCelsius,
  convertFahrenheitRangeToCelsius: toCelsius,
  convertCelsiusToFahrenheit: toFahrenheit,
  convertCelsiusRangeToFahrenheit: toFahrenheit,
};
