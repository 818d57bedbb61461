import type { Rectangle } from '../../../common/geometry/shapes';
import type { OsdComponentType, OsdType } from '../enums/layer';
import type { OnOff } from '../enums/screen';
import type { KeyColour as Rgb } from './inputPicture';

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
  horizontalAlign: number;
  verticalAlign: number;
  font: { color: Rgb };
  background: { enable: OnOff; color: Rgb };
  staticText?: { word: string; direction: number };
  dynamicText?: { word: string; speed: number; direction: number };
  date?: { isMultiLine: OnOff; componentSpace: number };
  weather?: { isMultiLine: OnOff; componentSpace: number };
  language?: number;
}

export interface LayerOsd {
  osdType: OsdType;
  osdInfo: { text?: { components: OsdComponent[] }; picture?: { pictureId: number; position: Rectangle } };
  /** The template that the layer was made from. */
  preset?: { id: number };
}

export interface OsdFont {
  id: number;
  name: string;
  /** Of the font file on the device. */
  path: string;
}

export interface OsdTemplate {
  id: number;
  name: string;
  components: OsdComponent[];
}
