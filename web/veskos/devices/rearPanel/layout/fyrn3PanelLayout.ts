/*
 * Draws the rear panel of one model from constants, without asking a device. Small helpers turn
 * connector numbers into places and ids, card wraps the connectors of one slot, and the layout at
 * the end gathers the cards. Everything is built once, when the module loads, so the constants and
 * arrow functions must stand above the cards that use them. The result is one shared object, which
 * completeFixedSlots clones before it changes anything. buildPanelLayout takes the place and size
 * of the main card from it and draws the contents anew.
 */
import { ConnectorPluginMode, PanelCardType, SubcardOnlineState } from '../../../foundation/enums/cards';
import { ModelId } from '../../../foundation/enums/device';
import { InterfaceType } from '../../../foundation/enums/interface';
import {
  type PanelContentSize,
  type PanelElement,
  PanelElementType,
  type PanelLayout,
  type PanelSlotElement,
  toInterfaceElementId,
} from './panelLayout';
import { connectorPart, groupPart, iconsOf } from './panelParts';

const { HDMI_2_0: HDMI, DP_1_2: DP, SDI_3G, SDI_12G, ETH, USB3, Fiber_10G, power } = InterfaceType;

const PLUG = { width: 34, height: 12 };
const ROUND = { width: 24, height: 28 };
const NET_PORT = { width: 34, height: 28 };
/**
 * The distance between the left edges of neighbouring connectors, on the card as well as within a
 * group.
 */
const PITCH = 43;
const FIRST_LEFT = 45;
const ROW_TOP = 34;

/**
 * The place on the card for a connector number: number 2 stands at 45 + 2 * 43 = 131. Places
 * within a group start from zero instead.
 */
const placeAt = (column: number) => ({ left: FIRST_LEFT + column * PITCH, top: ROW_TOP });
const sizeOf = (type: InterfaceType) => (type === HDMI || type === DP ? PLUG : ROUND);

/**
 * Left and width add up to the width of the card, here 37 + 367 = 404, and for the wide cards 37 +
 * 458 = 495. Change them together with the card sizes.
 */
const inputMask = { top: 1, left: 37, width: 367, height: 94 };
const outputMask = { top: 1, left: 37, width: 458, height: 94 };
const iconPlace = { top: 74, left: 11 };

interface CardRow {
  slotId: number;
  model: number;
  type: InterfaceType;
  /**
   * The number of the first connector, which also decides its column.
   */
  from: number;
  count: number;
  others?: Partial<PanelElement>;
}

/** Makes single connectors side by side. Their columns go on from their number. */
const row = ({ slotId, model, type, from, count, others }: CardRow): PanelElement[] =>
  Array.from({ length: count }, (_, at) =>
    connectorPart(toInterfaceElementId(slotId, model, from + at), type, placeAt(from + at), sizeOf(type), others),
  );

/**
 * Makes one group of connectors with consecutive numbers. In slot 0, card 30982 with HDMI and DP
 * from 2 gets the id "0-30982-2:2-3" and the template id "30982-2:2-3", the same form that layOut
 * gives. A templateKind lets a group use the template of another kind while keeping its own, as
 * 1144 does with 1143.
 */
function joined(
  slotId: number,
  model: number,
  kind: number,
  from: number,
  types: readonly InterfaceType[],
  templateKind = kind,
): PanelElement {
  const numbers = types.map((_, at) => from + at).join('-');
  const elements = types.map((type, at) =>
    connectorPart(toInterfaceElementId(slotId, model, from + at), type, { left: at * PITCH, top: 0 }, sizeOf(type)),
  );
  // The last connector counts with the width of a plug, so a pair is 43 + 34 = 77 wide. The
  // tallest connector sets the height.
  const size = {
    width: (types.length - 1) * PITCH + 34,
    height: Math.max(...types.map((type) => sizeOf(type).height)),
  };
  const templateId = `${model}-${from}:${numbers}`;
  return groupPart(`${slotId}-${templateId}`, kind, placeAt(from), size, elements, { templateId, templateKind });
}

interface CardFrame {
  slotId: number;
  model: number;
  cardType: PanelCardType;
  position: PanelElement['position'];
  size: PanelElement['size'];
  contentSize?: PanelContentSize;
  elements: readonly PanelElement[];
  others?: Partial<PanelSlotElement>;
}

