import { useCallback, useMemo, useRef, useState } from 'react';
import { type Failure, isSuccess } from '../../api/client/serviceReply';
import { getVideoStationKeyActiveCustom } from '../../api/endpoints/stationRequests';
import { ConfigManage, cfg } from '../../foundation/config/runtimeConfig';
import { KeyStateCode } from '../../foundation/enums/deskKeys';
import { CommandCategory } from '../../foundation/enums/keyArea';
import { logger } from '../../foundation/logging/logger';
import type { FormatMessage } from '../../foundation/messages/lookup';
import { keysStateAtom } from '../../foundation/stores/deskAtoms';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import type { CustomConfig } from '../../foundation/types/deskConfig';
import type { KeyArea, KeyButton, KeyStateMap } from '../../foundation/types/deskKeys';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { keyStateLabel, presentKeyState } from '../areas/keyStates';
import { renderPairedArea } from '../areas/renderKeys';
import { CONSOLE_CONSTANTS } from '../constants';
import { getDeviceModel, isPageKeyMode } from '../keys/definitions';
import { chooseVirtualDeskLayout } from '../keys/layouts';
import { isAreaJoined, pairedAreaId } from '../keys/paging';
import { getConsoleType } from '../resolveConsoleType';

const LAST_MAIN_AREA_ID = 8;
const CUE_STATES: readonly (KeyStateCode | undefined)[] = [
  ...[KeyStateCode.cueIdle, KeyStateCode.cuePlaying, KeyStateCode.cuePaused],
  ...[KeyStateCode.cueSelected, KeyStateCode.cueFault],
];

const NOT_LOADED = { keys: [] as KeyArea[], isCombination: false, isLoaded: false };

/** Gives the keys of the desk that hold presets, with what they show now, for a panel of their own. */
export function useKeyPanelData() {
  const formatMessage = useFormatMessage();
  const keysState = useAtomValue(keysStateAtom);
  const [panel, setPanel] = useState(NOT_LOADED);
  const readings = useRef({ begun: 0, shown: 0 });

  /** Reads the configuration in use. Gives the refusal, if there was one. The panel then stays as it was. */
  const getActivedConfigDetail = useCallback(async (): Promise<Failure | undefined> => {
    const own = ++readings.current.begun;
    const config = { ...cfg, ...ConfigManage.getCfg() };
    const deviceModel = getDeviceModel(getConsoleType(config));
    const reply = await getVideoStationKeyActiveCustom({ deviceModel });
    // The desk may have got another configuration since, which a later call has already read.
    if (own < readings.current.shown) return undefined;
    if (!isSuccess(reply)) return reply;
    readings.current.shown = own;
    const areaList = reply.data?.areaList ?? [];
    const preset = areaList.find(({ areaType }) => areaType === CommandCategory.preset);
    const keys = placeAreas(preset, config.runtime);
    for (const area of areaList) {
      if (area.areaType === CommandCategory.printing || area.areaFixId > LAST_MAIN_AREA_ID) continue;
      const areaIds = isAreaJoined(area) ? [area.areaFixId, area.areaFixId + 1] : [area.areaFixId];
      for (const areaId of areaIds) renderPairedArea(area, keys, areaId, formatMessage, reply.data.resourceDir);
    }
    logger.info('按键区域属性和功能按键数据映射', keys);
    setPanel({ keys, isCombination: isAreaJoined(preset), isLoaded: true });
    return undefined;
  }, [formatMessage]);

  const keyBoardData = useMemo(
    () => (keysState ? lightKeys(panel.keys, keysState, formatMessage) : panel.keys),
    [panel.keys, keysState, formatMessage],
  );
  return {
    keyBoardData,
    isCombination: panel.isCombination,
    /** Whether the keys have been read. If there are none then, the desk has no area for presets. */
    isLoaded: panel.isLoaded,
    setKeysState: keysStateAtom.set,
    getActivedConfigDetail,
    /** Whether a cue lies on the key. */
    isHasCueBind: (key: number) => CUE_STATES.includes(keysState?.[key]?.state),
  };
}

/** Places the area alone, or the two that are joined, one below the other. */
function placeAreas(area: CustomConfig['areaList'][number] | undefined, runtime: string): KeyArea[] {
  if (!area) return [];
  const areaIds = isAreaJoined(area) ? [area.areaFixId, pairedAreaId(area.areaFixId)] : [area.areaFixId];
  const layout = chooseVirtualDeskLayout(runtime);
  return areaIds.flatMap((areaId, place) => {
    const found = layout.find(({ screenId }) => screenId === areaId);
    return found ? { ...structuredClone(found), x: 0, y: place * CONSOLE_CONSTANTS.PARTNER_STEP } : [];
  });
}

const lightKeys = (areas: readonly KeyArea[], keysState: KeyStateMap, formatMessage: FormatMessage): KeyArea[] =>
  areas.map((area) => ({ ...area, children: area.children.map((key) => lightKey(key, keysState, formatMessage)) }));

function lightKey(button: KeyButton, keysState: KeyStateMap, formatMessage: FormatMessage): KeyButton {
  const state = keysState[button.key];
  const isCustom = button.areaType === CommandCategory.custom;
  if (!state) {
    const keepsText = button.isBar || isPageKeyMode(button.keyMode) || isCustom;
    return keepsText ? button : { ...button, text: '', icon: '', title: '', isMixText: false };
  }
  const { state: light, disabled } = presentKeyState(state.state);
  return {
    ...button,
    ...(!isCustom && keyStateLabel(state, button, formatMessage)),
    state: light,
    // A cue on a key that is switched off could never be played.
    disabled,
    businessID: state.businessID,
    pageIndex: state.page,
  };
}
