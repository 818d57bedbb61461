import { IgmpVersion, SubcardOnlineState, SubcardType } from '../../../web/veskos/foundation/enums/cards';
import { FadeLever } from '../../../web/veskos/foundation/enums/deskConfig';
import {
  BoardModelId,
  DeviceSeriesType,
  DeviceSort,
  DeviceType,
  DeviceWorkMode,
  ModelId,
  NeutralConfigMode,
} from '../../../web/veskos/foundation/enums/device';
import { FiberState, PortWorkMode } from '../../../web/veskos/foundation/enums/ports';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import { PtpSyncStatus } from '../../../web/veskos/foundation/enums/synchronisation';
import type { NeutralEntry } from '../../../web/veskos/foundation/types/deviceSettings';
import type { DescriptionChanges } from './description';
import type { NodeSections, Subcard } from './sections';

type BaseInfo = NodeSections['baseInfo'];

/** What all devices of one model have in common. */
export interface DeviceModel {
  baseInfo: Pick<BaseInfo, 'modelId' | 'seriesType' | 'version'> & Partial<BaseInfo>;
  subcardList: Subcard[];
  powerSupplyCount: number;
  /** The name under which the device is sold, where that is not its maker's. */
  neutral?: NeutralEntry;
  /** How the description of the model differs, since some older models lack a document. */
  descriptionChanges?: DescriptionChanges;
}

export const MAIN_SLOT = 100;
const LINK_CARD_SLOT = 2;

/** The place of the first fibre connector of an all-in-one box, after its six inputs. */
const FIRST_FIBER_CONNECTOR = 6;

const CARD_MODELS = {
  input: 30976,
  /** A card that can take the interlacing out of only some of its inputs. */
  gateway: BoardModelId._31492,
  /** A card with the usual inputs, and LINK ports that lead to another device. */
  link: BoardModelId._31106,
  output: 31040,
  /** An output card on which each connector has a colour of its own. */
  colourOutput: BoardModelId._31041,
  /** An output card that sends video over IP on 100G fibre, and the same on SDI. */
  ipOutput: BoardModelId._31045,
  aux: 31044,
  /** An output card on which each SDI output shows another source of the device. */
  sdiMatrix: 30537,
  /** An input card with eight SDI channels, the first four of which can be HDMI instead. */
  eightChannels: BoardModelId._30982,
  /** An input card for one stream on two 25G fibres. */
  ipInput: BoardModelId._31489,
  /** A card that decodes IP cameras. */
  cameras: BoardModelId._31491,
  mvr: BoardModelId._31559,
  /** The input card of the frames, where two connectors make one input. */
  frameInput: 15728896,
  frameOutput: 15728897,
  frameMixed: 15728898,
  frameMixedDs: BoardModelId._15728933,
  /** A card that is newer than the console. */
  unknown: 65001,
};

/** The description of models that do not tell which slots they have. */
const WITHOUT_SLOTS: DescriptionChanges = {
  documents: { 'device/slot.xml': null, 'device/silkscreen.xml': null },
};

export const createCard = (slotId: number, modelId: number, cardType: SubcardType, name: string): Subcard => ({
  slotId,
  modelId,
  name,
  cardType,
  online: SubcardOnlineState.online,
  boardId: 0,
});

const IP_STREAM_SETTINGS: Partial<Subcard> = {
  ptpInfo: [
    {
      groupId: 0,
      syncEnable: OnOff.off,
      region: 127,
      masterSlaveSetup: 0,
      notifyMessageInterval: 0,
      syncMessageInterval: -3,
      delayMessageInterval: -3,
      syncStatus: PtpSyncStatus.closed,
      masterClockId: '',
      timeDiff: 0,
    },
  ],
  nmos: { controlInterface: 0, registerMode: 0 },
  fecEnable: OnOff.off,
  igmpVersion: IgmpVersion.V3,
};

const PTP_CLOCK = IP_STREAM_SETTINGS.ptpInfo;
/** The PTP clocks of a card with two fibres, one for each. */
const TWO_PTP_CLOCKS = [0, 1].flatMap((groupId) => PTP_CLOCK?.map((clock) => ({ ...clock, groupId })) ?? []);

/** The cards of the machine room that differ from those of the show, by slot. */
const OTHER_CARDS: Record<number, Partial<Subcard>> = {
  2: { modelId: BoardModelId._30983 },
  3: { modelId: BoardModelId._30984 },
  4: { modelId: BoardModelId._31488, ptpInfo: PTP_CLOCK },
  5: { modelId: BoardModelId._30977 },
  8: { modelId: CARD_MODELS.colourOutput },
  9: { ...IP_STREAM_SETTINGS, modelId: CARD_MODELS.ipOutput, ptpInfo: TWO_PTP_CLOCKS },
};