/**
 * The id puts the model before the slot, as in "30982-0", while the ids of connectors begin with
 * the slot. The fields in others come last and so replace any of those above.
 */
const card = ({
  slotId,
  model,
  cardType,
  position,
  size,
  contentSize,
  elements,
  others,
}: CardFrame): PanelSlotElement => ({
  id: `${model}-${slotId}`,
  type: PanelElementType.cardSlot,
  subType: model,
  slotId,
  cardType,
  position,
  size,
  online: SubcardOnlineState.online,
  isOnLine: true,
  supportVirtualDevice: false,
  verticalDevice: false,
  background: { enable: false },
  contentSize,
  customElement: {
    id: cardType === PanelCardType.main ? `1-${model}` : String(model),
    type: PanelElementType.cardSlot,
    subType: model,
    size,
    position: { left: 0, top: 0 },
    options: {},
    onlineSize: contentSize,
    elements,
  },
  ...others,
});

/**
 * Numbers 0 to 7 are used without a gap, so each connector has a column of its own.
 */
const inputCard = (slotId: number, top: number): PanelSlotElement => {
  const model = 30982;
  return card({
    slotId,
    model,
    cardType: PanelCardType.input,
    position: { left: 16, top },
    size: { width: 404, height: 95 },
    contentSize: { mask: inputMask, icon: iconPlace },
    elements: [
      ...row({ slotId, model, type: HDMI, from: 0, count: 2 }),
      joined(slotId, model, 1143, 2, [HDMI, DP]),
      joined(slotId, model, 1144, 4, [HDMI, DP], 1143),
      ...row({ slotId, model, type: SDI_12G, from: 6, count: 2 }),
    ],
  });
};

/**
 * Makes a card of the right column. Its left edge is 16 + 404 + 3, just beside the input cards.
 * The tops are 98 apart, a height of 95 and a gap of 3.
 */
const wideCard = (frame: Omit<CardFrame, 'size' | 'contentSize' | 'position'> & { top: number }): PanelSlotElement =>
  card({
    ...frame,
    position: { left: 423, top: frame.top },
    size: { width: 495, height: 95 },
    contentSize: { mask: outputMask, icon: iconPlace },
  });

/**
 * Connectors 6 and 7 cannot be selected. Their ids have four parts, unlike those of
 * toInterfaceElementId, and their icons are those of set 98 instead of the HDMI ones.
 */
const linkCard = wideCard({
  slotId: 2,
  model: 31106,
  cardType: PanelCardType.input,
  top: 10,
  elements: [
    ...row({ slotId: 2, model: 31106, type: HDMI, from: 0, count: 2 }),
    joined(2, 31106, 1156, 2, [HDMI, DP]),
    joined(2, 31106, 1157, 4, [HDMI, DP]),
    ...[6, 7].map((number) =>
      connectorPart(`2-2-31106-${number}`, HDMI, placeAt(number), PLUG, { supportSelect: false, state: iconsOf(98) }),
    ),
  ],
  others: { supportChangeCard: true, background: { enable: true, type: 31106, direction: 'Horizontal' } },
});

/**
 * Pair 3 has the kind 1151 and holds numbers 6 and 7. The fibre connectors 8 to 15 form a second
 * line that starts again at the first column, which is why they are not made with row: it would
 * put number 8 at 389 in the upper line.
 */
const outputCard = wideCard({
  slotId: 3,
  model: 31043,
  cardType: PanelCardType.output,
  top: 108,
  elements: [
    ...[0, 1, 2, 3].map((pair) => joined(3, 31043, 1148 + pair, 2 * pair, [HDMI, HDMI])),
    ...Array.from({ length: 8 }, (_, at) =>
      connectorPart(
        toInterfaceElementId(3, 31043, 8 + at),
        Fiber_10G,
        { left: FIRST_LEFT + at * PITCH, top: 60 },
        ROUND,
        { rotate: 180 },
      ),
    ),
  ],
});

