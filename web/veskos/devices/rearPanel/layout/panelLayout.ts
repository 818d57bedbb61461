import type { PanelCardType, SubcardOnlineState } from '../../../foundation/enums/cards';

export enum PanelElementType {
  cardSlot = 1,
  interfaceGroup = 2,
  interface = 3,
}

export interface PanelPosition {
  left: number;
  top: number;
}

export interface PanelSize {
  width: number;
  height: number;
}

type HighlightStyle = Readonly<{ backgroundColor: string; boxShadow: string }>;

/** The look of a card, a group or a connector, wherever it is placed. */
export interface PanelTemplate {
  id: string;
  description?: string;
  supportSelect?: boolean;
  supportPopover?: boolean;
  type: PanelElementType;
  subType?: number;
  size?: PanelSize;
  position?: PanelPosition;
  options?: { className?: string };
  /** How far the frame of a group is shifted from the place of the group. */
  groupPosition?: PanelPosition;
  /** Whether the ids below are formed with the number of the slot in front. */
  spellSlotId?: boolean;
  contentSize?: PanelContentSize;
  onlineSize?: PanelContentSize;
  elements: readonly PanelElement[];
}

/** The area in which the connectors of a card lie, and the place of its icon. */
export interface PanelContentSize {
  mask: PanelPosition & PanelSize;
  icon: PanelPosition;
}

/**
 * A part of a rear panel. Its place is relative to the part around it and may be negative, which lies outside of that
 * part.
 */
export interface PanelElement {
  /**
   * The id of the element. That of a connector is also the id by which the device names it: slot, card and number, as
   * in "0-30982-6".
   */
  id: string;
  type: PanelElementType;
  /** The model of a card, the kind of a group, or the `InterfaceType` of a connector. */
  subType?: number;
  position?: PanelPosition;
  size?: PanelSize;
  supportSelect?: boolean;
  supportPopover?: boolean;
  /** The pictures that are drawn under the pointer and around the chosen element. */
  status?: Readonly<Record<'default' | 'hover' | 'selected', HighlightStyle>>;
  abnormalStatus?: Readonly<Record<string, unknown>>;
  customElement?: PanelTemplate;
  options?: { className?: string };
  /** The turn of the element in degrees. */
  rotate?: 0 | 90 | 180 | -90;
  /** The icon for each state that the connector can show. */
  state?: Readonly<Record<string, string>>;
  index?: number;
  /** The text that is printed beside the element. */
  label?: string;
}

export interface PanelSlotElement extends PanelElement {
  slotId: number;
  /** The name of the card, for a device that does not describe it. */
  cardName?: string;
  cardType: PanelCardType;
  online: SubcardOnlineState;
  isOnLine?: boolean;
  supportVirtualDevice?: boolean;
  verticalDevice?: boolean;
  background?: { enable: boolean; type?: number; direction?: 'Horizontal' };
  contentSize?: PanelContentSize;
  /** Whether the card can be exchanged for one of another kind. */
  supportChangeCard?: boolean;
}

/**
 * The picture of a device's rear panel: its slots, the cards in them, and every connector. All measures are in pixels.
 */
export interface PanelLayout {
  id: string;
  description: string;
  supportSelect: boolean;
  type: number;
  /** The model of the device. */
  subType: number;
  connectorPluginMode: number;
  size: PanelSize;
  elements: readonly PanelSlotElement[];
  options: Readonly<Record<string, unknown>>;
  position: PanelPosition;
}

export const toInterfaceElementId = (slotId: number, cardModelId: number, index: number) =>
  `${slotId}-${cardModelId}-${index}`;
