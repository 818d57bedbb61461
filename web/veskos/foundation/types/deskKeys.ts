// The desk's keys, as they are drawn.
import type { ConsoleKeyCode } from '../enums/desk';
import type { KeyLight, KeyStateCode } from '../enums/deskKeys';
import type { CommandCategory, ScreenNumber } from '../enums/keyArea';
import type { LayerSourceType } from '../enums/source';

/** The look that an operator has given a key, each part as text. Of colour and picture at most one is set. */
export interface KeyStyle {
  title?: string;
  fontFamily?: string;
  fontSize?: string | number;
  lineHeight?: string | number;
  fontWeight?: string | number;
  fontStyle?: string;
  textDecoration?: string;
  textAlign?: string;
  /** Spelled so in the stored text. */
  verticalAlgin?: string;
  backgroundColor?: string;
  /** A path on the service. */
  backgroundImage?: string;
}

/** A key, or the title bar of an area. Lengths are in pixels of the panel. */
export interface KeyButton {
  /** Its number on the panel, by which the service names it. Numbers differ between the models of the desk. */
  key: number;
  /** Its place among the keys of its area, from 1. A bar has -1. */
  index: number;
  text: string;
  /** Within the area. */
  x: number;
  y: number;
  /** The kind of objects that it shows, such as "screen". */
  type: string;
  state: KeyLight;
  icon?: string;
  areaFixId: ScreenNumber;
  areaType?: CommandCategory;
  pageIndex?: number;
  /** What is printed on a key of the small console. */
  buttonText?: string;
  isBar?: boolean;
  /** With its unit. Without one the key has the standard size. */
  width?: string;
  height?: string;
  bgShape?: 'horizontal' | 'vertical';
  keyMode?: ConsoleKeyCode;
  /** The position of the object that it shows, counted over all pages from 1, or -1. */
  keyIndex?: number;
  businessID?: string | number;
  /** A source that is spliced from IP cameras. */
  linkInfo?: { isLink: true };
  /** It shows its icon and a short text together. */
  isMixText?: boolean;
  styles?: KeyStyle;
  /** The title that the operator has given it. */
  title?: string;
  childrenState?: KeyLight;
  disabled?: boolean;
  /** The bar of two joined areas. */
  isMixBar?: boolean;
}

/** A knob, a fader or the T-bar. A knob and the T-bar share a number, so only the kind tells them apart. */
export interface DeskLever {
  /** As in `KnobPushRodIndex`. The T-bar is the fader with the number 3. */
  index: number;
}

/** A rectangle of keys. */
export interface KeyArea {
  /** The number of the area, and not of a screen. */
  screenId: ScreenNumber;
  areaFixId?: ScreenNumber;
  /** Of an area of business objects it comes from the configuration. */
  areaType?: CommandCategory;
  x: number;
  y: number;
  width: number;
  height: number;
  /** The page that it shows, from 0. */
  currentIndex: number;
  /** The number of keys on a page. */
  pageSize: number;
  /** It is one of two joined areas. */
  isMixScreen?: boolean;
  /** Its pages can be turned. Of two joined areas only the even one says so, for both. */
  isEnablePage?: boolean;
  /** In reading order. */
  children: KeyButton[];
}

/** What the service reports of one desk key. */
export interface KeyBizState {
  key: number;
  state: KeyStateCode;
  businessID?: string | number;
  /** The page that the key's area shows, from 0. */
  page?: number;
  text?: string;
  businessType?: LayerSourceType;
}

/** By key number. */
export type KeyStateMap = Readonly<Record<number, KeyBizState>>;