export const LARGE_PROCESSOR: DeviceModel = {
  baseInfo: {
    modelId: ModelId.Fyrn3,
    seriesType: DeviceSeriesType.Fyrn3,
    type: DeviceType.switch,
    sort: DeviceSort.videoSwitch,
    mode: { workMode: DeviceWorkMode.switch },
    dynamicRangConversion: { enable: OnOff.off },
    version: 'V1.5.0',
    linkIOStatus: [1, 1],
  },
  subcardList: [
    ...[0, 1, 2, 3, 4, 5].map((slot) =>
      createCard(
        slot,
        slot === LINK_CARD_SLOT ? CARD_MODELS.link : CARD_MODELS.input,
        SubcardType.Input,
        `In-${slot + 1}`,
      ),
    ),
    ...[6, 7, 8, 9].map((slot, index) => createCard(slot, CARD_MODELS.output, SubcardType.Output, `Out-${index + 1}`)),
    createCard(10, CARD_MODELS.mvr, SubcardType.MVR, 'MVR'),
    createCard(11, CARD_MODELS.aux, SubcardType.AUX, 'AUX'),
    createCard(MAIN_SLOT, ModelId.Fyrn3, SubcardType.Main, 'Main'),
  ],
  powerSupplyCount: 2,
};

/** The cards that only the machine room has, by the slot after which they are listed. */
const FURTHER_CARDS: Record<number, Subcard[]> = {
  5: [
    { ...createCard(12, CARD_MODELS.ipInput, SubcardType.Input, 'IP in'), ...IP_STREAM_SETTINGS },
    createCard(13, CARD_MODELS.cameras, SubcardType.Input, 'Cameras'),
    createCard(15, CARD_MODELS.gateway, SubcardType.Input, 'Decks'),
    createCard(16, CARD_MODELS.eightChannels, SubcardType.Input, 'SDI in'),
  ],
  11: [createCard(14, CARD_MODELS.sdiMatrix, SubcardType.AUX, 'SDI matrix')],
};

/** The large processor with one card of each kind, but no Link card. Nothing is plugged into its own LINK ports. */
export const MACHINE_ROOM: DeviceModel = {
  ...LARGE_PROCESSOR,
  baseInfo: { ...LARGE_PROCESSOR.baseInfo, linkIOStatus: [0, 0] },
  subcardList: LARGE_PROCESSOR.subcardList.flatMap((card) => [
    { ...card, ...OTHER_CARDS[card.slotId] },
    ...(FURTHER_CARDS[card.slotId] ?? []),
  ]),
};

export const ALL_IN_ONE_BOX: DeviceModel = {
  baseInfo: {
    modelId: ModelId.Yorv2,
    seriesType: DeviceSeriesType.Yorv,
    type: DeviceType.controlMerge,
    sort: DeviceSort.controlVideoMerge,
    mode: { workMode: DeviceWorkMode.controller2in1 },
    version: 'V1.3.2',
    senderCapacityInfo: { capacity: 0, topologyRouteMode: OnOff.off },
    bitRate: 8,
    yuvCompatibility: OnOff.off,
    fibers: [1, 2, 3, 4].map((fiberPortId, index) => ({
      fiberPortId,
      fiberPortIdObj: { slotId: MAIN_SLOT, connectorId: FIRST_FIBER_CONNECTOR + index },
      state: FiberState.send,
      loopSwitch: OnOff.off,
      workMode: PortWorkMode.none,
    })),
  },
  subcardList: [{ ...createCard(MAIN_SLOT, ModelId.Yorv2, SubcardType.Mix, 'Main'), ...IP_STREAM_SETTINGS }],
  powerSupplyCount: 1,
};

/** The LED box with plug-in cards, each of which sends to cabinets of its own. */
export const LED_SENDER: DeviceModel = {
  ...ALL_IN_ONE_BOX,
  subcardList: [
    ...[0, 1].map((slot) => createCard(slot, ModelId.Yorv2, SubcardType.Sender, `Sender-${slot + 1}`)),
    ...ALL_IN_ONE_BOX.subcardList,
  ],
};

/** An older box, which is sold without its maker's name. */
export const NEUTRAL_BOX: DeviceModel = {
  ...ALL_IN_ONE_BOX,
  baseInfo: { ...ALL_IN_ONE_BOX.baseInfo, modelId: ModelId.Yorv1 },
  subcardList: ALL_IN_ONE_BOX.subcardList.map((card) => ({ ...card, modelId: ModelId.Yorv1 })),
  neutral: { mode: NeutralConfigMode.neutral, modelName: '' },
};

