// The messages between the page and the command worker. All of them are plain data.
import type { DeviceReportHeader } from '../../common/frames/index';
import type { Failure } from '../api/client/serviceReply';
import type { EndpointName } from '../api/contract/index';
import type { Hold } from '../device/screenRules/commonState';
import type { MovedValue, SetBindsPayload } from '../device/settings/deskControls';
import type { DroppedSource } from '../device/sources/layerSource';
import type { RuntimeConfig } from '../foundation/config/configScript';
import type { DataChangeCommandTag } from '../foundation/enums/messages';
import type { MessageId } from '../foundation/messages/lookup';
import type { AdditionInfo } from '../foundation/types/businessSnapshot';
import type { BizData } from './modelTypes';

export enum WorkerMessageType {
  INIT = 'INIT',
  BIZ_DATA_MSG = 'BIZ_DATA_MSG',
  DATA_CHANGE_MSG = 'DATA_CHANGE_MSG',
  PANEL_COMMAND_MSG = 'PANEL_COMMAND_MSG',
  SETTING_APPLIED = 'SETTING_APPLIED',
  SCREEN_CHOSEN = 'SCREEN_CHOSEN',
  ScreenClicked = 'ScreenClicked',
  ChoiceAsked = 'ChoiceAsked',
  RequestNumbered = 'RequestNumbered',
  SET_BINDING = 'SET_BINDING',
  AppLogger = 'AppLogger',
  HttpLogger = 'HttpLogger',
  SyncAllDataToConsole = 'SyncAllDataToConsole',
  TokenRefused = 'TokenRefused',
  KeySent = 'KeySent',
  CoverKey = 'CoverKey',
  BackupKey = 'BackupKey',
  KeyFailed = 'KeyFailed',
  KeyUnanswered = 'KeyUnanswered',
  KeyDropped = 'KeyDropped',
  LayerKey = 'LayerKey',
}

/** The kinds of messages with results. Each command module has its own. */
export enum PageMessageKind {
  func = 'func',
  preset = 'preset',
  screen = 'screen',
  custom = 'custom',
}

/** The stage of a command. */
export enum ResultAction {
  before = 'before',
  message = 'message',
  selectedScreenSync = 'selectedScreenSync',
}

export enum WorkerCustomTag {
  binding = 'binding',
  midiValue = 'midiValue',
  pushProgressValue = 'pushProgressValue',
}

export type ReportHeader = Partial<DeviceReportHeader>;

/** A pressed key with the command that it stands for. */
export interface KeyCommand {
  command: number;
  /** The position of the key. */
  index?: number;
  /** The details of the command. A small console names its switcher here. */
  payload?: { deviceSN?: string; [field: string]: unknown };
  additionInfos?: AdditionInfo[];
}

/** A decoded report. Its data is not checked. */
export interface PanelCommand {
  tag: number;
  header?: ReportHeader;
  data?: unknown;
}

/** The kind of desk on which a key was pressed. */
export interface DeviceStatus {
  isOrlanMini: boolean;
  miniSn?: string;
  /** When the key of a small console came, by the clock of the worker. A busy page carries that out later. */
  keyAtMs?: number;
  /** The switcher to which the small console is bound. Its keys act on no other one, whatever the page has selected. */
  switcherSn?: string;
}

/** A command of the page that changes what the desk shows. */
export interface DataChangeCommand<Payload = unknown> {
  command: DataChangeCommandTag | number;
  payload: Payload;
}

export interface WorkerInit {
  sourceId?: string;
  cfg?: RuntimeConfig;
  /** The address of the service, with its prefix and a slash at the end. */
  baseURL: string;
  runtime?: string;
}

/** The first message to the worker. The port for reports is sent with it. */
export interface WorkerInitMessage {
  type: WorkerMessageType.INIT;
  payload: WorkerInit;
}

export interface BizDataMessage {
  type: WorkerMessageType.BIZ_DATA_MSG;
  payload: { [Tag in keyof BizData]: { tag: Tag; data: BizData[Tag] } }[keyof BizData];
}

/** A source as a key names it. */
export type NamedSource = DroppedSource & { deviceSN: string };

/** A layer or source key, which the page carries out. */
export interface LayerKeyPress {
  key: KeyCommand;
  deviceStatus?: DeviceStatus;
  /** The moment of the press by the clock of the system, which all threads share. */
  pressedAtMs: number;
  /** The numbers of the lists of layers that the desk may have shown at the press. */
  layersNumbers?: readonly number[];
}

/** A key that cuts, takes or matches, which the page carries out. */
export interface SwitchKeyPress extends KeyCommand {
  /** The switcher of a small console, whose screens alone are meant. */
  switcherSn?: string;
}

