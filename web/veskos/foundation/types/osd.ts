import type { Rectangle } from '../../../common/geometry/shapes';
import type {
  OsdComponentType,
  OsdHorizontalAlign,
  OsdLanguage,
  OsdMoveDirection,
  OsdTextDirection,
  OsdTimeSource,
  OsdType,
  OsdVerticalAlign,
  TextLineMode,
} from '../enums/layer';
import type { OnOff } from '../enums/screen';
import type { KeyColour as Rgb } from './inputPicture';
import type { WeatherCity } from './picture';

/** A clock and its date. */
export interface OsdDate {
  isMultiLine: TextLineMode;
  /** The space between the texts in pixels. */
  componentSpace: number;
  timeSource: OsdTimeSource;
  /** The time zone, as a value from the device's list. */
  timeZone: string;
  /** The offset of the time zone, in minutes east of UTC. */
  timeOffset: number;
}

/** The weather of a place. The device fills in everything except the place. */
export interface OsdWeather {
  isMultiLine: TextLineMode;
  componentSpace: number;
  city: WeatherCity;
  condition: string;
  temperatureCelsius: number;
  humidityPercent: number;
}

/** One text, clock or weather box of an OSD layer. */
export interface OsdComponent {
  componentId: number;
  componentType: OsdComponentType;
  position: Rectangle;
  fontId: number;
  fontSize: number;
  underline: OnOff;
  italic: OnOff;
  bold: OnOff;
  wordSpace: number;
  lineSpace: number;
  horizontalAlign: OsdHorizontalAlign;
  verticalAlign: OsdVerticalAlign;
  font: { color: Rgb };
  background: { enable: OnOff; color: Rgb };
  staticText?: { word: string; direction: OsdTextDirection };
  /** The settings of a moving text. Its speed is in pixels a second. */
  dynamicText?: { word: string; speed: number; direction: OsdMoveDirection };
  date?: OsdDate;
  weather?: OsdWeather;
  language?: OsdLanguage;
}

export interface LayerOsd {
  osdType: OsdType;
  osdInfo: { text?: { components: OsdComponent[] }; picture?: { pictureId: number; position: Rectangle } };
  preset?: OsdPresetReference;
}

/** The template from which an OSD was made. */
export interface OsdPresetReference {
  id: number;
  isUsed: OnOff;
  name: string;
}

export interface OsdFont {
  id: number;
  name: string;
  /** The path of the font file on the device. */
  path: string;
}

/** An OSD that is stored on a device for later use. Its components are placed from the corner of a screen. */
export interface OsdTemplate {
  id: number;
  name: string;
  isUsed?: OnOff;
  preset: LayerOsd;
}
