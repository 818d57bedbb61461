import { useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { useStore } from 'zustand';
import { ConsoleKeyCode } from '../../foundation/enums/desk';
import { ConfigType } from '../../foundation/enums/deskConfig';
import { CommandCategory } from '../../foundation/enums/keyArea';
import { OnOff } from '../../foundation/enums/screen';
import type { LayerSourceTabLabel } from '../../foundation/enums/source';
import type { CustomConfig, KeyAreaConfig } from '../../foundation/types/deskConfig';
import type { KeyArea, KeyButton, KeyStateMap } from '../../foundation/types/deskKeys';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { countAreaPages } from '../areas/placeItems';
import { renderAreaPage, renderPairedArea } from '../areas/renderKeys';
import { acceptsInHabit, dropInHabit } from '../habits/habitDrops';
import { isPageKeyMode } from '../keys/definitions';
import type { PanelLayout } from '../keys/layouts';
import { labelInputSwitchKeys } from '../keys/sourceKindTitle';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { CustomConfigStore } from '../stores/customConfigStore';
import { batchUpdateSourceAreas } from './batchUpdateSourceAreas';
import { sendKeyDown, sendKeyUp, setKeyResponse } from './keyActions';
import { type BindingItem, buildBusinessObjects, buildKeyBindingBody, buildKeyPositionBody } from './keyBindings';
import { placeBusinessItems } from './placeBusinessItems';
import * as rendering from './renderKeyboard';
import { showKeyStates } from './showKeyStates';
import { switchToNextDevice, switchToNextSourceKind } from './switchSources';

export interface ConsoleKeyboardOptions {
  layout: PanelLayout;
  /** The configuration of the keys. Another one makes the keyboard anew. */
  config: CustomConfig | undefined;
  /** The way in which the keys are worked. Without it, that is as the page of the configurations says. */
  configType?: ConfigType;
  /** The states that the service reports of the keys. A configuration that is being edited shows none of them. */
  keysState?: KeyStateMap;
  /** The small console whose keys are shown. */
  miniSn?: string;
  /** Whether a click on a key that turns pages also does so on the desk. */
  isMirrored?: boolean;
  /** Whether objects without a position lie on free keys. */
  placesFree?: boolean;
}

/**
 * The keys of a desk on a page: what each of them shows, and what happens when it is pressed. On a live desk the
 * service alone turns keys into commands, and the page only tells it which key went down or came up.
 */
export function useConsoleKeyboard(options: ConsoleKeyboardOptions) {
  const { layout, config, keysState, miniSn, placesFree = false } = options;
  const formatMessage = useFormatMessage();
  const consoleType = useConsoleConfigStore((state) => state.consoleType);
  const currentAttrIndex = useConsoleConfigStore((state) => state.currentAttrIndex);
  const storedType = useStore(CustomConfigStore, (state) => state.configType);
  const configType = options.configType ?? storedType;
  const held = useRef(new Map<number, () => Promise<unknown>>());
  const lastPressed = useRef<KeyButton>(undefined);

  const rendered = useMemo(
    () => rendering.renderKeyboard(layout, config, { formatMessage, consoleType, miniSn }),
    [layout, config, formatMessage, consoleType, miniSn],
  );
  const [changed, setChanged] = useState<{ from: KeyArea[]; keyboard: KeyArea[] }>();
  const keyboard = changed?.from === rendered ? changed.keyboard : rendered;
  /** The keyboard as it was drawn last, for functions that are called between two drawings. */
  const latest = useRef(keyboard);
  useLayoutEffect(() => {
    latest.current = keyboard;
  }, [keyboard]);

  const shown = useMemo(() => {
    const states = { config, configType, consoleType, tab: currentAttrIndex, formatMessage };
    return keysState ? showKeyStates(keyboard, { keysState, ...states }) : keyboard;
  }, [keyboard, keysState, config, configType, consoleType, currentAttrIndex, formatMessage]);

  useEffect(() => {
    const { current: keys } = held;
    return () => {
      for (const release of keys.values()) void release();
    };
  }, []);

  function setKeyboard(next: KeyArea[]): void {
    latest.current = next;
    setChanged({ from: rendered, keyboard: next });
  }

  const copyKeyboard = () =>
    latest.current.map((area) => ({ ...area, children: area.children.map((key) => ({ ...key })) }));

  /** Renders a page of an area, as it is while a configuration is edited. */
  function turnAreaPage(areaFixId: number, page: number, resourceDir = config?.resourceDir): KeyArea[] | undefined {
    if (!config) return undefined;
    const next = copyKeyboard();
    const area = config.areaList.find((one) => one.areaFixId === areaFixId);
    for (const areaId of area ? rendering.listAreaIds(area, consoleType) : [areaFixId]) {
      const screenKeyBoard = next.find(({ screenId }) => screenId === areaId);
      if (!screenKeyBoard) continue;
      screenKeyBoard.currentIndex = page;
      if (!area) continue;
      renderAreaPage({ area, screenKeyBoard, formatMessage, consoleType, resourceDir, keysState, isEdit: true });
    }
    setKeyboard(next);
    return next;
  }

  /** Lays the objects on their keys. */
  function refreshBusinessKeys(laysFree = placesFree, areaType?: CommandCategory): void {
    const next = copyKeyboard();
    placeBusinessItems(next, { consoleType, placesFree: laysFree, areaType });
    setKeyboard(labelInputSwitchKeys(next, useConsoleConfigStore.getState().currentAttrIndex, formatMessage));
  }

  function applyKeyStates(keyboardBizStates: KeyStateMap | undefined): void {
    if (!keyboardBizStates) return;
    const tab = useConsoleConfigStore.getState().currentAttrIndex;
    const states = { keysState: keyboardBizStates, config, configType, consoleType, tab, formatMessage };
    setKeyboard(showKeyStates(latest.current, states));
  }

  /** Turns the page of a key's area. After the last page comes the first, since most areas have no key to turn back. */
  function turnPageWith({ areaFixId, keyMode }: KeyButton): void {
    const area = config?.areaList.find((one) => one.areaFixId === areaFixId);
    const areaIds = area ? rendering.listAreaIds(area, consoleType) : [areaFixId];
    const areas = latest.current.filter(({ screenId }) => areaIds.includes(screenId));
    const { currentIndex = 0, areaType } = areas[0] ?? {};
    const isCustom = areaType === CommandCategory.custom;
    // While a habit is edited, there is one empty page more, on which objects can be laid.
    const freePages = configType === ConfigType.useConfig ? 1 : 0;
    const pageCount = isCustom
      ? Math.max(0, ...(area?.keyList ?? []).map(({ pageIndex }) => pageIndex)) + 1
      : countAreaPages({ areaType, children: areas.flatMap(({ children }) => children) }, placesFree) + freePages;
    const isBack = keyMode === ConsoleKeyCode.pageUp;
    turnAreaPage(areaFixId, isBack ? Math.max(0, currentIndex - 1) : (currentIndex + 1) % pageCount);
    if (!isCustom && areaType) refreshBusinessKeys(placesFree, areaType);
  }

  /** Lays the object that has waited longest on the key. */
  async function bindWaiting(key: KeyButton): Promise<void> {
    const { waitBindList, setWaitBindList } = CustomConfigStore.getState();
    const [item, ...others] = waitBindList;
    if (configType !== ConfigType.useConfig || !item || !acceptsInHabit(item, key)) return;
    // The object no longer waits, or the click that follows a press would lay it there once more.
    setWaitBindList(others);
    if (await dropInHabit(item, key, config)) return;
    // Meanwhile another object may have been picked, or the editor closed. The next key must not get this one then.
    if (CustomConfigStore.getState().waitBindList === others) setWaitBindList([item, ...others]);
  }

  async function press(key: KeyButton, sendsEveryKey: boolean): Promise<void> {
    lastPressed.current = key;
    if (key.isBar || held.current.has(key.key)) return;
    const isEditing = configType === ConfigType.useConfig;
    if (isPageKeyMode(key.keyMode) || (sendsEveryKey && !isEditing)) {
      // While a configuration is edited, its keys turn pages on the desk, and must do nothing else.
      if (isEditing) void setKeyResponse(OnOff.off);
      held.current.set(key.key, () => {
        held.current.delete(key.key);
        const isLast = held.current.size === 0;
        // Both requests are sent at once, because the page may be closing.
        return Promise.all([sendKeyUp(key.key), isEditing && isLast && setKeyResponse(OnOff.on)]);
      });
      void sendKeyDown(key.key);
    }
    await bindWaiting(key);
  }

  /** Ends the press of a key. Without one, it is that of the last key that was pressed. */
  const release = async (key = lastPressed.current): Promise<void> =>
    void (await (key && held.current.get(key.key))?.());

  async function clickKey(key: KeyButton): Promise<void> {
    if (key.isBar) return;
    if (isPageKeyMode(key.keyMode)) {
      const told = options.isMirrored && [
        ...[setKeyResponse(OnOff.off), sendKeyDown(key.key), sendKeyUp(key.key), setKeyResponse(OnOff.on)],
      ];
      turnPageWith(key);
      if (told) await Promise.all(told);
    }
    if (key.keyMode === ConsoleKeyCode.deviceSwitch) switchToNextDevice();
    if (key.keyMode === ConsoleKeyCode.inputSwitch) nextSourceKind();
    await bindWaiting(key);
  }

  function nextSourceKind(areaType?: CommandCategory): void {
    switchToNextSourceKind(areaType);
    const { currentAttrIndex: tab } = useConsoleConfigStore.getState();
    setKeyboard(labelInputSwitchKeys(latest.current, tab, formatMessage));
  }

  return {
    consoleType,
    /** The areas with all that their keys show now. */
    keyboard: shown,
    setKeyboard,
    applyConfiguredArea: (area: KeyAreaConfig, data: KeyArea[], resourceDir?: string, usesKeyList = false) =>
      rendering.applyConfiguredArea(area, data, { formatMessage, consoleType, miniSn, resourceDir, usesKeyList }),
    fillScreenArea: (
      area: KeyAreaConfig,
      data: KeyArea[],
      screenId: number,
      resourceDir?: string,
      usesKeyList = false,
    ) => renderPairedArea(area, data, screenId, formatMessage, resourceDir, usesKeyList),
    restoreAreaPageFromConfig: rendering.restoreAreaPageFromConfig,
    buildKeyBindingBody: (key: KeyButton, item: BindingItem) => buildKeyBindingBody(key, item, config),
    buildKeyPositionBody: (key: KeyButton, id: string | number) => buildKeyPositionBody(key, id, config),
    buildBusinessObjects,
    setKeyResponse,
    clickKey,
    /** Presses a key of a page that lays out the desk. Only keys that turn pages reach the desk. */
    pressPageKey: (key: KeyButton) => press(key, false),
    releasePageKey: release,
    /** Presses a key of a live desk. Every key reaches it. */
    pressKey: (key: KeyButton) => press(key, true),
    releaseKey: release,
    switchToNextDevice,
    switchToNextSourceKind: nextSourceKind,
    applyKeyStates,
    refreshBusinessKeys,
    turnAreaPage,
    batchUpdateSourceAreas: (tab: LayerSourceTabLabel, data: readonly KeyArea[] = latest.current) =>
      batchUpdateSourceAreas(tab, config, data, configType),
  };
}
