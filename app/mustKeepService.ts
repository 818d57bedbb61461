/** The setting SKIP_VEXHUB_STOP leaves the device service running when the last console quits. */
export const mustKeepService = (setting = process.env.SKIP_VEXHUB_STOP) => setting === '1' || setting === 'true';
