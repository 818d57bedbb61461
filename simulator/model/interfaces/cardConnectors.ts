import { SubcardType } from '../../../web/veskos/foundation/enums/cards';
import { BoardModelId, ModelId } from '../../../web/veskos/foundation/enums/device';
import { InterfaceCategory, InterfaceType } from '../../../web/veskos/foundation/enums/interface';
import type { InterfaceRecord } from '../../../web/veskos/foundation/types/interface';
import { type Connector, createInterface } from './createInterface';

interface Card {
  slotId: number;
  modelId: number;
  cardType: number;
}

/** Connectors of one category on a card. Their ids go on from card to card. */
interface Row {
  label: string;
  category: InterfaceCategory;
  firstId: number;
  types: InterfaceType[];
  /** Whether the last connector is the backup of the one before it. */
  endsInPair?: boolean;
  /** Where the connectors lie on the card, when they are not side by side. */
  positions?: number[];
  /** Groups of which only some connectors can work at once. Each takes the next connectors of the row. */
  choices?: Choice[];
  /** The connectors that carry one bandwidth together, by their places in the row. */
  sharing?: number[];
  /** The connector that carries the sound of one channel only, by its place in the row. */
  monoAt?: number;
}

interface Choice {
  size: number;
  /** How many connectors of the group work. On a new card these are the first. */
  selectNum: number;
}

const {
  HDMI_2_0: HDMI,
  SDI_12G: SDI,
  DP_1_2: DP,
  DVI_DL: DVI,
  InterSource,
  Fiber_10G,
  Fiber_40G,
  HDMI_1_3,
  Fiber_25G: IP,
  OPT,
  Fiber_100G,
  ETH,
  audio_in,
  audio_out,
  RS232,
  USB3,
} = InterfaceType;
const { Input, Output, MVR, AUX, Audio, dante, FIBERSEND, Communication, OPT: OPT_PORT } = InterfaceCategory;

const ROWS: Record<number, Row[]> = {
  [SubcardType.Input]: [{ label: 'IN', category: Input, firstId: 1, types: [HDMI, SDI] }],
  [SubcardType.Output]: [
    { label: 'OUT', category: Output, firstId: 101, types: [HDMI, HDMI, HDMI, HDMI, SDI, SDI, SDI, SDI] },
  ],
  [SubcardType.MVR]: [{ label: 'MVR', category: MVR, firstId: 201, types: [HDMI, HDMI] }],
  [SubcardType.AUX]: [{ label: 'AUX', category: AUX, firstId: 211, types: [HDMI, HDMI, DP, DP] }],
  [SubcardType.Main]: [
    { label: 'DANTE', category: dante, firstId: 301, types: [ETH, ETH], endsInPair: true },
    {
      label: 'AUDIO',
      category: Audio,
      firstId: 311,
      types: [audio_in, audio_in, audio_out, audio_out],
      positions: [16, 17, 18, 19],
      monoAt: 1,
    },
    { label: 'COM', category: Communication, firstId: 321, types: [RS232], positions: [4] },
  ],
  [SubcardType.Mix]: [
    { label: 'IN', category: Input, firstId: 1, types: [HDMI, HDMI, DP, SDI, IP, IP], endsInPair: true },
    { label: 'OPT', category: FIBERSEND, firstId: 101, types: [OPT, OPT, OPT, OPT] },
  ],
};

const FRAME_FIBRE: Row = { label: 'OPT', category: OPT_PORT, firstId: 171, types: Array(8).fill(Fiber_40G) };

