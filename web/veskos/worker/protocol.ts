// The messages between the page and the command worker. All of them are plain data.
import type { DeviceReportHeader } from '../../common/frames/index';
import type { Failure, ServiceReply } from '../api/client/serviceReply';
import type { EndpointName } from '../api/contract/index';
import type { SetBindsPayload } from '../device/settings/deskControls';
import type { RuntimeConfig } from '../foundation/config/configScript';
import type { AspectLock } from '../foundation/enums/layer';
import type { DataChangeCommandTag } from '../foundation/enums/messages';
import type { LayerSourceTabLabel } from '../foundation/enums/source';
import type { MessageId } from '../foundation/messages/lookup';
import type { AdditionInfo } from '../foundation/types/businessSnapshot';
import type { DeviceKey } from '../foundation/types/deviceKey';
import type { BizData, KeyTurnData } from './modelTypes';

export enum WorkerMessageType {
  INIT = 'INIT',
  BIZ_DATA_MSG = 'BIZ_DATA_MSG',
  DATA_CHANGE_MSG = 'DATA_CHANGE_MSG',
  PANEL_COMMAND_MSG = 'PANEL_COMMAND_MSG',
  RESOURCE_ASSESS_RESPONSE = 'RESOURCE_ASSESS_RESPONSE',
  SETTING_APPLIED = 'SETTING_APPLIED',
  SCREEN_CHOSEN = 'SCREEN_CHOSEN',
  SET_BINDING = 'SET_BINDING',
  LAYER_KEY_TURN = 'LAYER_KEY_TURN',
  LAYER_RETURNED = 'LAYER_RETURNED',
  AppLogger = 'AppLogger',
  HttpLogger = 'HttpLogger',
  SyncAllDataToConsole = 'SyncAllDataToConsole',
  ResourceAssess = 'ResourceAssess',
  TokenRefused = 'TokenRefused',
  KeySent = 'KeySent',
  BackupUnheard = 'BackupUnheard',
  KeyFailed = 'KeyFailed',
  MiniKeyDropped = 'MiniKeyDropped',
  LayerKeyWaits = 'LayerKeyWaits',
  LayerKeyEnded = 'LayerKeyEnded',
}

/** The kinds of messages with results. Each command module has its own. */
export enum PageMessageKind {
  func = 'func',
  layer = 'layer',
  preset = 'preset',
  screen = 'screen',
  custom = 'custom',
}

/** The stage of a command. */
export enum ResultAction {
  before = 'before',
  start = 'start',
  finish = 'finish',
  message = 'message',
  selectedScreenSync = 'selectedScreenSync',
}

export enum WorkerCustomTag {
  binding = 'binding',
  midiValue = 'midiValue',
  pushProgressValue = 'pushProgressValue',
  deleteScreenOrder = 'deleteScreenOrder',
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
  /** Further data for a command that was put off. */
  params?: object;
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
  miniStatus: boolean;
  miniSn?: string;
  /** The switcher to which the small console is bound. Its keys act on no other one, whatever the page has selected. */
  switcherSn?: string;
}

/** A command of the page, or a report with its tag. Only a report has a header. */
export interface DataChangeCommand<Payload = unknown> {
  command: DataChangeCommandTag | number;
  header?: ReportHeader;
  payload: Payload;
}

