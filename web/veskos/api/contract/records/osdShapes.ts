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
} from '../../../foundation/enums/layer';
import type { OnOff } from '../../../foundation/enums/screen';
import { RECTANGLE, RGB } from './commonShapes';
import { ID, KEY_TEXT, optional, shapeOf } from './shape';

/** A place for which an OSD can show the weather. */
export const CITY = shapeOf({ id: KEY_TEXT, name: '', country: '' });

/** One text, clock or weather box of an OSD layer. */
export const COMPONENT = shapeOf({
  componentId: 0,
  componentType: 0 as OsdComponentType,
  position: RECTANGLE,
  fontId: 0,
  fontSize: 0,
  underline: 0 as OnOff,
  italic: 0 as OnOff,
  bold: 0 as OnOff,
  wordSpace: 0,
  lineSpace: 0,
  horizontalAlign: 0 as OsdHorizontalAlign,
  verticalAlign: 0 as OsdVerticalAlign,
  font: { color: RGB },
  background: { enable: 0 as OnOff, color: RGB },
  staticText: optional({ word: '', direction: 0 as OsdTextDirection }),
  /** The settings of a moving text. Its speed is in pixels a second. */
  dynamicText: optional({ word: '', speed: 0, direction: 0 as OsdMoveDirection }),
  /** A clock and its date. */
  date: optional({
    isMultiLine: 0 as TextLineMode,
    /** The space between the texts in pixels. */
    componentSpace: 0,
    timeSource: 0 as OsdTimeSource,
    /** The time zone, as a value from the device's list. */
    timeZone: '',
    /** The offset of the time zone, in minutes east of UTC. */
    timeOffset: 0,
  }),
  /** The weather of a place. The device fills in everything except the place. */
  weather: optional({
    isMultiLine: 0 as TextLineMode,
    componentSpace: 0,
    condition: '',
    temperatureCelsius: 0,
    humidityPercent: 0,
    city: { id: '', name: '', country: '' },
  }),
  language: optional(0 as OsdLanguage),
});

export const OSD = shapeOf({
  osdType: 0 as OsdType,
  osdInfo: {
    text: optional({ components: [COMPONENT] }),
    picture: optional({ pictureId: 0, position: RECTANGLE }),
  },
  /** The template from which an OSD was made. */
  preset: optional({ id: 0, isUsed: 0 as OnOff, name: '' }),
});

/** An OSD that is stored on a device for later use. Its components are placed from the corner of a screen. */
export const OSD_TEMPLATE = shapeOf({ id: ID, name: '', isUsed: optional(0 as OnOff), preset: OSD });
