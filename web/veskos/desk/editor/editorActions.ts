// The actions of an operator in the editor of a configuration: turning pages, choosing keys and knobs, and laying
// functions on them. Each edit replaces the working copy.
import { toast } from '../../../kit/toast/toast';
import { ControlKind, type UiContextArea } from '../../foundation/enums/desk';
import { ConsoleDeviceModel, ConsoleType } from '../../foundation/enums/deskConfig';
import { logger } from '../../foundation/logging/logger';
import { formatMessage } from '../../foundation/messages/lookup';
import type { CustomBind, CustomConfig } from '../../foundation/types/deskConfig';
import type { DeskLever, KeyArea, KeyButton } from '../../foundation/types/deskKeys';
import type { FunctionItem } from '../areas/functionGroups';
import { PARAM_ADJUSTMENT_FUNCTION_TYPES } from '../constants';
import { isPageKeyMode } from '../keys/definitions';
import { getModelPanelLayout } from '../keys/layouts';
import { dragSourceAtom, onStopDrag } from '../panel/itemDrag';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { CustomConfigStore } from '../stores/customConfigStore';
import { type AreaSettings, changeAreaType } from './changeAreaType';
import { findBindsWithEvent } from './controlConflicts';
import { bindControl, unbindControl } from './controlEdits';
import { updateCustomBindAttr } from './controlEvents';
import { findCustomBind } from './deskControls';
import { acceptsInArea, acceptsOnKey, isUnbindItem } from './dropRules';
import { bindKey, unbindKey } from './keyEdits';
import { layConfiguration } from './layConfiguration';

const read = CustomConfigStore.getState;

/** Replaces the working copy by a changed one. */
export function changeDraft(change: (draftConfig: CustomConfig) => CustomConfig): void {
  const { draftConfig } = read();
  if (draftConfig) CustomConfigStore.setState({ draftConfig: change(draftConfig) });
}

/**
 * Lays a configuration onto the keys of its model. Each area stays on the page that it shows. One that is not among
 * `keyAreas` begins with its first, or on a small console with that on which it was left.
 */
export function initCustomData(config: CustomConfig | undefined, keyAreas: readonly KeyArea[]): void {
  if (!config?.areaList) return;
  const consoleType = Object.values(ConsoleType).find((type) => ConsoleDeviceModel[type] === config.deviceModel);
  const { orlanminiSelectedSn, selectedHabitConfig } = useConsoleConfigStore.getState();
  const miniSn = keyAreas.length > 0 ? undefined : orlanminiSelectedSn;
  const pages = new Map(keyAreas.map(({ screenId, currentIndex }) => [screenId, currentIndex]));
  const layout = getModelPanelLayout(consoleType ?? ConsoleType.pc).map((area) => ({
    ...area,
    currentIndex: pages.get(area.screenId) ?? 0,
  }));
  const { keyPositions } = selectedHabitConfig ?? {};
  const keyBoardData = layConfiguration(layout, config, { formatMessage, consoleType, miniSn, keyPositions });
  logger.info('配置详情数据映射到按键--configInfo: ', config.configID);
  CustomConfigStore.setState({ keyBoardData });
}

export function onAreaTypeChange(settings: AreaSettings, keyArea: KeyArea): void {
  changeDraft((config) => changeAreaType(config, settings, keyArea, read().keyBoardData, read().defaultConfig));
}

/**
 * Turns the page of an area. There is always a next page: an area of functions gets one more when something is laid on
 * it.
 */
export function onHandlePageAction(areaId: number, isNext: boolean): void {
  const { keyBoardData, draftConfig, activeKey, activeKeyType } = read();
  const keyArea = keyBoardData.find(({ screenId }) => screenId === areaId);
  const page = (keyArea?.currentIndex ?? 0) + (isNext ? 1 : -1);
  if (!keyArea || page < 0) return;
  const areaFixId = keyArea.children[0]?.areaFixId;
  const turned = keyBoardData.map((area) =>
    area.children[0]?.areaFixId === areaFixId ? { ...area, currentIndex: page } : area,
  );
  initCustomData(draftConfig, turned);

  const isKeyTurned =
    activeKeyType === ControlKind.key && (activeKey as KeyButton | undefined)?.areaFixId === areaFixId;
  if (isKeyTurned && !isPageKeyMode((activeKey as KeyButton).keyMode)) clearActiveKey();
}

