import { isSuccess } from '../../api/client/serviceReply';
import { searchWeatherCity } from '../../api/endpoints/fonts';
import { OsdLanguage } from '../../foundation/enums/layer';
import { logger } from '../../foundation/logging/logger';
import type { WeatherCity } from '../../foundation/types/picture';

/** Gives the language in which a device names cities, for a language of the page. */
export const toOsdLanguage = (pageLanguage: string) =>
  pageLanguage.startsWith('zh') ? OsdLanguage.chinese : OsdLanguage.english;

/** Finds the places with this name. Gives nothing when the search has failed. */
export async function onWeatherOsdCitySearch(
  sn: string,
  address: string,
  pageLanguage: string,
): Promise<readonly WeatherCity[] | undefined> {
  try {
    const reply = await searchWeatherCity({ address, language: toOsdLanguage(pageLanguage) });
    if (!isSuccess(reply)) throw new Error(reply.message);
    return reply.data?.location ?? [];
  } catch (error) {
    const { message, stack } = error instanceof Error ? error : { message: String(error), stack: undefined };
    logger.error('天气 OSD 城市搜索失败', { sn, reason: message, stack });
    return undefined;
  }
}
