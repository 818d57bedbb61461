// The messages between the page and the command worker. All of them are plain data.
import type { DeviceReportHeader } from '../../common/frames/index';
import type { Failure, ServiceReply } from '../api/client/serviceReply';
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
  SET_BINDING = 'SET_BINDING',
  LAYER_KEY_TURN = 'LAYER_KEY_TURN',
  LAYER_RETURNED = 'LAYER_RETURNED',
  AppLogger = 'AppLogger',
  HttpLogger = 'HttpLogger',
  SyncAllDataToConsole = 'SyncAllDataToConsole',
  ResourceAssess = 'ResourceAssess',
  TokenRefused = 'TokenRefused',
  KeyFailed = 'KeyFailed',
  MiniKeyDropped = 'MiniKeyDropped',
  LayerKeyWaits = 'LayerKeyWaits',
  LayerKeyEnded = 'LayerKeyEnded',
}

/** Each command module posts its results under its own kind. */
export enum PageMessageKind {
  func = 'func',
  layer = 'layer',
  preset = 'preset',
  screen = 'screen',
  common = 'common',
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

/** What a key means. */
export interface KeyCommand {
  command: number;
  /** The position of the key. */
  index?: number;
  /** A small console names the switcher that it works. */
  payload?: { deviceSN?: string; [field: string]: unknown };
  additionInfos?: AdditionInfo[];
  /** Only on a command that was held back. */
  params?: object;
}

/** A decoded report. Its data comes from the wire unchecked. */
export interface PanelCommand {
  tag: number;
  header?: ReportHeader;
  data?: unknown;
}

/** Which kind of desk a key was pressed on. */
export interface DeviceStatus {
  isOrlanMini: boolean;
  miniStatus: boolean;
  miniSn?: string;
  /** The switcher that the small console works. Its keys leave every other one alone, whatever the page has selected. */
  switcherSn?: string;
}

/** A command of the page, or a report under its tag. Only a report has a header. */
export interface DataChangeCommand<Payload = unknown> {
  command: DataChangeCommandTag | number;
  header?: ReportHeader;
  payload: Payload;
}

export interface WorkerInit {
  sourceId?: string;
  cfg?: RuntimeConfig;
  /** With the prefix of the service and a slash at the end. */
  baseURL: string;
  runtime?: string;
  clientType?: number;
}

/** The report port travels with it. */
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
  /** What the source keys showed when it was pressed. They may show something else when its turn comes. */
  sourceTab: LayerSourceTabLabel;
  deviceStatus?: DeviceStatus;
  /** Under this name the worker holds the key, which came before the data that it needs. */
  heldAs?: string;
}

/** Says that the turn of a layer key has come, and what the page shows at this moment. */
export interface LayerKeyTurn extends WaitingLayerKey {
  data: KeyTurnData;
  /** Why the page would not make this edit now, as a text for the operator. */
  obstacle?: string;
  /** The lock of the aspect ratio that a new layer gets. */
  aspectLock?: AspectLock;
}

/** What a layer key has done, as far as the page has to know before its next edit. */
export interface LayerKeyOutcome {
  /** The devices that were asked to change layers. */
  changedSns: string[];
  /** The layers that were deleted for a successor which then could not be made. */
  lost: DeviceKey[];
  /** Something that the operator asked for was not done. */
  hasFailed: boolean;
  /** Devices that have not answered, so that nobody knows which layers they have now. */
  silentSns: string[];
}

/** What a key that failed was to do, and with which layer, source or preset. */
export interface KeySubject {
  actionId: MessageId;
  name?: string;
}

/** Why a small console's key was dropped. */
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
  /** The page has dealt with one result that changes a switch setting, and has sent what came of it. */
  | { type: WorkerMessageType.SETTING_APPLIED }
  | { type: WorkerMessageType.SET_BINDING; payload: SetBindsPayload }
  | { type: WorkerMessageType.LAYER_KEY_TURN; payload: LayerKeyTurn }
  /** The page has tried to bring a lost layer back. Without an id it could not. */
  | { type: WorkerMessageType.LAYER_RETURNED; payload: { layerId?: number } }
) & {
  /** The page on display. */
  pathname?: string;
};

export interface CommandResult<Extra = unknown> {
  action?: ResultAction;
  /** The reply of the service. It may be a refusal. */
  resp?: ServiceReply;
  extra?: Extra;
  /** When the command began and when its answer came, in milliseconds since the epoch. */
  start?: number;
  end?: number;
  /** The desk that has selected a layer or screen. */
  isMiniAndInProject?: DeviceStatus;
}

/** Why a key has done nothing. */
export interface KeyNotice {
  type: 'message';
  data: MessageId;
  subject?: KeySubject;
}

/** The result of a key that changes a setting of the page. */
export interface SettingChange<Options> extends KeyCommand {
  options: Options;
  /** It came from a small console, which need not be told of it. */
  isNotSendDataChange?: boolean;
}

export interface WorkerResultMessage<Extra = unknown> {
  type: Exclude<PageMessageKind, PageMessageKind.common>;
  /** The tag is the command's code, or a `WorkerCustomTag`. */
  payload: { tag: number | WorkerCustomTag; data: CommandResult<Extra> };
}

/** Tells under which number a request left. Its tag is a report tag as decimal text. */
export interface SequenceMessage {
  type: PageMessageKind.common;
  payload: { data: { seq: { tag: `${number}`; value: number } } };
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
  | SequenceMessage
  | WorkerLogMessage
  | ResourceAssessMessage
  | { type: WorkerMessageType.TokenRefused; payload: { token: string } }
  | { type: WorkerMessageType.KeyFailed; payload: Failure; subject?: KeySubject }
  | { type: WorkerMessageType.MiniKeyDropped; payload: DroppedMiniKey }
  | { type: WorkerMessageType.LayerKeyWaits; payload: WaitingLayerKey }
  | { type: WorkerMessageType.LayerKeyEnded; payload: LayerKeyOutcome }
  | { type: WorkerMessageType.SyncAllDataToConsole };

export type PostToPage = (message: FromCommandWorker) => void;
