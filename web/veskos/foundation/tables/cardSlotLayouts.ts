// The places of the cards in some models, which do not describe them themselves.
import { BoardModelId, ModelId } from '../enums/device';
import { InterfaceCategory, InterfaceType } from '../enums/interface';

interface SlotConnector {
  type: InterfaceType;
  /** The connector's number on the card. */
  index: number;
  interfaceId?: string;
}

/** The connectors of a card that form one logical input or output. */
export interface CardTemplate {
  name: string;
  /** The group's place on the card. */
  logicGroupIndex: number;
  logicGroupType: InterfaceCategory;
  connectors: readonly SlotConnector[];
}

interface CardSlot {
  name: string;
  /** The number of the slot. 100 is the main control card, and 110 the power supply. */
  index: number;
  slotType: InterfaceCategory;
  subcard: {
    modelId: number;
    name: string;
    connectorsGroup?: readonly CardTemplate[];
    /** The connectors of the power supply, which has no groups. */
    connectors?: readonly SlotConnector[];
  };
}

export interface CardSlotLayout {
  modelId: ModelId;
  /** The slots in the order in which they are shown. */
  Slots: readonly CardSlot[];
}

const { DP_1_2, HDMI_1_3, HDMI_2_0, SDI_12G, Fiber_40G } = InterfaceType;
const { Mix, Input, Output, AUX, MVR, OPT } = InterfaceCategory;

const MAIN_SLOT = 100;
const POWER_CARD = 15_728_640;
const INPUT_CARD = 15_728_896;
const OUTPUT_CARD = 15_728_897;
const MIXED_CARD = 15_728_898;

type FixedPlace = readonly [slot: number, card: number];

const connectorsAt = (type: InterfaceType, indexes: readonly number[], place?: FixedPlace): SlotConnector[] =>
  indexes.map((index) => ({ type, index, ...(place && { interfaceId: [...place, index].join('-') }) }));

const template = (
  name: string,
  logicGroupIndex: number,
  logicGroupType: InterfaceCategory,
  connectors: readonly SlotConnector[],
): CardTemplate => ({ name, logicGroupIndex, logicGroupType, connectors });

/** Makes groups of two connectors each. The types repeat from group to group. */
const pairs = (name: string, first: number, count: number, type: InterfaceCategory, types: readonly InterfaceType[]) =>
  Array.from({ length: count }, (_, place) =>
    template(
      `${name} ${first + place}`,
      place,
      type,
      types.map((one, at) => ({ type: one, index: 2 * place + at })),
    ),
  );

const powerSlot: CardSlot = {
  name: '电源卡',
  index: 110,
  slotType: InterfaceCategory.power,
  subcard: {
    modelId: POWER_CARD,
    name: '电源卡',
    connectors: [{ type: InterfaceType.power, index: 0, interfaceId: `power-${Math.random().toString(36).slice(2)}` }],
  },
};

function mainSlot(modelId: ModelId): CardSlot {
  const place = [MAIN_SLOT, modelId] as const;
  return {
    name: '主控卡',
    index: MAIN_SLOT,
    slotType: Mix,
    subcard: {
      modelId,
      name: 'Selm2主控卡: INPUT 1-4, MVR, AUX',
      connectorsGroup: [
        ...pairs('Input', 1, 4, Input, [DP_1_2, HDMI_2_0]),
        template('MVR', 4, MVR, connectorsAt(HDMI_1_3, [8], place)),
        template('AUX', 5, AUX, connectorsAt(HDMI_1_3, [9, 10, 11, 12], place)),
      ],
    },
  };
}

const inputSlot = (index: number, name: string, first: number): CardSlot => ({
  name: '输入卡',
  index,
  slotType: Mix,
  subcard: { modelId: INPUT_CARD, name, connectorsGroup: pairs('Input', first, 2, Input, [DP_1_2, HDMI_2_0]) },
});

const outputSlot: CardSlot = {
  name: '输出卡',
  index: 2,
  slotType: Mix,
  subcard: {
    modelId: OUTPUT_CARD,
    name: '输出卡',
    connectorsGroup: pairs('Output', 1, 4, Output, [HDMI_2_0, HDMI_2_0]),
  },
};

const fibreSlot = (modelId: number, groups: readonly CardTemplate[]): CardSlot => ({
  name: '输入卡，光口',
  index: 3,
  slotType: Mix,
  subcard: {
    modelId,
    name: '输入卡和光口',
    connectorsGroup: [
      ...groups,
      template('OPT', 4, OPT, connectorsAt(Fiber_40G, [8, 9, 10, 11, 12, 13, 14, 15], [3, modelId])),
    ],
  },
});

const createLayout = (modelId: ModelId, lastSlot: CardSlot): CardSlotLayout => ({
  modelId,
  Slots: [
    powerSlot,
    mainSlot(modelId),
    inputSlot(0, '输入卡INPUT 5-6', 5),
    inputSlot(1, '输入卡INPUT 7-8', 7),
    outputSlot,
    lastSlot,
  ],
});

const sdiInputSlot = fibreSlot(MIXED_CARD, pairs('Input', 9, 4, Input, [SDI_12G, SDI_12G]));

const single = (name: string, place: number, type: InterfaceCategory) =>
  template(name, place, type, connectorsAt(SDI_12G, [place]));

const sdiMixedSlot = fibreSlot(BoardModelId._15728933, [
  ...[0, 1, 2, 3].map((place) => single(`Input ${9 + place}`, place, Input)),
  ...[4, 5, 6, 7].map((place) => single('OUTPUT', place, Output)),
]);

const cardSlotLayoutA = createLayout(ModelId.Selm2, sdiInputSlot);
const cardSlotLayoutB = createLayout(ModelId.Fyrn2, sdiInputSlot);
/** The layout of a DS set, whose last card also has outputs. */
const cardSlotLayoutC = createLayout(ModelId.Fyrn2, sdiMixedSlot);

export const cardSlotLayouts = { cardSlotLayoutA, cardSlotLayoutB, cardSlotLayoutC };