/** An older large processor. It differs from the newer one in its name alone. */
const OLDER_PROCESSOR: DeviceModel = {
  ...LARGE_PROCESSOR,
  baseInfo: { ...LARGE_PROCESSOR.baseInfo, modelId: ModelId.Fyrn2, seriesType: DeviceSeriesType.Fyrn },
  subcardList: LARGE_PROCESSOR.subcardList.map((card) =>
    card.slotId === MAIN_SLOT ? { ...card, modelId: ModelId.Fyrn2 } : card,
  ),
};

/** Makes a model of a frame. The cards of a DS set say so in their names. */
function createFrame(modelId: ModelId, seriesType: DeviceSeriesType, setName = ''): DeviceModel {
  const card = (slot: number, model: number, type: SubcardType, name: string) =>
    createCard(slot, model, type, `${name}${setName}`);
  return {
    ...LARGE_PROCESSOR,
    baseInfo: { ...LARGE_PROCESSOR.baseInfo, modelId, seriesType },
    subcardList: [
      card(0, CARD_MODELS.frameInput, SubcardType.Input, 'In-1'),
      card(1, CARD_MODELS.frameInput, SubcardType.Input, 'In-2'),
      card(2, CARD_MODELS.frameOutput, SubcardType.Output, 'Out'),
      card(3, setName ? CARD_MODELS.frameMixedDs : CARD_MODELS.frameMixed, SubcardType.Mix, 'SDI'),
      card(MAIN_SLOT, modelId, SubcardType.Mix, 'Main'),
    ],
    descriptionChanges: WITHOUT_SLOTS,
  };
}

export const FRAME_SWITCHER = createFrame(ModelId.Selm2, DeviceSeriesType.Selm);
export const FRAME_PROCESSOR = createFrame(ModelId.Fyrn2, DeviceSeriesType.Fyrn);
export const FRAME_PROCESSOR_DS = createFrame(ModelId.Fyrn2, DeviceSeriesType.Fyrn, ' DS');

/** A box that takes cards of any kind. One of them is newer than the console, and one slot is empty. */
export const MIXED_CARD_BOX: DeviceModel = {
  ...ALL_IN_ONE_BOX,
  baseInfo: { ...ALL_IN_ONE_BOX.baseInfo, modelId: ModelId.KetlaPro, seriesType: DeviceSeriesType.Ketla },
  subcardList: [
    createCard(0, CARD_MODELS.frameInput, SubcardType.Input, 'Input card'),
    createCard(1, CARD_MODELS.frameOutput, SubcardType.Output, 'Output card'),
    createCard(2, CARD_MODELS.frameMixed, SubcardType.Mix, 'SDI card'),
    createCard(3, CARD_MODELS.unknown, SubcardType.Mix, 'Fibre card'),
    createCard(4, BoardModelId._100000, SubcardType.Unkonw, ''),
    createCard(MAIN_SLOT, ModelId.KetlaPro, SubcardType.Mix, 'Main'),
  ],
  descriptionChanges: WITHOUT_SLOTS,
};

/** A switcher that does not key its layers. */
export const SIMPLE_SWITCHER: DeviceModel = {
  ...LARGE_PROCESSOR,
  baseInfo: { ...LARGE_PROCESSOR.baseInfo, modelId: ModelId.Selm1, seriesType: DeviceSeriesType.Selm },
  subcardList: LARGE_PROCESSOR.subcardList.map((card) =>
    card.slotId === MAIN_SLOT ? { ...card, modelId: ModelId.Selm1 } : card,
  ),
};

/** A switcher whose layers can show its multiviewer. */
export const MATRIX_SWITCHER: DeviceModel = {
  ...LARGE_PROCESSOR,
  baseInfo: { ...LARGE_PROCESSOR.baseInfo, modelId: ModelId.Tavik, seriesType: DeviceSeriesType.Tavik },
  subcardList: LARGE_PROCESSOR.subcardList.map((card) =>
    card.slotId === MAIN_SLOT ? { ...card, modelId: ModelId.Tavik } : card,
  ),
};

export const SMALL_DEVICE: DeviceModel = {
  baseInfo: {
    modelId: ModelId.OrlanMini,
    seriesType: DeviceSeriesType.OrlanMini,
    version: 'V1.1.0',
    fadeLever: FadeLever.tbar,
  },
  subcardList: [],
  powerSupplyCount: 1,
};

/** A small desk that has a fader in the place of the T-bar, and saves no presets. */
export const SMALL_FADER_DEVICE: DeviceModel = {
  ...SMALL_DEVICE,
  baseInfo: { ...SMALL_DEVICE.baseInfo, fadeLever: FadeLever.fader },
};

/** The models that can be played as virtual devices. */
export const VIRTUAL_MODELS = [LARGE_PROCESSOR, ALL_IN_ONE_BOX, OLDER_PROCESSOR];
