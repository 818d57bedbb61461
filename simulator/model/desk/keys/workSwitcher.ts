/*
 * Carries out on a switcher what is pressed or moved on the small console bound to it. A command
 * first changes the selection and the switches in the console's own snapshot. That snapshot is
 * then condensed into an `Order`, which the matching entry of `WORKS` receives in a later step,
 * with both devices looked up afresh. The T-bar takes a shorter way, without an order. While no
 * switcher is bound, the console's own changes still happen but nothing goes further.
 */
import {
  FuncCommandCode as Func,
  LayerCommandCode,
  PresetCommandCode,
  ScreenCommandCode,
} from '../../../../web/veskos/foundation/enums/commands';
import { ConsoleKeyCode } from '../../../../web/veskos/foundation/enums/desk';
import { RegionFlag } from '../../../../web/veskos/foundation/enums/deviceData';
import { DeviceReportTag } from '../../../../web/veskos/foundation/enums/reportTags';
import { OnOff } from '../../../../web/veskos/foundation/enums/screen';
import { loadPreset } from '../../presets/loadPreset';
import { savePreset } from '../../presets/savePreset';
import { changeScreens } from '../../screens/changeScreens';
import { cut, moveTbars, take } from '../../screens/transitions';
import type { DeviceState } from '../../state';
import type { Step } from '../../transact';
import { getMiniBinding } from '../miniBinding';
import type { Desk } from '../sections';

/** What a key stood for when it was pressed. */
interface Order {
  /**
   * Zero when the command names no object, which `savePreset` takes as a wish for a new serial.
   */
  id: number;
  /** The guids of the selected screens. */
  guids: string[];
  /**
   * The state after the press, as are the other fields.
   */
  isSwapOn: boolean;
  loadsToProgramme: boolean;
}

type Work = (step: Step, switcher: DeviceState, order: Order, owner: DeviceState) => void;

/** The commands that a small console carries out on its switcher by itself. The console only follows the reports. */
const WORKS: Readonly<Partial<Record<number, Work>>> = {
  [Func.cut]: (step, _, { guids, isSwapOn }) =>
    cut(
      step,
      guids.map((screenGuid) => ({ screenGuid, swapEnable: isSwapOn })),
    ),
  [Func.take]: (step, _, { guids, isSwapOn }) =>
    take(
      step,
      guids.map((screenGuid) => ({ screenGuid, swapEnable: isSwapOn })),
    ),
  [Func.PGMEdit](step, { screenList }, { guids }) {
    // One choice holds for the whole selection: with one screen on and another off, both go off,
    // and the next press turns both on.
    const isOn = screenList.some(({ guid, pgmEdit }) => guids.includes(guid) && pgmEdit);
    changeScreens(step, guids, (guid) => guid, {
      tag: DeviceReportTag.screenPgmEditTag,
      write: (screen) => Object.assign(screen, { pgmEdit: isOn ? OnOff.off : OnOff.on }),
      tell: ({ pgmEdit }) => ({ pgmEdit }),
    });
  },
  [Func.playPreset](step, switcher, { id, loadsToProgramme }) {
    // Keys carry the serial while loading needs the guid; an unknown serial loads nothing.
    const presetId = switcher.presetList.find(({ serial }) => serial === id)?.guid;
    const targetRegion = loadsToProgramme ? RegionFlag.PGM : RegionFlag.PVW;
    if (presetId) loadPreset(step, switcher, { presetId, targetRegion });
  },
  [PresetCommandCode.savePreset](step, switcher, { id, guids }, owner) {
    const choices = getMiniBinding(owner).savedPreset;
    if (!choices) return;
    const known = switcher.presetList.find(({ serial }) => serial === id);
    // A new preset goes after the highest serial, leaving gaps unfilled: 1, 2 and 5 give 6, and an
    // empty list gives 1.
    const serial = id || Math.max(0, ...switcher.presetList.map((preset) => preset.serial)) + 1;
    // A selected screen without saved choices is still passed on, with no layers.
    const screens = guids.map((guid) => choices.screens.find((one) => one.guid === guid) ?? { guid, layers: [] });
    savePreset(step, switcher, { ...choices, serial, name: known?.name ?? `Preset ${serial}`, screens });
  },
  [LayerCommandCode.layerSelect](_step, switcher, { id }) {
    switcher.selectedLayerIds = [id];
  },
};

/** Moves the screens that the small console has selected, by its T-bar. */
export function moveSwitcherTbar(step: Step, owner: DeviceState, percent: number): void {
  const { screens = [], funcs = [] } = owner.desk?.businessSnapshot ?? {};
  const swapEnable = Boolean(funcs.find(({ funcId }) => funcId === ConsoleKeyCode.swap)?.state);
  const moves = screens
    .filter(({ selected }) => selected)
    .map(({ uid: screenGuid }) => ({ screenGuid, swapEnable, percent }));
  if (getMiniBinding(owner).switcherSn && moves.length > 0) step.later(0, (then) => moveTbars(then, moves));
}

/** Carries out a command of a small console. It shows at once what its own key has changed. */
export function workSwitcher(
  step: Step,
  owner: DeviceState,
  desk: Desk,
  { command, payload = {} }: { command: number; payload?: Record<string, unknown> },
): void {
  const { screens = [], layers = [], funcs = [] } = desk.businessSnapshot;
  if (command === LayerCommandCode.layerSelect) {
    // Selecting a layer unselects the others, whereas screens below change one by one, so several
    // can be selected together.
    for (const layer of layers) layer.selected = layer.id === payload.id ? OnOff.on : OnOff.off;
  }
  if (command === ScreenCommandCode.screenSelect || command === ScreenCommandCode.screenUnselect) {
    const screen = screens.find(({ uid }) => uid === payload.uid);
    if (screen) screen.selected = command === ScreenCommandCode.screenSelect ? OnOff.on : OnOff.off;
  }
  const findFunc = (code: ConsoleKeyCode) => funcs.find(({ funcId }) => funcId === code);
  const [swap, loadToPgm] = [findFunc(ConsoleKeyCode.swap), findFunc(ConsoleKeyCode.loadToPgm)];
  const switched = command === Func.swap ? swap : command === Func.loadToPgm ? loadToPgm : undefined;
  // This must come before the order is built, which reads both switches. `sendCommand` also reads
  // them afterwards, to report the new state.
  if (switched) switched.state = switched.state ? OnOff.off : OnOff.on;

  const work = WORKS[command];
  const { sn } = owner.baseInfo;
  const { switcherSn } = getMiniBinding(owner);
  if (!work || !switcherSn) return;
  // Plain values are copied here, so a later change of the selection does not alter work that is
  // already waiting.
  const order: Order = {
    id: Number(payload.id ?? 0),
    guids: screens.filter(({ selected }) => selected).map(({ uid }) => uid),
    isSwapOn: Boolean(swap?.state),
    loadsToProgramme: Boolean(loadToPgm?.state),
  };
  // The work is a step of its own, so that a switcher that refuses does not undo the press.
  step.later(0, (then) => work(then, then.getDevice(switcherSn), order, then.getDevice(sn)));
}
