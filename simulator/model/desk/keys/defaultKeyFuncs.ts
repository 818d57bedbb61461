/*
 * Holds the table of what each kind of key does by default and gives it out in two forms. Each row
 * pairs a kind of key with its actions, built by four small helpers that fix the way of pressing
 * and the press time, so that a row names only commands. One function copies the whole table into
 * the form of a configuration, and the other looks up a single kind of key for reading.
 */
import {
  CueCommandCode as Cue,
  DeviceCommandCode,
  FuncCommandCode as Func,
  LayerCommandCode as Layer,
  NumPadKeyCode as Pad,
  PresetCommandCode,
  PtzKeyCode as Ptz,
  ScreenCommandCode,
  TimeCodeCommandCode as Time,
} from '../../../../web/veskos/foundation/enums/commands';
import { ConsoleKeyCode as Key } from '../../../../web/veskos/foundation/enums/desk';
import { KeyOperationKind } from '../../../../web/veskos/foundation/enums/deskConfig';
import type { KeyEventAction, KeyFunc } from '../../../../web/veskos/foundation/types/deskConfig';

/** How long a key must be down to count as held. */
export const HOLD_MS = 600;

/**
 * Works in two steps: the first call fixes operation and press time, the second adds the command.
 * The inner function takes one argument only, so it can be handed to map as it is, and the index
 * that map passes along is ignored.
 */
const toAction =
  (operation: KeyOperationKind, pressTime = 0) =>
  (command: number): KeyEventAction => ({ command, operation, pressTime });
/**
 * Acts as soon as the key goes down, with a press time of 0. Most rows need nothing more.
 */
const down = toAction(KeyOperationKind.keyDown);
/**
 * Acts when the key is let go. It pairs with a start action in the same row: an arrow key starts a
 * PTZ move on the way down and sends ptzStop on the way up.
 */
const up = toAction(KeyOperationKind.keyUp);
/**
 * Carries the same 600 as the long press, so both sides of a row are divided at one limit. Change
 * it through HOLD_MS to keep them together.
 */
const short = toAction(KeyOperationKind.shortPress, HOLD_MS);
/**
 * Gives a key a second command for holding, as with DEL, where a short press sends switchDel and a
 * long one switchMutiDel. The quick time keys have a long press that starts the change and a
 * release that ends it.
 */
const long = toAction(KeyOperationKind.longPress, HOLD_MS);

/**
 * What each kind of key can do, unless a configuration says otherwise. A key with a screen, layer, source or preset
 * takes the action that fits what lies there.
 */
