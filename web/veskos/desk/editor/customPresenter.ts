/*
 * Gathers the state of the edited configuration and the actions on it into one object for the
 * page. The stored configuration and its draft come from `CustomConfigStore`. Comparing the two
 * tells whether there is anything to save, and the draft alone gives the conflicts and the lists
 * of knobs and faders. The actions write to the store, which renders the page again and derives
 * all of this anew.
 */
import { useContext, useMemo } from 'react';
import { useStore } from 'zustand';
import { isEqual } from '../../../common/isEqual';
import { isSuccess } from '../../api/client/serviceReply';
import { MAX_CUSTOM_CONFIG_COUNT } from '../../api/contract/desk/keyConfigs';
import { fetchCustomKeyConfig } from '../../api/endpoints/stationRequests';
import { ControlKind } from '../../foundation/enums/desk';
import { ConfigType, ConsoleType } from '../../foundation/enums/deskConfig';
import { LocaleContext } from '../../foundation/instances/localeContext';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import type { CustomConfig } from '../../foundation/types/deskConfig';
import { getDeskAddressee } from '../configuration/deskAddressee';
import { refreshConfigList } from '../files/configList';
import { openConfiguration } from '../files/openConfiguration';
import { leaveEditor } from '../files/unsavedChanges';
import { getModelPanelLayout, layoutKeyLists } from '../keys/layouts';
import { dragSourceAtom, onDraging, onStopDrag } from '../panel/itemDrag';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { CustomConfigStore } from '../stores/customConfigStore';
import { listConflicts } from './controlConflicts';
import { customBindsOfType } from './deskControls';
import * as actions from './editorActions';
import { saveAsAnotherConfig, saveConfig, tellConflicts } from './saveConfiguration';

/**
 * Everything for the page that edits a configuration: all that it draws, and all that can be done in it. The page calls
 * it once. It works on `CustomConfigStore`, so whatever needs no more than a single value or action takes that by
 * itself.
 */
export function customPresenter() {
  const { locale } = useContext(LocaleContext);
  // Taken without a selector, so any change in the store renders the caller again. The memos below
  // keep the costlier results while their inputs are the same objects.
  const store = useStore(CustomConfigStore);
  const consoleType = useConsoleConfigStore((state) => state.consoleType);
  const dragSource = useAtomValue(dragSourceAtom);
  const { config, draftConfig, customConfigList } = store;
  // Each result is a text of sorted numbers such as `2,5`, in the operator's counting: a knob with
  // index 1 appears as 2. A text with any number in it makes the configuration invalid to save.
  const { knokMidiList, pushMidiList } = useMemo(() => listConflicts(draftConfig?.customBinds), [draftConfig]);
  // Compares contents, not identity, so a draft whose changes were taken back counts as saved
  // again.
  const isSaved = useMemo(() => isEqual(config, draftConfig), [config, draftConfig]);

  // Order matters here: entries further down win over those of the same name from the store or the
  // actions. The object also calls hooks, so no return may be put before it on a condition.
  return {
    ...store,
    ...actions,
    locale,
    consoleType,
    dragSource,
    setDragSource: dragSourceAtom.set,
    onDraging,
    onStopDrag,
    knobData: useMemo(() => customBindsOfType(ControlKind.knob, draftConfig), [draftConfig]),
    pushRodData: useMemo(() => customBindsOfType(ControlKind.pushRod, draftConfig), [draftConfig]),
    screenIdsMap: useMemo(() => layoutKeyLists(getModelPanelLayout(consoleType ?? ConsoleType.pc)), [consoleType]),
    /** The default configuration cannot be changed, except on the small console. */
    saveDisable: isSaved || (config?.isDefault === true && consoleType !== ConsoleType.orlanmini),
    saveToDisable: customConfigList.length >= MAX_CUSTOM_CONFIG_COUNT,
    invalidToSave: {
      isInvalid: Boolean(knokMidiList || pushMidiList),
      isInvalidFunc: () => tellConflicts(draftConfig),
    },
    getConfigList: refreshConfigList,
    onSelectConfigChange: (configID: number) => openConfiguration(configID, { fillsDefaultEvents: true }),
    handelMidiData: fetchDetails,
    handelTbarData: fetchDetails,
    saveConfig,
    saveAsAnotherConfig,
    // The change of type is handed over as a callback, so `leaveEditor` decides when it runs.
    cancelSaveConfig: () => leaveEditor(() => store.setConfigType(ConfigType.defalut)),
  };
}

/** A configuration that cannot be read counts as an empty one. */
async function fetchDetails(configID: number): Promise<Partial<CustomConfig>> {
  // A reply without success and one without data both end as an empty object, so callers need no
  // check on null.
  const reply = await fetchCustomKeyConfig({ configID }, getDeskAddressee());
  return (isSuccess(reply) && reply.data) || {};
}
