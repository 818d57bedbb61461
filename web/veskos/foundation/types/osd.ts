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
  /** Between its texts, in pixels. */
  componentSpace: number;
  timeSource: OsdTimeSource;
  /** The value of one of the device's time zones. */
  timeZone: string;
  /** In minutes east of UTC. */
  timeOffset: number;
}

/** The weather of a place. The device fills in all but the place. */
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
  /** The speed is in pixels a second. */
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

/** Names the template that an OSD was made from. */
export interface OsdPresetReference {
  id: number;
  isUsed: OnOff;
  name: string;
}

export interface OsdFont {
  id: number;
  name: string;
  /** Of the font file on the device. */
  path: string;
}

/** An OSD that is kept ready on a device. Its components are placed from the corner of a screen. */
export interface OsdTemplate {
  id: number;
  name: string;
  isUsed?: OnOff;
  preset: LayerOsd;
}
