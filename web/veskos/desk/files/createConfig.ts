import type { Body } from '../../api/contract/index';
import { ConsoleKeyCode } from '../../foundation/enums/desk';
import { ConfigAddType, ConsoleDeviceModel, ConsoleType } from '../../foundation/enums/deskConfig';
import { CommandCategory, ScreenNumber } from '../../foundation/enums/keyArea';
import { formatMessage } from '../../foundation/messages/lookup';
import type { CustomConfig, KeyAreaConfig } from '../../foundation/types/deskConfig';
import { LARGE_PANEL_MODELS, MINI_FN_AREA_ID } from '../keys/layouts';

const withoutId = <Entry extends { id?: number }>({ id: _given, ...entry }: Entry) => entry;

/**
 * Builds a new configuration: that of the model's default one, with free function keys and controls. The keys beside
 * the T-bar and the pad of numbers of the large panels keep what is printed on them.
 */
export function buildNewConfig(
  standard: CustomConfig,
  consoleType: ConsoleType,
): Body<'POST vexhub/video-station/key/custom'> {
  const fixedAreas = [
    ScreenNumber.screen13,
    ...(LARGE_PANEL_MODELS.includes(consoleType) ? [ScreenNumber.screen11] : []),
  ];
  const isFixed = ({ areaType, areaFixId }: KeyAreaConfig) =>
    areaType !== CommandCategory.custom || fixedAreas.includes(areaFixId);
  const isFreed = ({ areaFixId }: KeyAreaConfig) =>
    consoleType !== ConsoleType.orlanmini || areaFixId === MINI_FN_AREA_ID;
  const free = ({ areaFixId, areaType, combination, keyList }: KeyAreaConfig) => ({
    areaFixId,
    areaType,
    combination,
    keyList: keyList.map(({ keyCode, keyIndex, pageIndex }) => ({
      keyCode,
      keyIndex,
      pageIndex,
      keyMode: ConsoleKeyCode.unbind,
    })),
  });

  const { areaList, customBinds = [], keyFuncList = [], musicMIDIInfos = [] } = standard;
  return {
    addType: ConfigAddType.create,
    deviceModel: ConsoleDeviceModel[consoleType],
    // The blank at the end of the name asks the service for a number.
    configName: formatMessage({ id: 'configuration-file' }),
    areaList: [
      ...areaList.filter(isFixed).map(withoutId),
      ...areaList.filter((area) => !isFixed(area)).map((area) => (isFreed(area) ? free(area) : withoutId(area))),
    ],
    keyFuncList,
    customBinds: customBinds.map(({ midiType, midiIndex }) => ({ midiType, midiIndex, open: true, bindEventList: [] })),
    musicMIDIInfos: musicMIDIInfos.map(withoutId),
  };
}
