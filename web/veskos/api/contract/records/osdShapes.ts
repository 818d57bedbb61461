import type {
  LayerOsd,
  OsdComponent,
  OsdDate,
  OsdPresetReference,
  OsdTemplate,
  OsdWeather,
} from '../../../foundation/types/osd';
import type { WeatherCity } from '../../../foundation/types/picture';
import { RECTANGLE, RGB } from './commonShapes';
import { ID, KEY_TEXT, optional, shapeOf } from './shape';

export const CITY = shapeOf<WeatherCity>({ id: KEY_TEXT, name: '', country: '' });

const COMPONENT = shapeOf<OsdComponent>({
  ...{ componentId: 0, componentType: 0, position: RECTANGLE, fontId: 0, fontSize: 0 },
  ...{ underline: 0, italic: 0, bold: 0, wordSpace: 0, lineSpace: 0, horizontalAlign: 0, verticalAlign: 0 },
  font: { color: RGB },
  background: { enable: 0, color: RGB },
  staticText: optional<NonNullable<OsdComponent['staticText']>>({ word: '', direction: 0 }),
  dynamicText: optional<NonNullable<OsdComponent['dynamicText']>>({ word: '', speed: 0, direction: 0 }),
  date: optional<OsdDate>({ isMultiLine: 0, componentSpace: 0, timeSource: 0, timeZone: '', timeOffset: 0 }),
  weather: optional<OsdWeather>({
    ...{ isMultiLine: 0, componentSpace: 0, condition: '', temperatureCelsius: 0, humidityPercent: 0 },
    city: { id: '', name: '', country: '' },
  }),
  language: optional<number>(0),
});

export const OSD = shapeOf<LayerOsd>({
  osdType: 0,
  osdInfo: {
    text: optional<{ components: OsdComponent[] }>({ components: [COMPONENT] }),
    picture: optional<NonNullable<LayerOsd['osdInfo']['picture']>>({ pictureId: 0, position: RECTANGLE }),
  },
  preset: optional<OsdPresetReference>({ id: 0, isUsed: 0, name: '' }),
});

export const OSD_TEMPLATE = shapeOf<OsdTemplate>({ id: ID, name: '', isUsed: optional<number>(0), preset: OSD });
