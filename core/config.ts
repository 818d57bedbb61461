/** How the names of the two displays begin that are built into a hardware console. */
export const CONSOLE_MAIN_SCREEN = 'MAIN_HDMI';
export const CONSOLE_SUB_SCREEN = 'SUB_HDMI';
/** The word that stands before the size in a 3D LUT file. */
export const LUT_3D_SIZE = 'LUT_3D_SIZE';
/** Where the companion program offers its button configurations, below its own address. */
export const companionButtonExportUrl = 'export/page';

/** The series of the Corvale models Selm1, Selm2, Fyrn2 and Fyrn1, by model id. */
export const DEVICE_SERIES_TYPE: Record<number, number> = { 28942: 7, 28943: 7, 28944: 8, 28945: 8 };
const CORVALE_SERIES = [7, 8];
/** Whether a model, whose id may be a text, has a virtual device server of its own kind. */
export const isCorvaleDevice = (modelId: unknown) => CORVALE_SERIES.includes(DEVICE_SERIES_TYPE[Number(modelId)] ?? 0);

const { ProgramData = 'C:\\ProgramData', ProgramFiles = 'C:\\Program Files' } = process.env;
const smartScreenFolder = (product: string) => `${ProgramData}\\${product}\\data\\vexhub\\static\\smartscreen`;

export const FILE_OFFICIAL_VESKO_DIRECTORY = `${smartScreenFolder('Vesko-EC')}\\staticfile`;
export const FILE_TEMPORARY_VESKO_DIRECTORY = `${smartScreenFolder('Vesko-EC')}\\staticfileTemp`;
export const VESKO_SOFFICE = `${ProgramFiles}\\Brix Holm\\vesko-ec\\program\\soffice.com`;
export const FILE_OFFICIAL_TINTAFLUX_DIRECTORY = `${smartScreenFolder('Tintaflux')}\\staticfile`;
export const FILE_TEMPORARY_TINTAFLUX_DIRECTORY = `${smartScreenFolder('Tintaflux')}\\staticfileTemp`;
export const TINTAFLUX_SOFFICE = `${ProgramFiles}\\Tintaro\\tintaflux\\program\\soffice.com`;

export const DEV_SERVER_ORIGIN = 'http://127.0.0.1:3001';
export const SMALL_DEVICE_DEV_ORIGIN = 'http://127.0.0.1:3002';

export const isDevelopment = () => process.env.NODE_ENV === 'development';
