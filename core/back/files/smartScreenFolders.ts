import { join, win32 } from 'node:path';
import {
  FILE_OFFICIAL_TINTAFLUX_DIRECTORY,
  FILE_OFFICIAL_VESKO_DIRECTORY,
  FILE_TEMPORARY_TINTAFLUX_DIRECTORY,
  FILE_TEMPORARY_VESKO_DIRECTORY,
  TINTAFLUX_SOFFICE,
  VESKO_SOFFICE,
} from '../../config';
import { getStore } from '../../store';

/** How many bytes the pictures of the smart screen may take. */
export const DORAZI_STATIC_STORAGE_TOTAL_BYTES = 512 * 1024 ** 2;
export const VEXHUB_RUNTIME_TOML_PATH = win32.join(
  process.env.ProgramFiles ?? 'C:\\Program Files',
  'Vexhub\\vexhub\\config\\runtime.toml',
);

const isWindows = process.platform === 'win32';
const getDataPath = () => getStore().get('dataPath') ?? '';

/** The settings file of the device service. Off Windows it lies below the data folder. */
export const getRuntimeTomlPath = () =>
  isWindows ? VEXHUB_RUNTIME_TOML_PATH : join(getDataPath(), 'Vexhub/vexhub/config/runtime.toml');

export interface DocumentImportFolders {
  /** The path of the program that makes a PDF of a document. It is empty where the runtime has none. */
  soffice: string;
  outputDir: string;
  outputTempDir: string;
}

const VESKO: DocumentImportFolders = {
  soffice: VESKO_SOFFICE,
  outputDir: FILE_OFFICIAL_VESKO_DIRECTORY,
  outputTempDir: FILE_TEMPORARY_VESKO_DIRECTORY,
};
const TINTAFLUX: DocumentImportFolders = {
  soffice: TINTAFLUX_SOFFICE,
  outputDir: FILE_OFFICIAL_TINTAFLUX_DIRECTORY,
  outputTempDir: FILE_TEMPORARY_TINTAFLUX_DIRECTORY,
};
const FOLDERS = new Map(Object.entries({ skelda: VESKO, skeldapro: VESKO, orlan: TINTAFLUX, orlanpro: TINTAFLUX }));

/** Where a console keeps the documents of its smart screen. Only a hardware console has such folders. */
export function getVeskoOrTintafluxDir(runtime = ''): DocumentImportFolders {
  const folders = FOLDERS.get(runtime);
  if (!folders) return { soffice: '', outputDir: '', outputTempDir: '' };
  if (isWindows) return folders;
  // The same folders below the data folder of this computer, and the converter that is installed on it.
  const root = join(getDataPath(), folders === VESKO ? 'Vesko-EC' : 'Tintaflux', 'data/vexhub/static/smartscreen');
  return { soffice: 'soffice', outputDir: join(root, 'staticfile'), outputTempDir: join(root, 'staticfileTemp') };
}
