// What pages and shell agree on for files: the arguments and answers of every file request of the bridge.
import type { FileDialogOptions, FileFilter } from '../../../platform/index';
import type { ShellCode } from '../shellResult';

type NumberOf<Text> = Text extends `${infer Code extends number}` ? Code : never;
export type FailureCode = Exclude<NumberOf<`${ShellCode}`>, 0>;

/** Code 101 means that the operator has cancelled, unless the request says otherwise. Messages are for the log only. */
export interface Refusal {
  code: FailureCode;
  message?: string;
  data?: unknown;
}

/** The type of an answer: `code` 0 with what was asked for, or a refusal. */
export type Answer<Success = unknown> = ({ code: 0; message?: string } & Success) | Refusal;

/** The answer of the device service to an upload, whose codes are its own. 0 is success. */
export interface UploadAnswer {
  code: number;
  message?: string;
  data?: unknown;
}

/** The part of a dialog's options that the requests about the device service take. */
export type PickOptions = Pick<FileDialogOptions, 'filters' | 'buttonLabel'>;

/** How a device is reached: the `connectUrl` of its record, and the token of its login. */
export interface DeviceAccess {
  connectUrl: string;
  token: string;
}

// --- packages ---

export interface UpgradePackage {
  packPath: string;
  packInfo: Record<string, unknown>;
  /** The bytes of the whole package, where `isRead` has asked for them. */
  file?: Uint8Array;
}

export interface PlugInPackage {
  file: Uint8Array;
  fileName: string;
  config: { md5: string; plugin: unknown };
}

export type PlugInCheck = { isLegal: false } | ({ isLegal: boolean } & PlugInPackage);

/** An update of the console itself: the archive and what was unpacked from it, as paths. */
export interface ConsoleUpdate {
  path: string;
  hardware: string;
  software: string;
}

// --- projects ---

export interface ProjectFile {
  filePath: string;
  headerData: Record<string, unknown>;
  /** The description of the project. */
  jsonInfo: unknown;
}

// --- interfaces ---

export interface InterfaceUpload extends DeviceAccess {
  interfaceIds: { interfaceId: number }[];
}

export interface InterfaceDownload extends DeviceAccess {
  interfaceId: number;
  /** Which EDID the device gives. SDP files have no variants. */
  respondsType?: number;
}

export interface InterfaceImport {
  importData: InterfaceUpload;
  /** The file is an SDP file instead of an EDID file. */
  sdpImport?: boolean;
}

export interface InterfaceExport extends PickOptions {
  importData: InterfaceDownload;
  fileName?: string;
}

// --- LED walls ---

export interface FixAdjustArea extends DeviceAccess {
  cabinetId: number;
  x: number;
  y: number;
  width: number;
  height: number;
}

export interface FixAdjustUpload extends DeviceAccess {
  /** What the device service needs with the file. */
  params: unknown;
}

export interface CorrectionExport {
  /** The path of the request, which begins with a slash. */
  exportUrl: string;
  /** `path` is where the service writes the file: the path that the operator has chosen. */
  params: { path: string } & Record<string, unknown>;
}

export interface CabinetLibraryFile {
  fileName: string;
  data: Uint8Array | number[];
}

export interface OnlineFile {
  fileName: string;
  onlineFilePath: string;
}

/** What the save dialog has answered. */
export interface SaveChoice {
  canceled: boolean;
  filePath: string;
}

// --- desks and pictures ---

/** A file with its bytes, which are missing when it vanished between its test and its reading. */
export interface ImportedFile {
  fileData?: Uint8Array;
  name: string;
  /** The extension, without its dot. */
  type: string;
}

export interface KeyConfigDownload {
  /** The addresses of the files. Those that are not absolute lie on `connectUrl`, or else on the device service. */
  resPath: string | (string | { url?: string })[];
  connectUrl?: string;
}

export interface KeyConfigRules {
  /** The extension that every file must have, with its dot. */
  exetName?: string;
  /** The model id of the device that the files are for. */
  deviceMode?: number;
}

