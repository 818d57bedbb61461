// Cards that are built into some models, which therefore do not report them.
import { InterfaceCategory, InterfaceType, ModelId } from './enums';

export interface FixedConnector {
  type: InterfaceType;
  /** The position of the connector on the card. */
  index: number;
  interfaceId?: string;
}

/** A card among the others of its device, or a group of connectors. What is absent follows from the device. */
export interface FixedCard {
  name?: string;
  logicGroupIndex?: number;
  logicGroupType?: InterfaceCategory;
  index?: number;
  slotType?: InterfaceCategory;
  connectors?: readonly FixedConnector[];
  subcard?: { modelId?: number; name?: string; connectors: readonly FixedConnector[] };
}

export type FixedCardName = 'AUX' | 'MVR' | 'OPT' | 'Power' | 'Genlock' | 'AUDIO' | 'DANTE';

export const makeFixedInterfaceId = (slotOrGroup: number, modelId: number, connectorIndex: number) =>
  `${slotOrGroup}-${modelId}-${connectorIndex}`;

const { HDMI_1_3, Fiber_40G, SDI_12G, power, audio_in, audio_out, ETH } = InterfaceType;

const POWER_CARD_NAME = '电源卡';
const POWER_CARD_MODEL = 15728640;
const LARGE_OPT_CARD_MODEL = 15728898;
const SMALL_OPT_CARD_MODEL = 15728900;
/** The card that brings sound beside its fibres. */
const AUDIO_CARD_MODEL = 15728933;

const AUX_GROUP = { name: 'AUX', logicGroupIndex: 5, logicGroupType: InterfaceCategory.AUX };
const MVR_GROUP = { name: 'MVR', logicGroupIndex: 4, logicGroupType: InterfaceCategory.MVR };
const OPT_GROUP = { name: 'OPT', logicGroupIndex: 4, logicGroupType: InterfaceCategory.OPT };

/** Makes a row of connectors of one type, whose ids begin with the same two numbers. */
const row = (type: InterfaceType, first: number, last: number, [slotOrGroup, modelId]: [number, number]) =>
  Array.from({ length: last - first + 1 }, (_, step) => ({
    type,
    index: first + step,
    interfaceId: makeFixedInterfaceId(slotOrGroup, modelId, first + step),
  }));

/** Makes a connector to which nothing refers, so any id will do that no other has. */
const unnumbered = (type: InterfaceType, index: number) => ({ type, index, interfaceId: String(Math.random()) });

const genlockConnectors = () => [unnumbered(SDI_12G, 0), unnumbered(SDI_12G, 1)];

const largeModel = (modelId: ModelId, Power: FixedCard) => ({
  AUX: { ...AUX_GROUP, connectors: row(HDMI_1_3, 9, 12, [100, modelId]) },
  MVR: { ...MVR_GROUP, connectors: row(HDMI_1_3, 8, 8, [100, modelId]) },
  OPT: { ...OPT_GROUP, connectors: row(Fiber_40G, 8, 15, [3, LARGE_OPT_CARD_MODEL]) },
  Power,
  Genlock: { slotType: InterfaceCategory.Genlock, subcard: { connectors: genlockConnectors() } },
});

const smallModel = (modelId: ModelId) => ({
  AUX: { ...AUX_GROUP, connectors: row(HDMI_1_3, 9, 10, [100, modelId]) },
  MVR: { ...MVR_GROUP, connectors: row(HDMI_1_3, 8, 8, [100, modelId]) },
  OPT: { logicGroupType: InterfaceCategory.OPT, connectors: row(Fiber_40G, 4, 7, [0, SMALL_OPT_CARD_MODEL]) },
  Power: { name: POWER_CARD_NAME, slotType: InterfaceCategory.power, connectors: [{ type: power, index: 0 }] },
  Genlock: { name: 'Genlock', slotType: InterfaceCategory.Genlock, connectors: genlockConnectors() },
});

/** The built-in cards by the id of their model. One of the ids is that of a card, which carries its own. */
export const FIXED_CARDS: Readonly<Partial<Record<number, Partial<Record<FixedCardName, FixedCard>>>>> = {
  [ModelId.Selm2]: largeModel(ModelId.Selm2, {
    name: POWER_CARD_NAME,
    index: 110,
    slotType: InterfaceCategory.power,
    subcard: { modelId: POWER_CARD_MODEL, name: POWER_CARD_NAME, connectors: [unnumbered(power, 0)] },
  }),
  [ModelId.Fyrn2]: largeModel(ModelId.Fyrn2, {
    slotType: InterfaceCategory.power,
    subcard: { connectors: [unnumbered(power, 0)] },
  }),
  [ModelId.Fyrn1]: smallModel(ModelId.Fyrn1),
  [ModelId.Selm1]: smallModel(ModelId.Selm1),
  [AUDIO_CARD_MODEL]: {
    OPT: { ...OPT_GROUP, connectors: row(Fiber_40G, 8, 15, [3, AUDIO_CARD_MODEL]) },
    AUDIO: {
      logicGroupType: InterfaceCategory.audio,
      connectors: [...row(audio_in, 16, 17, [3, AUDIO_CARD_MODEL]), ...row(audio_out, 18, 19, [3, AUDIO_CARD_MODEL])],
    },
    DANTE: { logicGroupType: InterfaceCategory.dante, connectors: row(ETH, 20, 21, [3, AUDIO_CARD_MODEL]) },
  },
};