export function setActiveKeyInfo(control: KeyButton | DeskLever, kind: ControlKind): void {
  CustomConfigStore.setState({ activeKey: control, activeKeyType: kind, attrSetVisiable: true });
}

export const clearActiveKey = (): void =>
  CustomConfigStore.setState({ activeKey: undefined, activeKeyType: undefined });

export const isAreaCanDrag = (item: FunctionItem | undefined, keyArea: KeyArea): boolean =>
  acceptsInArea(item, keyArea, useConsoleConfigStore.getState());

export function canBind(item: FunctionItem, key: KeyButton): boolean {
  const { draftConfig: config, configType } = read();
  const { consoleType } = useConsoleConfigStore.getState();
  return acceptsOnKey(item, key, { config, configType, consoleType });
}

export function onKeyDrop(item: FunctionItem, key: KeyButton | undefined): void {
  if (!key) return;
  setActiveKeyInfo({ ...key, keyMode: item.keyMode }, ControlKind.key);
  if (isUnbindItem(item)) onKeyFuncUnbind(key);
  else onKeyFuncBind(item, key);
  onStopDrag();
}

/** Selects a key. If a function was clicked before, it is laid on this key. */
export function onKeyPress(key: KeyButton): void {
  const [item] = read().waitBindList;
  if (item && 'keyMode' in item && canBind(item, key)) onKeyDrop(item, key);
  else setActiveKeyInfo(key, ControlKind.key);
}

export function onKeyFuncBind(item: FunctionItem, key: KeyButton): void {
  if (key.pageIndex === undefined || key.keyIndex === undefined) {
    logger.warn('[customPresenter] page info missing', key);
    return;
  }
  changeDraft((config) => bindKey(config, item, key));
}

export const onKeyFuncUnbind = (key: KeyButton): void => changeDraft((config) => unbindKey(config, key));

/** Whether the operator has been told in this drag that the function lies elsewhere. */
let isConflictTold = false;
dragSourceAtom.subscribe(() => {
  isConflictTold = false;
});

/**
 * Whether a function can be laid on a knob or fader. If it lies on another one already, the operator is told, once for
 * each drag.
 */
export function canKnobBind(item: FunctionItem | undefined, { index }: DeskLever, kind: ControlKind): boolean {
  if (!item) return false;
  if (findBindsWithEvent(item, read().draftConfig?.customBinds).length > 0) {
    // The message is shown a moment later, because a target asks this while it is drawn, when no other view may change.
    if (!isConflictTold) queueMicrotask(() => toast.error(formatMessage({ id: 'multiple-bind-conflict' })));
    isConflictTold = dragSourceAtom.get() !== undefined;
    return false;
  }
  if (isUnbindItem(item)) return true;
  const bind = findCustomBind(index, kind, read().draftConfig);
  const isHeld = bind?.bindEventList.some(({ event }) => Number(event) === item.id) ?? false;
  return !isHeld && item.functionType !== undefined && PARAM_ADJUSTMENT_FUNCTION_TYPES.includes(item.functionType);
}

/**
 * Gives a function of a knob or fader another place in the console. Where another control has it there already, that
 * one would go on alone, so the operator is told instead.
 */
export function movePrecondition(bind: CustomBind, position: number, midiPreCondition: UiContextArea): void {
  const event = bind.bindEventList[position]?.event;
  const isOther = (one: CustomBind) => one.midiType !== bind.midiType || one.midiIndex !== bind.midiIndex;
  const others = read().draftConfig?.customBinds.filter(isOther);
  if (findBindsWithEvent({ id: Number(event), midiPreCondition }, others).length > 0) {
    toast.error(formatMessage({ id: 'multiple-bind-conflict' }));
    return;
  }
  changeDraft((config) => updateCustomBindAttr(config, bind, position, 'midiPreCondition', midiPreCondition));
}

const bindTo = (kind: ControlKind) => (item: FunctionItem, control: DeskLever) =>
  changeDraft((config) => bindControl(config, item, control, kind));
const unbindFrom = (kind: ControlKind) => (control: DeskLever) =>
  changeDraft((config) => unbindControl(config, control, kind));

export const onKnobBind = bindTo(ControlKind.knob);
export const onPushBind = bindTo(ControlKind.pushRod);
export const onKnobUnbind = unbindFrom(ControlKind.knob);
export const onPushUnbind = unbindFrom(ControlKind.pushRod);