const ACTIONS: [Key, KeyEventAction[]][] = [
  [
    Key.screen,
    [ScreenCommandCode.screenCreate, ScreenCommandCode.screenSelect, ScreenCommandCode.screenUnselect].map(down),
  ],
  [Key.layer, [short(Layer.layerCreate), short(Layer.layerSelect), long(Layer.layerEnable)]],
  [Key.input, [down(Layer.inputSwitch)]],
  [Key.preset, [down(PresetCommandCode.playPreset), down(PresetCommandCode.savePreset)]],
  [Key.device, [down(DeviceCommandCode.deviceSelect), down(DeviceCommandCode.deviceUnselect)]],
  [Key.pageUp, [down(Pad.pageUp)]],
  [Key.pageDown, [down(Pad.pageDown)]],
  [Key.ftb, [down(Func.screenFTB)]],
  [Key.frz, [down(Func.screenFreeze)]],
  [Key.matchPGM, [down(Func.matchPGM)]],
  [Key.pgmEdit, [down(Func.PGMEdit)]],
  [Key.ctrl, [down(Func.ctrl)]],
  [Key.mvr, [down(Func.mvr)]],
  [Key.media, [down(Func.media)]],
  [Key.layerFullScreen, [down(Layer.layerFullscreen)]],
  [Key.dsk, [down(Layer.layerCutout)]],
  [Key.layerUp, [down(Layer.layerTop)]],
  [Key.layerDown, [down(Layer.layerBottom)]],
  [Key.layerCopy, [down(Layer.layerCopy)]],
  [Key.layerMirror, [down(Layer.layerMirror)]],
  [Key.lockTbar, [down(Func.TbarLock)]],
  [Key.lockpanel, [down(Func.lockPanel)]],
  [Key.save, [down(Func.presetSave)]],
  [Key.del, [short(Func.switchDel), long(Func.switchMutiDel)]],
  [Key.savePresetPosition, [down(Ptz.savePresetPositon)]],
  [Key.putTimeCodeSource, [down(Time.timeCodePutSourec)]],
  [Key.putTimeCodeFPS, [down(Time.timeCodePutFPS)]],
  [Key.startTimeCode, [down(Time.startTimeCode)]],
  [Key.resetTimeCode, [down(Time.resetTimeCode)]],
  [Key.ptzPreset1, [short(Ptz.ptzPresetApply1), long(Ptz.ptzPreset1)]],
  [Key.ptzPreset2, [short(Ptz.ptzPresetApply2), long(Ptz.ptzPreset2)]],
  [Key.up, [down(Ptz.ptzUp), up(Ptz.ptzStop)]],
  [Key.down, [down(Ptz.ptzDown), up(Ptz.ptzStop)]],
  [Key.left, [down(Ptz.ptzLeft), up(Ptz.ptzStop)]],
  [Key.right, [down(Ptz.ptzRight), up(Ptz.ptzStop)]],
  [Key.num0, [down(Pad.num0)]],
  [Key.num1, [down(Pad.num1)]],
  [Key.num2, [down(Pad.num2)]],
  [Key.num3, [down(Pad.num3)]],
  [Key.num4, [down(Pad.num4)]],
  [Key.num5, [down(Pad.num5)]],
  [Key.num6, [down(Pad.num6)]],
  [Key.num7, [down(Pad.num7)]],
  [Key.num8, [down(Pad.num8)]],
  [Key.num9, [down(Pad.num9)]],
  [Key.spot, [down(Pad.point)]],
  [Key.back, [down(Pad.back)]],
  [Key.add, [down(Pad.add)]],
  [Key.sub, [down(Pad.minus)]],
  [Key.enter, [down(Pad.enter)]],
  [Key.swap, [down(Func.swap)]],
  [Key.cut, [down(Func.cut)]],
  [Key.take, [down(Func.take)]],
  [Key.cuePlay, [down(Cue.playCue)]],
  [Key.cueStartNew, [down(Cue.startAnewCue)]],
  [Key.cueStop, [down(Cue.stopCue)]],
  [Key.cuePrevious, [down(Cue.previousCue)]],
  [Key.cueNext, [down(Cue.nextCue)]],
  [Key.layerEffectTimeQuickAdd, [long(Func.layerEffectTimeQuickAddStart), up(Func.LayerEffectTimeQuickAddEnd)]],
  [Key.layerEffectTimeQuickMinus, [long(Func.layerEffectTimeQuickMinusStart), up(Func.layerEffectTimeQuickMinusEnd)]],
  [Key.layerEffectTimeAdd, [down(Func.layerEffectTimeAdd)]],
  [Key.layerEffectTimeMinus, [down(Func.layerEffectTimeMinus)]],
  [Key.effectSwitch, [down(Func.layerEffectSwitch)]],
  [Key.presetLoadNext, [down(Func.loadNextPreset)]],
  [Key.doraziShowPic, [down(Func.showStaticImage)]],
  [Key.doraziDeviceMonitor, [down(Func.showDeviceMonitoring)]],
  [Key.doraziShowVideo, [down(Func.showVideo)]],
  [Key.doraziShowTme, [down(Func.showTimeCode)]],
  [Key.doraziShowNext, [down(Func.switchNext)]],
  [Key.doraziEnlargeImg, [down(Func.amplifierImage)]],
  [Key.doraziShrinkImg, [down(Func.reduceImage)]],
  [Key.doraziShowMain, [down(Func.mainScreen)]],
  [Key.deviceSwitch, [down(Func.deviceSwitch)]],
  [Key.inputSwitch, [down(Func.inputTypeSwitch)]],
  [Key.sourceBackup, [down(Func.sourceBackupSwitch)]],
  [Key.companionPlugin, [down(Func.companionSwitchOn)]],
  [Key.loadToPgm, [down(Func.loadToPgm)]],
];

/**
 * The actions are cloned in depth, so a caller may change its list without changing the defaults
 * for everyone else. This works because they are plain data; a function among them would make
 * structuredClone throw.
 */
export const listDefaultKeyFuncs = (): KeyFunc[] =>
  ACTIONS.map(([keyMode, eventCmdList]) => ({ keyMode, eventCmdList: structuredClone(eventCmdList) }));

/**
 * Returns the table's own list and not a copy, so callers must only read it. A kind of key without
 * a row, such as Key.unbind, gets an empty list.
 */
export const getDefaultActions = (keyMode: Key): readonly KeyEventAction[] =>
  ACTIONS.find(([mode]) => mode === keyMode)?.[1] ?? [];
