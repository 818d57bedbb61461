import type { ThemeId } from '../../../kit/theme/tokens';
import type { ConsoleType } from '../../foundation/enums/deskConfig';
import type { ConsoleModelTag, ConsoleStatusTag, VirtualConsoleTag } from '../../foundation/enums/messages';
import type { LayerSourceTabLabel } from '../../foundation/enums/source';
import type { LocaleId } from '../../foundation/messages/localeId';
import type { MiniBindingConfig } from '../../worker/modelTypes';
import type { PlugInDevice, PlugInModelTag, PlugInProject } from '../stores/plugInModel';

interface SourceChoice {
  sn: string;
  signalType: LayerSourceTabLabel;
}

/** The messages of the desk's window to the main page, by tag. */
export interface MessagesToVesko {
  /** The window shows its keys and has none of the console's data yet. */
  [VirtualConsoleTag.virtualConsoleReady]: undefined;
  [VirtualConsoleTag.virtualConsoleClose]: undefined;
  /** The window asks for the lights of all keys again. */
  [VirtualConsoleTag.resetKeysStateTag]: undefined;
  [VirtualConsoleTag.changeDeviceTag]: SourceChoice;
  [VirtualConsoleTag.changeSourceTypeTag]: SourceChoice;
  [VirtualConsoleTag.changeBatchBindDeviceTag]: SourceChoice;
  [VirtualConsoleTag.orlanminiDataChangeTag]: { consoleType: string; miniSn: string; switcherSn: string };
  /**
   * Objects of the project lie on other keys in this habit. `miniSn` names the small console whose habit it is, if any.
   */
  [VirtualConsoleTag.habitPositionsTag]: { habitId: number; projectId: string; miniSn?: string };
  /**
   * Whether the window binds the controls of a desk by itself, to calibrate its levers. It may be a small console's.
   */
  [VirtualConsoleTag.controlsHeldTag]: { isHeld: boolean; miniSn?: string };
}

/**
 * The messages of the main page to the desk's window, by tag. The business data has the tags of the store it goes into.
 */
export interface MessagesToVirtual {
  /** The lists of objects, by their own tags. A list that is missing has not changed. */
  [ConsoleModelTag.fullDataTag]: Partial<Record<ConsoleModelTag, unknown>>;
  /**
   * The devices whose feature descriptions are stored. All windows share one database, so the descriptions themselves
   * are not sent.
   */
  [ConsoleModelTag.xmlCacheTag]: { projectSns: readonly string[] };
  [VirtualConsoleTag.consoleType]: ConsoleType;
  /** The main page has started, also after a reload. A window that is open says again that it is ready. */
  [VirtualConsoleTag.pcVeskoReload]: undefined;
  /** Whether the console has a project open, and so carries out the keys. */
  [ConsoleStatusTag.isVirtualConsoleReady]: boolean;
  [VirtualConsoleTag.closePcVirtualWinow]: undefined;
  [VirtualConsoleTag.changeLangTag]: { locale: LocaleId; theme: ThemeId };
  [VirtualConsoleTag.miniBindingConfigMapTag]: Readonly<Record<string, MiniBindingConfig>>;
  [VirtualConsoleTag.routeData]: string;
}

/** The messages of the companion's management window to the main page, by tag. */
export interface MessagesFromPlugIn {
  /** The window is there, and knows no device yet. */
  ready: undefined;
}

/** The messages to the companion's management window, by tag. */
export interface MessagesToPlugIn {
  [PlugInModelTag.projectTag]: PlugInProject;
  [PlugInModelTag.deviceTag]: readonly PlugInDevice[];
  [PlugInModelTag.miniDeviceListTag]: readonly PlugInDevice[];
}
export type MessageToPlugIn = WindowMessage<MessagesToPlugIn>;

/** A message between two windows, such as `{ tag, data }`. */
export type WindowMessage<Messages> = {
  [Tag in keyof Messages]: undefined extends Messages[Tag]
    ? { tag: Tag; data?: undefined }
    : { tag: Tag; data: Messages[Tag] };
}[keyof Messages];

/** The page that the desk's window is to show. */
export interface RouterChange {
  type: 'router-change';
  router: string;
  locale: LocaleId;
  theme: ThemeId;
}