/** The cards that have other connectors than those of their kind. */
const ROWS_OF_MODEL: Record<number, Row[]> = {
  [BoardModelId._31045]: [
    {
      label: 'IP OUT',
      category: Output,
      firstId: 161,
      types: [Fiber_100G, Fiber_100G, SDI, SDI, SDI, SDI],
      positions: [0, 1, 8, 9, 10, 11],
    },
  ],
  /** The cameras of this card come in through the network, and not through a connector. */
  [BoardModelId._31491]: [],
  [BoardModelId._31489]: [{ label: 'IP IN', category: Input, firstId: 61, types: [IP, IP], endsInPair: true }],
  30537: [{ label: 'SDI', category: AUX, firstId: 221, types: [SDI, SDI, SDI, SDI] }],
  [BoardModelId._30977]: [
    { label: 'IN', category: Input, firstId: 51, types: [DP, DVI, HDMI, HDMI, InterSource, USB3], sharing: [2, 3] },
  ],
  [BoardModelId._30982]: [
    {
      label: 'IN',
      category: Input,
      firstId: 81,
      types: [SDI, HDMI, SDI, HDMI, SDI, HDMI, SDI, HDMI, SDI, SDI, SDI, SDI],
      choices: Array(4).fill({ size: 2, selectNum: 1 }),
    },
  ],
  [BoardModelId._30983]: [
    {
      label: 'IN',
      category: Input,
      firstId: 21,
      types: [HDMI, HDMI, SDI, SDI],
      positions: [7, 8, 9, 10],
      choices: [{ size: 4, selectNum: 2 }],
    },
  ],
  [BoardModelId._30984]: [
    {
      label: 'IN',
      category: Input,
      firstId: 31,
      types: [HDMI, DP, HDMI, DP],
      choices: [
        { size: 2, selectNum: 1 },
        { size: 2, selectNum: 1 },
      ],
    },
  ],
  [BoardModelId._31492]: [{ label: 'IN', category: Input, firstId: 71, types: [SDI, SDI, SDI, SDI] }],
  15728896: [{ label: 'IN', category: Input, firstId: 11, types: [DP, HDMI, DP, HDMI] }],
  15728897: [{ label: 'OUT', category: Output, firstId: 101, types: Array(8).fill(HDMI) }],
  15728898: [{ label: 'IN', category: Input, firstId: 21, types: Array(8).fill(SDI) }, FRAME_FIBRE],
  [BoardModelId._15728933]: [
    { label: 'IN', category: Input, firstId: 21, types: Array(4).fill(SDI) },
    { label: 'OUT', category: Output, firstId: 111, types: Array(4).fill(SDI) },
    FRAME_FIBRE,
  ],
  /** The console does not know this card, and the device tells it of no connectors. */
  65001: [],
  [BoardModelId._31488]: [
    { label: 'IN', category: Input, firstId: 41, types: [SDI, SDI, SDI, SDI], choices: [{ size: 4, selectNum: 2 }] },
    { label: 'OPT', category: OPT_PORT, firstId: 171, types: [Fiber_10G] },
  ],
};

/** The connectors on the main card of a frame. */
const FRAME_MAIN: Row[] = [
  { label: 'IN', category: Input, firstId: 1, types: [DP, HDMI, DP, HDMI, DP, HDMI, DP, HDMI] },
  { label: 'MVR', category: MVR, firstId: 201, types: [HDMI_1_3] },
  { label: 'AUX', category: AUX, firstId: 211, types: [HDMI_1_3, HDMI_1_3, HDMI_1_3, HDMI_1_3] },
];

const ROWS_OF_MIXED_CARD: Record<number, Row[]> = {
  [ModelId.Selm2]: FRAME_MAIN,
  [ModelId.Fyrn2]: FRAME_MAIN,
  [ModelId.KetlaPro]: [
    { label: 'OPT', category: FIBERSEND, firstId: 121, types: [OPT, OPT, OPT, OPT], positions: [6, 7, 8, 9] },
  ],
};

const getRows = ({ modelId, cardType }: Card) =>
  (cardType === SubcardType.Mix ? ROWS_OF_MIXED_CARD[modelId] : undefined) ??
  ROWS_OF_MODEL[modelId] ??
  ROWS[cardType] ??
  [];

/** The connectors of all these cards as they leave the factory. */
export function createInterfaces(device: { sn: string; mac: string }, cards: Card[]): InterfaceRecord[] {
  return cards.flatMap((card) => {
    const sameKind = cards.filter((other) => getRows(other) === getRows(card));
    // Cards of several kinds may be labelled alike, and are then counted together.
    const sameLabel = cards.filter((other) => getRows(other)[0]?.label === getRows(card)[0]?.label);
    const firstSlot = Math.min(...sameLabel.map(({ slotId }) => slotId));
    const cardNumber = sameLabel.length > 1 ? card.slotId - firstSlot + 1 : undefined;
    return listConnectors(card, sameKind.indexOf(card), cardNumber).map((connector) =>
      createInterface(device, card, connector),
    );
  });
}

function listConnectors(card: Card, cardIndex: number, cardNumber: number | undefined): Connector[] {
  return getRows(card)
    .flatMap(({ label, category, firstId, types, endsInPair, positions, choices = [], sharing = [], monoAt }) => {
      const rowId = firstId + cardIndex * types.length;
      return types.map((type, index) => ({
        interfaceId: rowId + index,
        type,
        category,
        alias: `${label} ${cardNumber ? `${cardNumber}-` : ''}${index + 1}`,
        isBackup: endsInPair && index === types.length - 1,
        position: positions?.[index],
        choice: findChoice(choices, index),
        physicalGroupId: sharing.includes(index) ? rowId + Math.min(...sharing) : undefined,
        isMono: index === monoAt,
      }));
    })
    .map(({ position, ...connector }, index) => ({ ...connector, connectorId: position ?? index }));
}

/** The group of a connector that can be chosen. The groups of a card count from 1. */
function findChoice(choices: Choice[], index: number): Connector['choice'] {
  let first = 0;
  for (const [at, { size, selectNum }] of choices.entries()) {
    if (index < first + size) return { groupId: at + 1, isChosen: index - first < selectNum };
    first += size;
  }
  return undefined;
}

/** How many connectors of a group may work at once. */
export const getSelectNum = (card: Card, groupId: number) =>
  getRows(card).flatMap(({ choices = [] }) => choices)[groupId - 1]?.selectNum;
