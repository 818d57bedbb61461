import { LocaleId } from './localeId';
import common from './texts/common.json';
import desk from './texts/desk.json';
import devices from './texts/devices.json';
import errors from './texts/errors.json';
import inputs from './texts/inputs.json';
import ledScreens from './texts/ledScreens.json';
import productionTest from './texts/productionTest.json';
import schedules from './texts/schedules.json';
import screens from './texts/screens.json';

/** By id: English, simplified Chinese, traditional Chinese. No id stands in two topics. */
export const TOPICS = { common, devices, screens, inputs, ledScreens, schedules, productionTest, desk, errors };

export type MessageId = { [Topic in keyof typeof TOPICS]: keyof (typeof TOPICS)[Topic] }[keyof typeof TOPICS];

export type Dictionary = Readonly<Record<string, string>>;

export const EN_MESSAGES = buildDictionary(0);
export const ZH_CN_MESSAGES = buildDictionary(1);
export const ZH_TW_MESSAGES = buildDictionary(2);

const CHINESE: Partial<Record<LocaleId, Dictionary>> = {
  [LocaleId.zhCN]: ZH_CN_MESSAGES,
  [LocaleId.zhTW]: ZH_TW_MESSAGES,
  [LocaleId.zhHK]: ZH_TW_MESSAGES,
};

/** Every language without a dictionary of its own reads English. */
export const MESSAGE_TABLES: ReadonlyMap<string, Dictionary> = new Map(
  Object.values(LocaleId).map((locale) => [locale, CHINESE[locale] ?? EN_MESSAGES]),
);

function buildDictionary(column: number): Dictionary {
  const dictionary: Record<string, string> = Object.create(null);
  for (const topic of Object.values<Record<string, (string | null)[]>>(TOPICS)) {
    for (const [id, texts] of Object.entries(topic)) {
      const text = texts[column];
      if (typeof text === 'string') dictionary[id] = text;
    }
  }
  return Object.freeze(dictionary);
}
