import { createQueue } from '../../../common/createQueue';
import { newestOnly } from '../../../common/newestOnly';
import { toast } from '../../../kit/toast/toast';
import { confirmChange } from '../../api/changes/confirmChange';
import { isSuccess } from '../../api/client/serviceReply';
import { fetchCustomKeyConfig, putVideoStationKeyCustom } from '../../api/endpoints/stationRequests';
import { AreaCombination, ConfigType, ConsoleType } from '../../foundation/enums/deskConfig';
import { CommandCategory } from '../../foundation/enums/keyArea';
import type { LayerSourceTabLabel } from '../../foundation/enums/source';
import { logger } from '../../foundation/logging/logger';
import { formatMessage } from '../../foundation/messages/lookup';
import type { CustomConfig } from '../../foundation/types/deskConfig';
import type { KeyArea } from '../../foundation/types/deskKeys';
import { AREA_OF_SOURCE_TAB } from '../../sync/payload/additionInfos';
import { getDeskAddressee } from '../configuration/deskAddressee';
import { SOURCE_AREA_TYPES } from '../constants';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';

/** The number of areas that the small console takes back. */
const SAVED_AREAS = 8;

const updates = newestOnly();

/** Saves one kind of sources at a time, as each request carries all keys. */
const inTurn = createQueue();

/**
 * Has all areas of sources of a small console show the same kind. While a layout is tried out, the operator saves it.
 * False when the console has refused, which the operator is told.
 */
export async function batchUpdateSourceAreas(
  tab: LayerSourceTabLabel,
  config: CustomConfig | undefined,
  keyboard: readonly KeyArea[],
  configType: ConfigType,
): Promise<boolean> {
  if (useConsoleConfigStore.getState().consoleType !== ConsoleType.orlanmini || !config) return true;
  const areaType = AREA_OF_SOURCE_TAB[tab] ?? CommandCategory.input;
  const changedIds = keyboard
    .filter((area) => area.children.length > 0 && SOURCE_AREA_TYPES.includes(area.areaType))
    .map(({ children }) => Number(children[0]?.areaFixId));
  if (changedIds.length === 0) return true;

  const changeAreas = (stored: CustomConfig): CustomConfig => ({
    ...stored,
    areaList: stored.areaList.slice(0, SAVED_AREAS).map((area) => {
      if (!changedIds.includes(area.areaFixId) || !SOURCE_AREA_TYPES.includes(area.areaType)) return area;
      logger.info(`批量更新区域属性：areaFixId=${area.areaFixId}, areaType=${areaType}`);
      const isJoined = area.combination === AreaCombination.combination;
      return { ...area, areaType, ...(isJoined && { combination: AreaCombination.non_combination }) };
    }),
  });
  if (configType === ConfigType.defalut) {
    logger.info('批量更新区域属性，等待用户手动保存');
    return true;
  }
  const isNewest = updates.begin();
  const desk = getDeskAddressee();
  const failure = await inTurn(async () => {
    if (!isNewest()) return undefined;
    // The request carries all keys, and another console may have changed some since this page has read them.
    const newest = await fetchCustomKeyConfig({ configID: config.configID }, desk);
    if (!isNewest()) return undefined;
    if (!isSuccess(newest)) return newest;
    const wanted = changeAreas(newest.data);
    return confirmChange(
      putVideoStationKeyCustom(wanted, desk),
      () => fetchCustomKeyConfig({ configID: config.configID }, desk),
      (kept) => wanted.areaList.every(({ areaType: type }, at) => kept.areaList[at]?.areaType === type),
    );
  });
  if (!failure) return true;
  toast.error(formatMessage({ id: 'save-config-failed' }));
  logger.error('批量更新区域属性保存异常', failure);
  return false;
}
