import { COMMON_FEATURE_TEXTS, COMMON_TEXTS } from '../../../common/texts';
import { readColumn } from '../../../kit/locale/dictionary';
import common from './texts/common.json';
import desk from './texts/desk.json';
import devices from './texts/devices.json';
import errors from './texts/errors.json';
import inputs from './texts/inputs.json';
import ledScreens from './texts/ledScreens.json';
import productionTest from './texts/productionTest.json';
import schedules from './texts/schedules.json';
import screens from './texts/screens.json';

/** The texts that only the console uses. Each id has a text in English, simplified Chinese and traditional Chinese. */
const TOPICS = { common, devices, screens, inputs, ledScreens, schedules, productionTest, desk, errors };

type IdIn<Topics> = { [Topic in keyof Topics]: keyof Topics[Topic] }[keyof Topics];

export type MessageId = IdIn<typeof TOPICS> | IdIn<typeof COMMON_TEXTS> | IdIn<typeof COMMON_FEATURE_TEXTS>;

/** All tables of texts. No id is in two of them. */
export const TABLES: readonly Record<string, (string | null)[]>[] = [
  ...Object.values(TOPICS),
  ...Object.values(COMMON_TEXTS),
  ...Object.values(COMMON_FEATURE_TEXTS),
];

export const EN_MESSAGES = readColumn(0, ...TABLES);
export const ZH_CN_MESSAGES = readColumn(1, ...TABLES);
export const ZH_TW_MESSAGES = readColumn(2, ...TABLES);
