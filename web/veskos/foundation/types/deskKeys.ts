// The desk's keys as the page draws them.
import type { KEY_STATE } from '../../api/contract/records/deskShapes';
import type { Of } from '../../api/contract/records/shape';
import type { ConsoleKeyCode } from '../enums/desk';
import type { KeyLight } from '../enums/deskKeys';
import type { CommandCategory, ScreenNumber } from '../enums/keyArea';

/** The look that an operator has given a key. All parts are texts. At most one of colour and picture is set. */
export interface KeyStyle {
  title?: string;
  fontFamily?: string;
  fontSize?: string | number;
  lineHeight?: string | number;
  fontWeight?: string | number;
  fontStyle?: string;
  textDecoration?: string;
  textAlign?: string;
  /** The vertical alignment. The odd spelling comes from the stored text. */
  verticalAlgin?: string;
  backgroundColor?: string;
  /** The path of the picture on the service. */
  backgroundImage?: string;
}

/** A key, or the title bar of an area. Lengths are in pixels of the panel. */
export interface KeyButton {
  /** The key's number on the panel, by which the service identifies it. It differs between the models of the desk. */
  key: number;
  /** The key's place in its area, from 1. A bar has -1. */
  index: number;
  text: string;
  /** The horizontal position within the area. */
  x: number;
  y: number;
  /** The kind of objects that the key shows, such as "screen". */
  type: string;
  state: KeyLight;
  icon?: string;
  areaFixId: ScreenNumber;
  areaType?: CommandCategory;
  pageIndex?: number;
  /** The label that is printed on a key of the small console. */
  buttonText?: string;
  isBar?: boolean;
  /** The width with its unit. Without one the key has the standard size. */
  width?: string;
  height?: string;
  bgShape?: 'horizontal' | 'vertical';
  keyMode?: ConsoleKeyCode;
  /** The position of the object that the key shows, counted over all pages from 1, or -1. */
  keyIndex?: number;
  businessID?: string | number;
  /** Marks a source that is joined from IP cameras. */
  linkInfo?: { isLink: true };
  /** Whether the key shows its icon and a short text together. */
  isMixText?: boolean;
  styles?: KeyStyle;
  /** The title that the operator has given the key. */
  title?: string;
  childrenState?: KeyLight;
  disabled?: boolean;
  /** Whether this is the bar of two joined areas. */
  isMixBar?: boolean;
}

/** A knob, a fader or the T-bar. A knob and the T-bar have the same number, so only the kind distinguishes them. */
export interface DeskLever {
  /** The lever's number, as in `KnobPushRodIndex`. The T-bar is the fader with the number 3. */
  index: number;
}

/** A rectangular area of keys. */
export interface KeyArea {
  /** The number of the area. In spite of its name it is not that of a screen. */
  screenId: ScreenNumber;
  areaFixId?: ScreenNumber;
  /** The kind of objects on the keys. For an area of business objects it comes from the configuration. */
  areaType?: CommandCategory;
  x: number;
  y: number;
  width: number;
  height: number;
  /** The page that the area shows, from 0. */
  currentIndex: number;
  /** The number of keys on a page. */
  pageSize: number;
  /** Whether this is one of two joined areas. */
  isMixScreen?: boolean;
  /** Whether the pages can be turned. Of two joined areas only the one with the even number says so, for both. */
  isEnablePage?: boolean;
  /** The keys in reading order. */
  children: KeyButton[];
}

export type KeyBizState = Of<typeof KEY_STATE>;

/** The states of the desk keys by key number. */
export type KeyStateMap = Readonly<Record<number, KeyBizState>>;
