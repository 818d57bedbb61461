import { isRecord } from '../../../common/isRecord';
import { repeatChange } from '../../api/changes/repeatChange';
import type { Failure } from '../../api/client/serviceReply';
import { putVirtualSubcards } from '../../api/endpoints/virtualDevices';
import { DEFAULT_NODE_ID } from '../../foundation/config/pageKeys';
import { SubcardType } from '../../foundation/enums/cards';
import { BoardModelId, ModelId } from '../../foundation/enums/device';
import { formatMessage } from '../../foundation/messages/lookup';
import { readDeviceBaseInfo, readDeviceSubcardList, readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { SubcardRecord } from '../../foundation/types/device';
import { ensureInputSubcardModel, getTypedSubcardNames } from '../featureFiles/cardFeatures';

/** A slot of a virtual device, with the cards that it can hold. */
export interface VirtualSlot {
  slotId: number;
  cardType: SubcardType;
  /** The model of the card in the slot. It is `BoardModelId._100000` when the slot is empty. */
  modelId: number;
  options: readonly { modelId: number; name: string }[];
}

/** The configuration file of a model. The card models stand there by the type of card, such as "input". */
interface ModelConfig {
  slots: { slotId: number; cardType: SubcardType; type: string }[];
  cards: Record<string, number[]>;
}

/** Lists the models that can be played on this computer. There are none where the programs for that are missing. */
export async function listVirtualModels(): Promise<ModelId[]> {
  const answer = await window.desktopBridge?.readConfigJson({ isJson: true }).catch(() => undefined);
  const devices = isRecord(answer?.data) && Array.isArray(answer.data.devices) ? answer.data.devices : [];
  return devices.map(({ modelId }) => Number(modelId)).filter((modelId) => ModelId[modelId] !== undefined);
}

/** Reads the slots of a virtual device whose cards can be changed. */
export async function readVirtualSlots(sn: string, locale: string): Promise<VirtualSlot[]> {
  const device = readDeviceBaseInfo(sn);
  const description = readDeviceXml(sn);
  const config = device && (await readModelConfig(device.modelId));
  if (!device || !description || !config) return [];

  const types = [...new Set(config.slots.map(({ type }) => type))];
  const allCardsXmlData = { input: [], ...structuredClone(config.cards) };
  const named = types.map(async (type) =>
    (await getTypedSubcardNames(config.cards[type] ?? [], description, type, locale)).map((card) => ({
      ...card,
      type,
    })),
  );
  const allSubcardListInfo = (await Promise.all(named)).flat();
  ensureInputSubcardModel({
    modelId: device.modelId,
    consume: description,
    allSubcardListInfo,
    allCardsXmlData,
    deviceLang: locale,
    inputPrefix: '',
  });

  const cards = readDeviceSubcardList(sn);
  return config.slots.map(({ slotId, cardType, type }) => {
    const card = cards.find((one) => one.slotId === slotId);
    const offered = allSubcardListInfo.filter((one) => one.type === type);
    const isMissing = card && !offered.some(({ modelId }) => modelId === card.modelId);
    const options = isMissing ? [card, ...offered] : offered;
    return {
      slotId,
      cardType,
      modelId: card?.modelId ?? BoardModelId._100000,
      options: [
        ...options.map(({ modelId, name }) => ({ modelId, name: name || String(modelId) })),
        { modelId: BoardModelId._100000, name: formatMessage({ id: 'virtual-device-empty-slot' }) },
      ],
    };
  });
}

type Card = Pick<SubcardRecord, 'slotId' | 'modelId' | 'cardType'> & { name?: string };

/** Whether a slot holds a card. Cards of these two types have no name of their own. */
const holdsCard = ({ modelId, name, cardType }: Card) =>
  modelId !== BoardModelId._100000 &&
  (Boolean(name) || cardType === SubcardType.Mix || cardType === SubcardType.Unkonw);

/** Gives a virtual device other cards. Those in other slots stay, such as its main card. */
export async function changeVirtualCards(sn: string, slots: readonly VirtualSlot[]): Promise<Failure | undefined> {
  const isListed = ({ slotId }: SubcardRecord) => slots.some((slot) => slot.slotId === slotId);
  const others = readDeviceSubcardList(sn).filter((card) => !isListed(card));
  const chosen = slots.map(({ slotId, cardType, modelId, options }) => {
    return { slotId, cardType, modelId, name: options.find((option) => option.modelId === modelId)?.name };
  });
  const nodeId = readDeviceBaseInfo(sn)?.nodeId ?? DEFAULT_NODE_ID;
  const subcards = [...chosen, ...others]
    .filter(holdsCard)
    .map(({ slotId, modelId, cardType }) => ({ slotId, modelId, cardType }));
  return repeatChange(() => putVirtualSubcards({ nodeId, subcards }, { sn }));
}

async function readModelConfig(modelId: ModelId): Promise<ModelConfig | undefined> {
  const answer = await window.desktopBridge?.readConfigJson({ modelId }).catch(() => undefined);
  try {
    const config: unknown = JSON.parse(String(answer?.data));
    return isRecord(config) && Array.isArray(config.slots) && isRecord(config.cards)
      ? (config as unknown as ModelConfig)
      : undefined;
  } catch {
    return undefined;
  }
}
