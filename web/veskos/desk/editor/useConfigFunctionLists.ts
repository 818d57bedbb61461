import { useEffect, useMemo } from 'react';
import { useStore } from 'zustand';
import type { ConsoleFunctionType as Type } from '../../foundation/enums/desk';
import { logger } from '../../foundation/logging/logger';
import { CustomConfigStore } from '../stores/customConfigStore';
import { changeDraft } from './editorActions';
import {
  clearControlFunctions,
  clearKeyFunctions,
  listBoundEvents,
  listControlFunctions,
  listKeyFunctions,
  rebindControlFunctions,
  rebindKeyFunctions,
  unbindEvents,
  unbindKeyModes,
} from './functionBindings';

const getDefault = () => CustomConfigStore.getState().defaultConfig;

/** The functions that were chosen in a list, by their codes. */
type Chosen = readonly { id: number | string }[];
const listCodes = (items: Chosen) => items.map(({ id }) => Number(id));

/** The actions of the lists' buttons. Each changes only the working copy. */
const edits = {
  onKeyFuncBindClear: (_type: Type, items: Chosen): void =>
    changeDraft((config) => unbindKeyModes(config, listCodes(items))),
  onKeyFuncBindClearAll: (type: Type): void => changeDraft((config) => clearKeyFunctions(config, type)),
  onKeyFuncAreaRebind: (type: Type): void => changeDraft((config) => rebindKeyFunctions(config, type, getDefault())),
  onParamAdjustClear: (_type: Type, items: Chosen): void =>
    changeDraft((config) => unbindEvents(config, listCodes(items))),
  onParamAdjustClearAll: (type: Type): void => changeDraft((config) => clearControlFunctions(config, type)),
  onParamAdjustRebind: (type: Type): void =>
    changeDraft((config) => rebindControlFunctions(config, type, getDefault())),
};

/** The functions of keys, and those of knobs and faders, with how often the edited configuration has each of them. */
export function useConfigFunctionLists() {
  const funcPanelList = useStore(CustomConfigStore, (state) => state.funcPanelList);
  const knokEvents = useStore(CustomConfigStore, (state) => state.knokEvents);
  const areaList = useStore(CustomConfigStore, ({ draftConfig }) => draftConfig?.areaList);
  const binds = useStore(CustomConfigStore, ({ draftConfig }) => draftConfig?.customBinds);
  const boundEvents = useMemo(() => listBoundEvents(binds), [binds]);
  useEffect(() => logger.info('旋钮/推杆 bindEvents--: ', boundEvents.join(',')), [boundEvents]);
  return {
    ...edits,
    customKeyFuncList: useMemo(() => listKeyFunctions(funcPanelList, areaList), [funcPanelList, areaList]),
    customBinds: useMemo(() => listControlFunctions(knokEvents, boundEvents), [knokEvents, boundEvents]),
  };
}