export interface PictureExportItem {
  pictureId: number | string;
  pictureType: number;
  type: number;
  /** The name of the file, without an extension. */
  fileName: string;
}

export interface PictureExportData extends DeviceAccess {
  pictureList: PictureExportItem[];
  /** The whole path of the target, where that was chosen without a dialog. */
  path?: string;
}

export interface PictureTarget {
  filePath: string;
  exportData: PictureExportData;
}

export interface SavedPictures {
  /** The pictures that the device did not give, or that a cancel came before, by `fileName`. */
  missingFileNames: string[];
}

export interface PictureStorage {
  usedCapacityBytes: number;
  totalCapacityBytes: number;
  picturePath: string;
}

// --- documents ---

export interface RuntimeOfPage {
  cfg: { runtime?: string };
}

export interface DocumentName {
  /** The name of the document, with its extension. */
  name: string;
  /** The name of the document, without its extension. */
  fileName: string;
  /** The extension, with its dot. */
  fileType: string;
}

export interface DocumentChoice
  extends RuntimeOfPage,
    Pick<FileDialogOptions, 'filters' | 'buttonLabel' | 'properties'> {
  /** The documents, where they were chosen without a dialog. */
  pathList?: string[];
  /** The documents that the page has already. */
  fileList?: { name: string }[];
}

export interface ImportedDocument {
  name: string;
  path: string;
  /** Where the PDF lies below the data folder of the device service, with backslashes. */
  relativePath: string;
}

// --- disks and folders ---

export interface UDiskEntry {
  /** The root of the disk. */
  path: string;
  /** The drive letter, or the name of the disk where there are no letters. */
  diskNumber: string;
  busType: string;
  /** The name of the volume, which may be empty. */
  name: string;
  driveType: 'Removable' | 'Fixed';
}

export interface FolderCleanUp {
  code: 0 | 1;
  requestedPath: string;
  targets: { path: string; status: 'deleted' | 'missing' | 'failed'; error?: string }[];
  error?: string;
}

/** The arguments of a request that otherwise asks for its file. */
interface ChosenPath {
  /** The file, where it was chosen without a dialog. */
  filePath?: string;
}

type ByPath<Argument> = { filePath: string } & Argument;

/**
 * The arguments and answers of every file request. Paths may be joined with backslashes on every system. Byte arrays
 * may have any size: large ones do not go over the bridge, but arrive as if they had.
 */
export interface FileRequests {
  upgrade(options?: FileDialogOptions & ChosenPath & { isRead?: boolean }): Promise<Answer<{ data: UpgradePackage }>>;
  plugInUpgrade(options?: FileDialogOptions): Promise<Answer<{ data: PlugInPackage & { packPath: string } }>>;
  handleUpdate(options?: FileDialogOptions & ChosenPath): Promise<Answer<{ data: ConsoleUpdate }>>;
  /** Rejects when the package cannot be read. */
  verifyPlugInUpgradeFile(path: string): Promise<PlugInCheck>;

  projectImport(options?: FileDialogOptions): Promise<Answer<{ data: ProjectFile }>>;
  /** An empty path is refused with 101. */
  projectImportByPath(argument: ByPath<object>): Promise<Answer<{ data: ProjectFile }>>;

  /** Rejects when the upload of an EDID file fails; an SDP file then gives 103. So does `edidImportByPath`. */
  handleEdidImport(options: PickOptions & InterfaceImport): Promise<UploadAnswer>;
  edidImportByPath(argument: ByPath<InterfaceImport>): Promise<UploadAnswer>;
  handleEdidExport(options: InterfaceExport): Promise<Answer<{ fileName: string }>>;
  edidExportByPath(argument: ByPath<{ importData: InterfaceDownload }>): Promise<Answer<{ fileName: string }>>;
  handleSdpExport(options: InterfaceExport): Promise<Answer<{ fileName: string }>>;
  sdpExportByPath(argument: ByPath<{ importData: InterfaceDownload }>): Promise<Answer<{ fileName: string }>>;

  handleThreeDLUTImport(options?: PickOptions): Promise<Answer<{ data: { fileData: string; fileName: string } }>>;

