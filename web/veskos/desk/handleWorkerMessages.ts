import { nextAfter } from '../../common/nextAfter';
import { toast } from '../../kit/toast/toast';
import { describeRefusal } from '../api/changes/tellRefusal';
import { answeredCommands } from '../api/client/answeredCommands';
import { formatAuxMessage } from '../device/featureFiles/auxNames';
import { deviceReportBus } from '../device/reports/reportBus';
import { FuncCommandCode, NumPadKeyCode } from '../foundation/enums/commands';
import { isMember } from '../foundation/enums/memberName';
import { OnOff } from '../foundation/enums/screen';
import { tagSequence } from '../foundation/ids/tagSequence';
import { deviceDirectory } from '../foundation/instances/currentDevice';
import { formatMessage } from '../foundation/messages/lookup';
import { changeInBatch } from '../foundation/stores/changeBatch';
import { pageJumpCommand } from '../foundation/stores/consoleAtoms';
import { PTZ_FUNCTIONS, TIMECODE_FUNCTIONS } from '../foundation/tables/consoleTabCommands';
import type { SwitchEffect } from '../foundation/types/preset';
import { isOfEndedProject } from '../foundation/utils/readInputTime';
import { useEditorStore } from '../layers/layerEditorStore';
import { chooseLoadTarget } from '../scenes/load/loadObstacles';
import { confirmKey, followCoverKey, type SwitchedByKey } from '../scenes/switching/confirmKey';
import { pressBlack, pressFreeze } from '../scenes/switching/holdScreens';
import { pressPgmEdit } from '../scenes/switching/pgmEdit';
import { cutScreens, matchProgramme, takeWithProjectEffect } from '../scenes/switching/switchScreens';
import { getHoldTargets } from '../scenes/switching/switchTargets';
import type { ConsoleWorkerBridge } from '../worker/ConsoleWorkerBridge';
import { isOnSwitcher } from '../worker/commands/keyTargets';
import { toLoadTarget } from '../worker/commands/settingKeys';
import {
  type EditKeyPress,
  type KeyNotice,
  type KeySubject,
  PageMessageKind,
  type SettingChange,
  type SwitchKeyPress,
  WorkerMessageType,
} from '../worker/protocol';
import { switchCompanion, switchMvr } from './companion/companionKey';
import { findPanelSources } from './feeders/readPanel';
import { typeWithNumberPad } from './hardware/numberPad';
import { useConsoleConfigStore } from './stores/consoleConfigStore';

type ResultHandlers = Readonly<Partial<Record<number | string, (extra: never) => void>>>;

/**
 * Makes the handlers for the results of function keys. Those of freeze, fade to black and programme edit draw nothing:
 * the page shows what the devices report, and not what they were asked for.
 */
function createFuncResultHandlers(bridge: ConsoleWorkerBridge, flushEditor: () => void): ResultHandlers {
  /** Applies new settings. The worker is sent them before it is told to let go of its own. */
  function apply(change: () => void): void {
    if (!isOfEndedProject()) change();
    flushEditor();
    bridge.post({ type: WorkerMessageType.SETTING_APPLIED });
  }
  const applyEffect = ({ options }: SettingChange<SwitchEffect>) =>
    apply(() => useEditorStore.setState({ switchEffect: options }));

  return {
    [FuncCommandCode.layerEffectTimeAdd]: applyEffect,
    [FuncCommandCode.layerEffectTimeQuickAddStart]: applyEffect,
    [FuncCommandCode.layerEffectTimeMinus]: applyEffect,
    [FuncCommandCode.layerEffectTimeQuickMinusStart]: applyEffect,
    [FuncCommandCode.swap]: ({ options }: SettingChange<{ enable: OnOff }>) =>
      apply(() => useEditorStore.setState({ enableSwap: options.enable })),
    [FuncCommandCode.loadToPgm]: ({ options }: SettingChange<{ enable: OnOff }>) =>
      apply(() => chooseLoadTarget(toLoadTarget(options.enable))),
    [FuncCommandCode.screenFreeze]: followHoldKey(pressFreeze),
    [FuncCommandCode.screenFTB]: followHoldKey(pressBlack),
    [FuncCommandCode.PGMEdit]: followEditKey,
    [FuncCommandCode.take]: sendFirst(takeWithProjectEffect),
    [FuncCommandCode.cut]: sendFirst(cutScreens),
    [FuncCommandCode.matchPGM]: sendFirst(matchProgramme),
    [FuncCommandCode.deviceSwitch]: showNextDevice,
    [FuncCommandCode.inputTypeSwitch]: showNextTab,
    [FuncCommandCode.lockPanel]: () => deviceReportBus.emit('lock-panel', { enable: OnOff.on }),
    [FuncCommandCode.unlockPanel]: () => deviceReportBus.emit('lock-panel', { enable: OnOff.off }),
    [FuncCommandCode.mvr]: switchMvr,
    [FuncCommandCode.companionSwitchOn]: () => switchCompanion(true),
    [FuncCommandCode.companionSwitchOff]: () => switchCompanion(false),
  };
}