/** A key for programme edit that the worker leaves to the page, with its screens. */
export interface EditKeyPress extends KeyCommand {
  guids: readonly string[];
}

/** A key that freezes screens, makes them black or releases them. */
export interface CoverKeyPress {
  /** What the press is known by. */
  press: string;
  guids: readonly string[];
  /** What the key puts on the screens. One that releases them puts nothing. */
  hold?: Hold;
  /** Whether the service has taken it, once that is known. */
  isTaken?: boolean;
}

/** A movement of a knob or fader, as the worker hands it to the page. */
export interface TimedMove extends MovedValue {
  /** The moment of the movement by the clock of the system. */
  movedAtMs: number;
}

/** The purpose of a key that has failed, with the name of its layer, source or preset. */
export interface KeySubject {
  actionId: MessageId;
  name?: string;
}

/** The reason why a key was dropped before anything was done for it. */
export interface DroppedKey {
  reasonId: MessageId;
  /** The name of the small console, where the reason lies with that. */
  name?: string;
}

export type ToCommandWorker =
  | WorkerInitMessage
  | BizDataMessage
  | { type: WorkerMessageType.DATA_CHANGE_MSG; payload: DataChangeCommand }
  | { type: WorkerMessageType.PANEL_COMMAND_MSG; payload: PanelCommand }
  /** The page has applied the setting change of one key, and has sent the result. */
  | { type: WorkerMessageType.SETTING_APPLIED }
  /**
   * The page has answered one screen key or question, and has sent which screens are chosen now. A later click may have
   * overtaken it, at this moment by the clock of the system.
   */
  | { type: WorkerMessageType.SCREEN_CHOSEN; overtakenAtMs?: number }
  /** The operator has chosen screens by a click at this moment, by the clock of the system. The page has sent which. */
  | { type: WorkerMessageType.ScreenClicked; clickedAtMs: number }
  | { type: WorkerMessageType.SET_BINDING; payload: SetBindsPayload }
  /** The page has given a request this number. */
  | { type: WorkerMessageType.RequestNumbered; payload: number };

export interface CommandResult<Extra = unknown> {
  action?: ResultAction;
  extra?: Extra;
  /** The desk on which a layer or screen was selected. */
  isMiniAndInProject?: DeviceStatus;
}

/** The reason why a key did nothing, as a message for the operator. */
export interface KeyNotice {
  type: 'message';
  data: MessageId;
  subject?: KeySubject;
}

/** The result of a key that changes a setting of the page. */
export interface SettingChange<Options> extends KeyCommand {
  options: Options;
}

export interface WorkerResultMessage<Extra = unknown> {
  type: PageMessageKind;
  /** The tag is the command's code, or a `WorkerCustomTag`. */
  payload: { tag: number | WorkerCustomTag; data: CommandResult<Extra> };
}

export type WorkerLogLevel = 'info' | 'error';

export interface WorkerLogMessage {
  type: WorkerMessageType.AppLogger | WorkerMessageType.HttpLogger;
  payload: { type: WorkerLogLevel; data: string };
}

export type FromCommandWorker = (
  | WorkerResultMessage
  | WorkerLogMessage
  /** The worker has given a request this number. */
  | { type: WorkerMessageType.RequestNumbered; payload: number }
  | { type: WorkerMessageType.TokenRefused; payload: { token: string } }
  /** A key's command that devices may have carried out. The page reads those that report nothing of it. */
  | { type: WorkerMessageType.KeySent; payload: { name: EndpointName; body: unknown } }
  /** The worker sends freeze or black for these screens, or has the answer. */
  | { type: WorkerMessageType.CoverKey; payload: CoverKeyPress }
  /** A key that switches the backup pair of this source. */
  | { type: WorkerMessageType.BackupKey; payload: NamedSource }
  | { type: WorkerMessageType.KeyFailed; payload: Failure; subject?: KeySubject }
  /** The devices take long to answer a key, which still counts. */
  | { type: WorkerMessageType.KeyUnanswered; subject: KeySubject }
  | { type: WorkerMessageType.KeyDropped; payload: DroppedKey }
  | { type: WorkerMessageType.LayerKey; payload: LayerKeyPress }
  | { type: WorkerMessageType.SyncAllDataToConsole }
  /** A key waits to learn which screens are chosen. */
  | { type: WorkerMessageType.ChoiceAsked }
) & {
  /** When it left the worker, by the clock of the system. That is the moment of the press for a key that it is about. */
  sentAtMs?: number;
};

export type PostToPage = (message: FromCommandWorker) => void;