  /** Code 102 for a file that is larger than `maxBytes`. */
  CTLFixAdjustImport(
    options: PickOptions & ChosenPath & { importData: FixAdjustUpload; maxBytes?: number },
  ): Promise<UploadAnswer>;
  CTLFixAdjustExport(
    options: PickOptions & ChosenPath & { exportData: FixAdjustArea; fileName?: string },
  ): Promise<Answer>;
  /** Asks for files. The code is always 101. The chosen paths are in `filePaths`, and the sizes in `fileSizes`. */
  uploadCorrectionCoefficient(
    options?: Pick<FileDialogOptions, 'filters'> & ChosenPath,
  ): Promise<{ code: 101; message: string; data: { filePaths?: string[]; fileSizes?: number[] } }>;
  /** Asks for the path of an export and gives it in `data`. Nothing is written. */
  exportCorrectionSelectFile(options: PickOptions & { fileName?: string }): Promise<Answer<{ data: string }>>;
  exportCorrectionRequest(exportData: CorrectionExport): Promise<Answer<{ exportData: CorrectionExport }>>;
  /** Code -1 when the operator has cancelled. Rejects when the file cannot be written. */
  handleExportDeviceBcpFile(
    options: PickOptions & ChosenPath & { exportData: CabinetLibraryFile },
  ): Promise<Answer<{ res: SaveChoice; exportData: CabinetLibraryFile }>>;
  /** Code -1 when the operator has cancelled. */
  handleExportIpcFile(options: PickOptions & { exportData: OnlineFile }): Promise<Answer<{ res: SaveChoice }>>;

  /** `filePath` is the target folder, where it was chosen without a dialog. */
  handleCustomKeyExport(argument: {
    filePath?: string;
    importData: KeyConfigDownload;
    buttonLabel?: string;
  }): Promise<Answer<{ fileName: string }>>;
  handleCustomKeyImport(argument: {
    filters?: FileFilter[];
    buttonLabel?: string;
    properties?: string[];
    /** The files, where they were chosen without a dialog. */
    path?: string[];
    importData?: KeyConfigRules;
  }): Promise<Answer<{ data: ImportedFile[] }>>;

  handleGalleryImport(
    options?: Pick<FileDialogOptions, 'filters' | 'buttonLabel' | 'properties'> & { path?: string[] },
  ): Promise<Answer<{ data: ImportedFile[] }>>;
  /**
   * Code 100 comes with a `PictureTarget`, which the page then passes to `savePictureFile`. With a `path` in
   * `exportData` the pictures are saved at once.
   */
  handleGalleryExport(
    options: PickOptions & { exportData: PictureExportData },
  ): Promise<Answer<{ data: SavedPictures }> | GalleryTargetChosen>;
  /** Code 0 also for an archive that lacks pictures: the page must tell which. */
  savePictureFile(argument: {
    exportPath: string;
    exportData: PictureExportData;
  }): Promise<Answer<{ data: SavedPictures }>>;
  /** Stops the export to this path, or without a path every one. Each device may have one under way. */
  handleGalleryExportCancel(exportPath?: string): Promise<void>;
  getSmartScreenStaticPictureStorageUsage(): Promise<Answer<{ data: PictureStorage }>>;

  handlePdfFileValidate(options: DocumentChoice): Promise<Answer<{ data: DocumentName }>>;
  /** The three names are URI-encoded. */
  handlePdfFileImport(options: DocumentName & RuntimeOfPage): Promise<Answer<{ data: ImportedDocument }>>;

  getNetworkInfo(): Promise<{ code: 0; data: { mac: string } }>;
  /** The removable disks. The list is empty when the system does not tell. */
  getUDiskPathName(): Promise<{ code: 0; data: UDiskEntry[] }>;
  /** Deletes the folders of a virtual device, and no others. */
  deleteFolderRecursive(path: string): Promise<FolderCleanUp>;
  copyFileToUDisk(argument: { srcPath: string; destPath: string; plugInExportFileName?: string }): Promise<void>;
}

export interface GalleryTargetChosen {
  code: 100;
  message: string;
  data: PictureTarget;
}