export interface WorkerInit {
  sourceId?: string;
  cfg?: RuntimeConfig;
  /** The address of the service, with its prefix and a slash at the end. */
  baseURL: string;
  runtime?: string;
  clientType?: number;
  /** The number of the page's newest request. */
  newestRequest?: number;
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

export interface ResourceAssessResponse {
  requestId: string;
  result?: unknown;
}

/** A layer key that waits for its place among the page's edits. */
export interface WaitingLayerKey {
  key: KeyCommand;
  /** The tab of the source keys when the key was pressed. It may be another one when the key's turn comes. */
  sourceTab: LayerSourceTabLabel;
  deviceStatus?: DeviceStatus;
  /** The name under which the worker keeps a key that came before the data that it needs. */
  heldAs?: string;
}

/** Tells the worker that the turn of a layer key has come, with the page's data at this moment. */
export interface LayerKeyTurn extends WaitingLayerKey {
  data: KeyTurnData;
  /** The reason why the page would not make this edit now, as a text for the operator. */
  obstacle?: string;
  /** The lock of the aspect ratio that a new layer gets. */
  aspectLock?: AspectLock;
}

/** The result of a layer key, as far as the page has to know it before its next edit. */
export interface LayerKeyOutcome {
  /** The devices that were asked to change layers. */
  changedSns: string[];
  /** The layers that were deleted although their replacement could not be made. */
  lost: DeviceKey[];
  /** Whether a part of the operator's command was not carried out. */
  hasFailed: boolean;
  /** The devices that have not answered, so that their layers are unknown. */
  silentSns: string[];
}

/** The purpose of a key that has failed, with the name of its layer, source or preset. */
export interface KeySubject {
  actionId: MessageId;
  name?: string;
}

/** The small console whose key was dropped, and the reason. */
export interface DroppedMiniKey {
  /** The name of the console. */
  name: string;
  reasonId: MessageId;
}

export type ToCommandWorker = (
  | WorkerInitMessage
  | BizDataMessage
  | { type: WorkerMessageType.DATA_CHANGE_MSG; payload: DataChangeCommand }
  | { type: WorkerMessageType.PANEL_COMMAND_MSG; payload: PanelCommand }
  | { type: WorkerMessageType.RESOURCE_ASSESS_RESPONSE; payload: ResourceAssessResponse }
  /** The page has applied the setting change of one key, and has sent the result. */
  | { type: WorkerMessageType.SETTING_APPLIED }
  /** The page has followed one screen key, and has sent which screens are chosen now. */
  | { type: WorkerMessageType.SCREEN_CHOSEN }
  | { type: WorkerMessageType.SET_BINDING; payload: SetBindsPayload }
  | { type: WorkerMessageType.LAYER_KEY_TURN; payload: LayerKeyTurn }
  /** The page has tried to make a lost layer again. There is no id if that has failed. */
  | { type: WorkerMessageType.LAYER_RETURNED; payload: { layerId?: number } }
) & {
  /** The path of the page on display. */
  pathname?: string;
};

export interface CommandResult<Extra = unknown> {
  action?: ResultAction;
  /** The reply of the service, which may be a refusal. */
  resp?: ServiceReply;
  extra?: Extra;
  /** When the command began and when its answer came, in milliseconds since the epoch. */
  start?: number;
  end?: number;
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
  /** Whether the change came from a small console, which need not be told of it. */
  isNotSendDataChange?: boolean;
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

export interface ResourceAssessMessage {
  type: WorkerMessageType.ResourceAssess;
  payload: { requestId: string; action: string; payload: object };
}

export type FromCommandWorker =
  | WorkerResultMessage
  | WorkerLogMessage
  | ResourceAssessMessage
  | { type: WorkerMessageType.TokenRefused; payload: { token: string } }
  /** A key's command that devices may have carried out. The page reads those that report nothing of it. */
  | { type: WorkerMessageType.KeySent; payload: { name: EndpointName; body: unknown } }
  /** A device has said nothing of its new backup pairs, so the page reads them. */
  | { type: WorkerMessageType.BackupUnheard; payload: { sn: string } }
  | { type: WorkerMessageType.KeyFailed; payload: Failure; subject?: KeySubject }
  | { type: WorkerMessageType.MiniKeyDropped; payload: DroppedMiniKey }
  | { type: WorkerMessageType.LayerKeyWaits; payload: WaitingLayerKey }
  | { type: WorkerMessageType.LayerKeyEnded; payload: LayerKeyOutcome }
  | { type: WorkerMessageType.SyncAllDataToConsole };

export type PostToPage = (message: FromCommandWorker) => void;