const auxCard = wideCard({
  slotId: 4,
  model: 31044,
  cardType: PanelCardType.AUX,
  top: 206,
  elements: [
    ...row({ slotId: 4, model: 31044, type: HDMI, from: 0, count: 4 }),
    joined(4, 31044, 1152, 4, [SDI_12G, SDI_12G, SDI_12G, SDI_12G]),
  ],
});

const MAIN = ModelId.Fyrn3;

/** Makes two network connectors side by side. */
const netPorts = (kind: number, first: number, left: number, isSelectable: boolean) =>
  groupPart(
    `100-${MAIN}-${first}:${first}-${first + 1}`,
    kind,
    { left, top: 16 },
    { width: 74, height: 24 },
    [first, first + 1].map((number, at) =>
      connectorPart(`100-${number}-${ETH}`, ETH, { left: at * 40, top: 0 }, NET_PORT, { supportSelect: isSelectable }),
    ),
    { supportSelect: isSelectable, groupPosition: { left: -2, top: 0 } },
  );

/**
 * The type of the connector differs from its icon set, 78, so its state is passed explicitly.
 * Otherwise connectorPart would form the icon names from 87.
 */
const genlockType = 87;
const onlySignals = ['noSignal', 'haveSignal', 'disabled', 'superload', 'astableSignal'] as const;
const fanIcons = { noSignal: 'icon-fan-noSignal', haveSignal: 'icon-fan-haveSignal' };

/**
 * The power supplies and fans have negative places, so they are drawn outside this card, below the
 * input cards. The fans begin at 304 - 24 = 280, where RESERVED in buildPanelLayout starts for the
 * left column, so moving this card calls for a change there too.
 */
const mainCard = card({
  slotId: 100,
  model: MAIN,
  cardType: PanelCardType.main,
  position: { left: 424, top: 304 },
  size: { width: 494, height: 62 },
  elements: [
    netPorts(1146, 3000, 11, false),
    groupPart(
      `100-${MAIN}-0:0-1`,
      1155,
      { left: 99, top: 34 },
      { width: 73, height: 10 },
      [0, 1].map((number) =>
        connectorPart(toInterfaceElementId(100, MAIN, number), HDMI, { left: number * PITCH, top: 0 }, PLUG),
      ),
      { templateKind: 1154 },
    ),
    connectorPart(
      '100-2-56',
      genlockType,
      { left: 191, top: 33 },
      { width: 30, height: 14 },
      {
        state: iconsOf(78, onlySignals),
      },
    ),
    connectorPart(`100-1-${USB3}`, USB3, { left: 232, top: 23 }, { width: 28, height: 12 }, { rotate: 90 }),
    netPorts(1147, 3002, 269, true),
    connectorPart(`100-${MAIN}-8`, SDI_3G, { left: 363, top: 16 }, ROUND),
    groupPart(
      `100-${MAIN}-5000:5000-5001`,
      1145,
      { left: 411, top: 16 },
      { width: 68, height: 28 },
      [0, 1].map((at) =>
        connectorPart(toInterfaceElementId(100, MAIN, 5000 + at), SDI_3G, { left: at * 44, top: 0 }, ROUND),
      ),
    ),
    ...[-307, -137].map((left, number) =>
      connectorPart(
        `99-${number}-${power}`,
        power,
        { left, top: -20 },
        { width: 50, height: 34 },
        {
          rotate: -90,
          supportSelect: false,
        },
      ),
    ),
    ...[-365, -196].map((left, number) =>
      connectorPart(
        `fan-99-${number}-${power}`,
        InterfaceType.fan,
        { left, top: -24 },
        { width: 40, height: 40 },
        {
          supportSelect: false,
          state: fanIcons,
          options: { className: 'animation-interface' },
        },
      ),
    ),
  ],
});

/** The rear panel that every device of this model has at the least. */
export const fyrn3PanelLayout: PanelLayout = {
  id: 'fyrn3',
  description: 'Fyrn3',
  supportSelect: false,
  type: 0,
  subType: ModelId.Fyrn3,
  connectorPluginMode: ConnectorPluginMode.plugin_type,
  size: { width: 934, height: 376 },
  elements: [mainCard, inputCard(0, 10), inputCard(1, 108), linkCard, outputCard, auxCard],
  options: {},
  position: { left: 0, top: 0 },
};