/** Has the request of a key leave before the page shows anything of it, as that of a press on the page does. */
const sendFirst = (press: typeof cutScreens) => (key: SwitchKeyPress) => changeInBatch(() => press(key));

/** Follows a key for freeze or black that the worker has carried out, or has left to the page because of a T-bar. */
const followHoldKey = (press: typeof pressFreeze) => (key: SwitchedByKey | SwitchKeyPress) =>
  'screenGuidList' in key
    ? confirmKey(key)
    : press(getHoldTargets().filter((screen) => isOnSwitcher(screen, key.switcherSn)));

/** Follows a key for programme edit in the same way. */
const followEditKey = (key: SwitchedByKey | EditKeyPress) =>
  'screenGuidList' in key ? confirmKey(key) : pressPgmEdit(...key.guids);

/** Has the keys show the sources of the screen's next device, on the same tab. */
function showNextDevice(): void {
  const { snList, device, signalType } = findPanelSources();
  const sn = nextAfter(snList, device?.sn);
  if (sn) useConsoleConfigStore.setState({ selectPanelDeviceSn: sn, signalType });
  else
    toast.warning(formatMessage({ id: device ? 'desk-key-single-device' : 'editor-please-select-the-screen-first' }));
}

function showNextTab(): void {
  const { device, tabs, signalType } = findPanelSources();
  const next = nextAfter(tabs, signalType);
  if (device && next) useConsoleConfigStore.setState({ selectPanelDeviceSn: device.sn, signalType: next });
}

const isPageJump = (tag: unknown): tag is number =>
  typeof tag === 'number' && [...PTZ_FUNCTIONS, ...TIMECODE_FUNCTIONS].includes(tag);

/** Shows the worker's notices and applies its results. Gives the function that ends it. */
export function handleWorkerMessages(bridge: ConsoleWorkerBridge, flushEditor: () => void): () => void {
  const funcResults = createFuncResultHandlers(bridge, flushEditor);

  return bridge.handle((message) => {
    switch (message.type) {
      case WorkerMessageType.TokenRefused:
        return deviceDirectory.dropRefusedToken(message.payload.token);
      case WorkerMessageType.RequestNumbered:
        return tagSequence.set('', message.payload);
      case WorkerMessageType.KeySent:
        return answeredCommands.emit('answered', { ...message.payload, seq: 0, ip: undefined, port: undefined });
      case WorkerMessageType.CoverKey:
        return followCoverKey(message.payload);
      case WorkerMessageType.KeyFailed:
        return toast.error(describeKeyFailure(describeRefusal(message.payload), message.subject));
      case WorkerMessageType.KeyUnanswered:
        return toast.warning(describeKeyFailure(formatMessage({ id: 'desk-key-unanswered' }), message.subject));
      case WorkerMessageType.KeyDropped: {
        const { name, reasonId } = message.payload;
        return toast.warning(formatMessage({ id: reasonId }, { name }));
      }
      case PageMessageKind.func:
      case PageMessageKind.preset:
      case PageMessageKind.screen: {
        const { tag, data } = message.payload;
        if (isNotice(data.extra)) toast.warning(describeNotice(data.extra));
        else if (typeof tag === 'number' && isMember(NumPadKeyCode, tag)) typeWithNumberPad(tag);
        else if (isPageJump(tag)) pageJumpCommand.set({ command: tag });
        else if (message.type === PageMessageKind.func) funcResults[tag]?.(data.extra as never);
      }
    }
  });
}

const isNotice = (extra: unknown): extra is KeyNotice => (extra as { type?: unknown } | undefined)?.type === 'message';

function describeNotice({ data, subject }: KeyNotice): string {
  const { modelId } = useEditorStore.getState().activeScreenDeviceInfo[0] ?? {};
  return describeKeyFailure(formatAuxMessage(formatMessage, data, modelId), subject);
}

/**
 * Says which key of the desk has not worked, and on what. Several may have been pressed before the answer, and the eyes
 * are on the stage.
 */
export function describeKeyFailure(reason: string, subject?: KeySubject): string {
  if (!subject) return reason;
  const { actionId, name } = subject;
  const action = formatMessage({ id: actionId });
  const whole = name ? formatMessage({ id: 'desk-key-subject' }, { action, name }) : action;
  return formatMessage({ id: 'desk-key-failed' }, { action: whole, reason });
}
