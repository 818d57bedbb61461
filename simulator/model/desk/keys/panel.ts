import { ConsoleKeyCode as Key } from '../../../../web/veskos/foundation/enums/desk';
import { ConfigUseState, ConsoleDeviceModel } from '../../../../web/veskos/foundation/enums/deskConfig';
import { CommandCategory } from '../../../../web/veskos/foundation/enums/keyArea';
import type { CustomConfig, KeyAreaConfig, KeyConfig } from '../../../../web/veskos/foundation/types/deskConfig';
import { listKeyNumbers, MINI_FIXED_AREA } from '../defaultLayouts';
import type { Desk } from '../sections';
import type { Press } from './pressKey';

/** What the desk itself remembers of its keys. None of it is kept for the next run. */
export interface Panel {
  /** The model whose keys are shown. Their numbers differ by model, and a computer can show each. */
  model: ConsoleDeviceModel;
  /** The page that an area shows, by its `areaFixId`. Without an entry it is the first. */
  pages: Partial<Record<number, number>>;
  isLocked: boolean;
  isTbarLocked: boolean;
  isCompanionOn: boolean;
  /** What the next key with an object does: delete it, clear its whole area, or switch a source to its backup. */
  armedFor?: 'deletion' | 'clearing' | 'backup';
  /** The keys that are down. */
  presses: Partial<Record<number, Press>>;
  pressCount: number;
  /** When a key was clicked that a second click could make a double one. */
  clickedAtMs: Partial<Record<number, number>>;
  /** Rises when all keys are to be told anew. */
  roundCount: number;
}

/** A key as it lies on the page that its area shows. */
export interface PanelKey {
  keyCode: number;
  area: KeyAreaConfig;
  page: number;
  /** The place among the area's objects, counted from 1 through all pages. */
  position: number;
  entry: KeyConfig | undefined;
}

export const isPageKey = ({ entry }: Pick<PanelKey, 'entry'>) =>
  entry?.keyMode === Key.pageUp || entry?.keyMode === Key.pageDown;

/** Whether a key belongs to the companion program, which draws it and hears of its presses in another way. */
export const isCompanionKey = ({ area, entry }: PanelKey) =>
  area.areaType === CommandCategory.companion && entry?.keyMode === Key.companionPlugin;

const CONTROL_MODES = [Key.pageUp, Key.pageDown, Key.deviceSwitch, Key.inputSwitch, Key.businessTypeChange];

/** Whether a key is one of those that lie in the same place on every page and take no object. */
export const isControlMode = (mode: Key | undefined) => mode !== undefined && CONTROL_MODES.includes(mode);

export function createPanel({ configs }: Desk): Panel {
  const { orlan } = ConsoleDeviceModel;
  const model = configs.some(({ deviceModel }) => deviceModel === orlan) ? orlan : configs[0]?.deviceModel;
  return {
    model: model ?? orlan,
    pages: {},
    isLocked: false,
    isTbarLocked: false,
    isCompanionOn: false,
    presses: {},
    clickedAtMs: {},
    pressCount: 0,
    roundCount: 0,
  };
}

export const readPanel = (desk: Desk): Panel => desk.panel ?? createPanel(desk);

/** Whether DEL is lit, after a short press or a long one. */
export const isDelLit = ({ armedFor }: Panel) => armedFor === 'deletion' || armedFor === 'clearing';

const MINI_FIXED_KEYS: readonly PanelKey[] = MINI_FIXED_AREA.keyList.map((entry) => ({
  keyCode: entry.keyCode,
  area: MINI_FIXED_AREA,
  page: 0,
  position: 0,
  entry,
}));

/** The panel of a desk, to be changed. It is made when it is first needed. */
export function getPanel(desk: Desk): Panel {
  desk.panel ??= createPanel(desk);
  return desk.panel;
}

/** Shows the keys of a model. A console that names the model, even again, is told what all of them show. */
export function showModel(desk: Desk, model: ConsoleDeviceModel): void {
  const panel = getPanel(desk);
  if (panel.model !== model) Object.assign(panel, { model, pages: {}, presses: {} });
  panel.roundCount++;
}

export function findActiveConfig(desk: Desk): CustomConfig | undefined {
  const { model } = readPanel(desk);
  return desk.configs.find(({ deviceModel, state }) => deviceModel === model && state === ConfigUseState.used);
}

export function listPanelKeys(desk: Desk): PanelKey[] {
  const { pages, model } = readPanel(desk);
  const keys = (findActiveConfig(desk)?.areaList ?? []).flatMap((area) =>
    listAreaKeys(model, area, pages[area.areaFixId] ?? 0),
  );
  return model === ConsoleDeviceModel.orlanmini ? [...keys, ...MINI_FIXED_KEYS] : keys;
}

function listAreaKeys(model: ConsoleDeviceModel, area: KeyAreaConfig, page: number): PanelKey[] {
  const keyCodes = listKeyNumbers(model, area);
  const ofPage = area.keyList.filter(({ keyMode, pageIndex }) => isControlMode(keyMode) || pageIndex === page);
  const entries = new Map(ofPage.map((entry) => [entry.keyCode, entry]));
  let position = page * countObjectKeys(model, area);
  return keyCodes.map((keyCode) => {
    const entry = entries.get(keyCode);
    return { keyCode, area, page, entry, position: isControlMode(entry?.keyMode) ? 0 : ++position };
  });
}

/** How many keys of an area take objects, on one page. */
export function countObjectKeys(model: ConsoleDeviceModel, area: KeyAreaConfig): number {
  const fixed = new Set(area.keyList.filter(({ keyMode }) => isControlMode(keyMode)).map(({ keyCode }) => keyCode));
  return listKeyNumbers(model, area).filter((keyCode) => !fixed.has(keyCode)).length;
}
