import { BoardModelId, ModelId } from '../../foundation/enums/device';
import { getCardModelName } from '../cards/describedCardNames';
import type { Description } from '../utils/xml/readers';
import { listsModel } from './deviceFeatures';
import { UiFeatureXmlParser } from './UiFeatureXmlParser';

interface ModelList {
  ModelId?: readonly (number | string)[];
}

/** The file "cardFeatures.xml". */
export interface CardFeatures {
  subcardnames?: { SubcardName?: readonly (ModelList & { type?: string })[] };
  subcardAttribute?: { [Name in 'NewInterlaced' | 'NewInterfaceSelector' | 'CloseShowGroupName']?: ModelList };
}

// Reads the features. An unreadable file means none, and the reader has logged it.
const readCardFeatures = async (): Promise<CardFeatures> =>
  (await UiFeatureXmlParser.getInstance()).parseFromUiFeature<CardFeatures>('cardFeatures.xml').catch(() => ({}));

/** The differences in the panel of a card, by its model. */
export interface CardPanelFlags {
  supportNewInterlaced: boolean;
  supportNewInterfaceSelector: boolean;
  closeShowGroupName: boolean;
}

export async function readCardPanelFlags(modelId: number): Promise<CardPanelFlags> {
  const { subcardAttribute = {} } = await readCardFeatures();
  const lists = (name: keyof typeof subcardAttribute) => listsModel(subcardAttribute[name]?.ModelId, modelId);
  return {
    supportNewInterlaced: lists('NewInterlaced'),
    supportNewInterfaceSelector: lists('NewInterfaceSelector'),
    closeShowGroupName: lists('CloseShowGroupName'),
  };
}

/** Gives the cards that are offered by name for a type of card, such as "input", with the names of their models. */
export async function getTypedSubcardNames(
  modelIds: readonly number[],
  description: Description,
  cardType: string,
  locale: string,
): Promise<{ modelId: number; name: string }[]> {
  const features = await readCardFeatures();
  const wanted = features.subcardnames?.SubcardName?.find(({ type }) => type?.toLowerCase() === cardType.toLowerCase());
  return modelIds
    .filter((modelId) => listsModel(wanted?.ModelId, modelId))
    .map((modelId) => ({ modelId, name: getCardModelName(modelId, description, locale) ?? String(modelId) }));
}

/** The devices that have this card even where their service does not list it. */
const MODELS_WITH_INPUT_CARD: readonly ModelId[] = [ModelId.Fyrn3];
const INPUT_CARD = BoardModelId._30985;

interface CardChoices {
  modelId: ModelId;
  consume: Description;
  /** The two lists to be changed. */
  allSubcardListInfo: { modelId: number; name: string; type: string }[];
  allCardsXmlData: { input: number[] };
  /** The page's language, as a locale id. */
  deviceLang: string;
  inputPrefix: string;
}

/** Adds the input card that some virtual devices can have to the cards that the operator may choose from. */
export function ensureInputSubcardModel(choices: CardChoices): void {
  const { modelId, consume, allSubcardListInfo, allCardsXmlData, deviceLang, inputPrefix } = choices;
  if (!MODELS_WITH_INPUT_CARD.includes(modelId)) return;
  if (!allSubcardListInfo.some((card) => card.modelId === INPUT_CARD)) {
    const name = getCardModelName(INPUT_CARD, consume, deviceLang);
    allSubcardListInfo.push({ modelId: INPUT_CARD, name: name ? inputPrefix + name : '', type: 'input' });
  }
  if (modelId === ModelId.Fyrn3 && !allCardsXmlData.input.includes(INPUT_CARD)) allCardsXmlData.input.push(INPUT_CARD);
}
