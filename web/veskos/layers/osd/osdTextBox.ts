// The words and looks of the texts on a screen, as plain records. The canvas draws them from these.

import type { Size } from '../../../common/geometry/shapes';
import {
  OsdComponentType,
  type OsdHorizontalAlign,
  OsdLanguage,
  type OsdMoveDirection,
  OsdTextDirection,
  OsdTimeSource,
  type OsdVerticalAlign,
  TextLineMode,
} from '../../foundation/enums/layer';
import { OnOff } from '../../foundation/enums/screen';
import { readDeviceClockDiff } from '../../foundation/stores/readDeviceSections';
import type { KeyColour as Rgb } from '../../foundation/types/inputPicture';
import type { OsdComponent, OsdDate, OsdWeather } from '../../foundation/types/osd';
import { clockDiffAtom } from './serviceClock';

export interface OsdTextBox extends Size {
  texts: readonly string[];
  fontId: number;
  fontSize: number;
  underline: boolean;
  fontStyle: 'italic' | 'normal';
  fontWeight: 'bold' | 'normal';
  letterSpacing: number;
  /** The height of a line, in sizes of the font. */
  lineHeight: number;
  horizontalAlign: OsdHorizontalAlign;
  verticalAlign: OsdVerticalAlign;
  fill: string;
  /** A CSS colour, or nothing for none. */
  background: string;
  direction?: OsdTextDirection;
  /**
   * Whether the texts of a clock or of the weather stand below each other. Otherwise they stand beside each other,
   * `componentSpace` apart.
   */
  isMultiLine?: boolean;
  componentSpace?: number;
  moveDirection?: OsdMoveDirection;
  /** The speed of a moving text, in pixels a second. */
  moveSpeed?: number;
}

/** Gives a colour as CSS. It is empty for a colour that is switched off. */
export const osdColorToCss = ({ R, G, B }: Rgb, enable = OnOff.on) =>
  enable === OnOff.on ? `rgb(${R}, ${G}, ${B})` : '';

export function buildOsdTextBox(component: OsdComponent, sn: string): OsdTextBox {
  const { position, fontId, fontSize, lineSpace, font, background } = component;
  return {
    texts: [],
    width: position.width,
    height: position.height,
    fontId,
    fontSize,
    underline: component.underline === OnOff.on,
    fontStyle: component.italic === OnOff.on ? 'italic' : 'normal',
    fontWeight: component.bold === OnOff.on ? 'bold' : 'normal',
    letterSpacing: component.wordSpace ?? 0,
    lineHeight: fontSize > 0 ? lineSpace / fontSize : 1,
    horizontalAlign: component.horizontalAlign,
    verticalAlign: component.verticalAlign,
    fill: osdColorToCss(font.color),
    background: osdColorToCss(background.color, background.enable),
    ...buildContent(component, sn),
  };
}

const LINE_BREAK = /\r\n|\r|\n/;

function buildContent(component: OsdComponent, sn: string): Partial<OsdTextBox> {
  // Devices leave out what is zero, and that is a language here.
  const { componentType, staticText, dynamicText, date, weather, language = OsdLanguage.chinese } = component;
  const inLines = (record?: OsdDate | OsdWeather) => ({
    isMultiLine: record?.isMultiLine === TextLineMode.multipleLine,
    componentSpace: record?.componentSpace ?? 0,
  });
  switch (componentType) {
    case OsdComponentType.text:
      return {
        texts: (staticText?.word ?? '').split(LINE_BREAK),
        direction: staticText?.direction ?? OsdTextDirection.horizontal,
      };
    case OsdComponentType.dynamicText:
      return {
        texts: [(dynamicText?.word ?? '').split(LINE_BREAK).join('')],
        moveDirection: dynamicText?.direction,
        moveSpeed: dynamicText?.speed ?? 0,
      };
    case OsdComponentType.time:
      return { ...inLines(date), texts: date ? buildTimeTexts(date, language, sn) : [] };
    case OsdComponentType.weather:
      return { ...inLines(weather), texts: weather ? buildWeatherTexts(weather, language) : [] };
    default:
      return {};
  }
}

const DAYS = {
  [OsdLanguage.chinese]: ['星期日', '星期一', '星期二', '星期三', '星期四', '星期五', '星期六'],
  [OsdLanguage.english]: ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday'],
};

type ClockSettings = Pick<OsdDate, 'timeSource' | 'timeOffset'>;

/**
 * Gives the time that a clock shows, in milliseconds. Network time is that of the service, local time that of the
 * device.
 */
export function readClockTimeMs({ timeSource, timeOffset = 0 }: ClockSettings, sn: string): number {
  const ahead = timeSource === OsdTimeSource.online ? clockDiffAtom.get() : readDeviceClockDiff(sn);
  return Date.now() + ahead + timeOffset * 60_000;
}

/** Builds the texts for the date, the day of the week and the time of now. */
export function buildTimeTexts(
  clock: ClockSettings,
  language: OsdLanguage = OsdLanguage.english,
  sn: string,
): string[] {
  const now = new Date(readClockTimeMs(clock, sn));
  const [date = '', time = ''] = now.toISOString().split('T');
  return [date, DAYS[language]?.[now.getUTCDay()] ?? '', time.slice(0, 8)];
}

export const buildWeatherTexts = (
  { city, condition, temperatureCelsius, humidityPercent }: OsdWeather,
  language: OsdLanguage = OsdLanguage.english,
): string[] => [
  city.name,
  condition,
  `${temperatureCelsius} °C`,
  `${language === OsdLanguage.chinese ? '湿度' : 'Humidity'} ${humidityPercent} %`,
];
