// What the bridge in a page and the registry in the shell agree on. A request has the name of its bridge member.

const words = <const Names extends readonly string[]>(...names: Names) => names;

/** Requests that the shell answers. */
export const SERVED_REQUESTS = words(
  'winMin',
  'winMax',
  'winRestore',
  'winClose',
  'winTop',
  'winFocus',
  'winBlur',
  'winDisableMouse',
  'winIsMaximizable',
  'winResize',
  'winSetSize',
  'winOpenWindowState',
  'getFullScreenState',
  'hideSplash',
  'setAccessibilitySupportEnabled',
  'sendTo',
  'getBrowserWindow',
  'getRuntimeApp',
  'getResidentPreset',
  '_getSystemMemoryInfo',
  'openUrlInBrowser',
  'setLog',
  'writeLogFile',
  'nodeCMD',
  'selectFiles',
  'saveFile',
  'upgrade',
  'plugInUpgrade',
  'handleUpdate',
  'verifyPlugInUpgradeFile',
  'projectImport',
  'projectImportByPath',
  'handleEdidImport',
  'edidImportByPath',
  'handleEdidExport',
  'edidExportByPath',
  'handleSdpExport',
  'sdpExportByPath',
  'handleThreeDLUTImport',
  'CTLFixAdjustImport',
  'CTLFixAdjustExport',
  'handleExportDeviceBcpFile',
  'uploadCorrectionCoefficient',
  'exportCorrectionSelectFile',
  'exportCorrectionRequest',
  'handleExportIpcFile',
  'handleCustomKeyImport',
  'handleCustomKeyExport',
  'handleGalleryImport',
  'handleGalleryExport',
  'handleGalleryExportCancel',
  'savePictureFile',
  'getSmartScreenStaticPictureStorageUsage',
  'handlePdfFileValidate',
  'handlePdfFileImport',
  'getNetworkInfo',
  'getUDiskPathName',
  'deleteFolderRecursive',
  'copyFileToUDisk',
  'openVirtualConsole',
  'openUserMenusWindow',
  'openOrlanMini',
  'orlanminiGetPCUUID',
  'orlanminiSetPCUUID',
  'orlanminiGetLocalTokenBySn',
  'orlanminiGetSourceId',
  'orlanminiGetAppearance',
  'orlanminiMainIpcResponse',
  'openCompanion',
  'getSystemLang',
  'getInstallLang',
  'setInstallLang',
  'queryLang',
  'modifyLang',
  'readSysLang',
  'writeSysLang',
  'executeJorvikLiteProgram',
  'excuteJorvikTestToolProgram',
  'handleVideoStationRestart',
  'handleStartConsoleMonitor',
  'handleGetConsoleMonitorInfo',
  'handleCloseConsoleMonitor',
  'handleInitSerialPortWorker',
  'handleSerialPowerControl',
  'handleGetComList',
  'handleSerialPowerStart',
  'handleSerialCloseAll',
  'executeServerProgram',
  'readConfigJson',
  'sendVirtualDevices',
);

/** One-way notes from pages. All but the first go to a child window and are dropped while that window is not open. */
export const NOTES = words(
  'pushMsgToMain',
  'minimizeWindow',
  'maximizeWindow',
  'virtualWindowRestore',
  'closeWindow',
  'userManualMinimizeWindow',
  'userManualMaximizeWindow',
  'userManualWindowRestore',
  'userManualCloseWindow',
  'orlanminiCloseWindow',
  'orlanminiMinimizeWindow',
  'orlanminiMaximizeWindow',
  'orlanminiWindowRestore',
  'companionMinimizeWindow',
  'companionMaximizeWindow',
  'companionWindowRestore',
  'companionCloseWindow',
);

/** The note that the bridge itself sends once per page load. */
export const LOAD_NOTE = 'preload-ready';

export type ServedRequest = (typeof SERVED_REQUESTS)[number];
export type Note = (typeof NOTES)[number];

/** Names of the messages that the shell sends to pages. */
export const ShellMessage = {
  /** What `onMainSendMsg` receives. */
  broadcast: 'main-to-renderer',
  powerState: 'power-state',
  /** Whether the console is running, for the key screen. */
  consoleState: 'console-state',
  /** An upgrade package was chosen and is being tested. */
  upgradeFileLoading: 'upgrade-file-loading',
  /** A question of the small-device page, for the main page to answer with `orlanminiMainIpcResponse`. */
  mainPageQuestion: 'orlanmini-main-question',
  /** The present look of the console, for the page of the small device. */
  appearance: 'orlanmini-appearance',
  /** The companion's settings window has opened. */
  companionReady: 'companion-ready',
  /** The start of an export with the path of its file, for the companion pages. */
  companionDownload: 'FROM_VESKO_TO_PLUG_IPC_MESSAGE',
} as const;

/** What the small-device page asks of the main page. */
export enum MainPageQuestion {
  getPcUuid = 'get-pc-uuid',
  setPcUuid = 'set-pc-uuid',
  token = 'get-local-token-by-sn',
  sourceId = 'get-source-id',
  appearance = 'get-appearance',
}

export interface MainPageRequest {
  requestId: number;
  action: MainPageQuestion;
  /** The details of the question. `refused` is a token that the device no longer takes. */
  payload: { uuid?: string; sn?: string; refused?: string };
}

/** The `type` of the broadcast that tells of the full-screen state. */
export const FULL_SCREEN_STATE = 'fullScreenState';

/** Stands for a large byte array in an answer, with the address where the page fetches it, once. */
export const BYTES_ADDRESS = '\0bytesAddress';

export type PageToShell =
  { kind: 'request'; id: number; name: string; args: unknown[] } | { kind: 'note'; name: string; args: unknown[] };

export type ShellToPage =
  { kind: 'reply'; id: number; value?: unknown; error?: string } | { kind: 'message'; name: string; content: unknown };
