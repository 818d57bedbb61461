/*
 * Logs a reduced copy of the screen list, with the guid and name of each screen and a fixed choice
 * of fields for each device.
 */
import { logger } from '../../foundation/logging/logger';
import type { DeviceScreenInfo, NormalScreenGroup } from '../../foundation/types/screen';

/**
 * A field not named here stays out of the log, and one that is absent in a share is passed on as
 * undefined.
 */
const LOGGED_FIELDS: readonly (keyof DeviceScreenInfo)[] = [
  'mosaic',
  'screenIdObj',
  'thumbTiming',
  'testPattern',
  'snList',
  'physicalSize',
  'keyPosition',
  'name',
  'screenId',
  'edge',
  'colorSpace',
  'imageQuality',
  'colorDepth',
  'colorGamut',
  'createTime',
  'dynamicRange',
];

export function logNormalScreenStore(screens: readonly NormalScreenGroup[], label: string): void {
  const reduced = screens.map(({ guid, name, deviceList }) => ({
    guid,
    name,
    deviceList: deviceList.map(({ sn, screenInfo }) => ({
      sn,
      screenInfo: Object.fromEntries(LOGGED_FIELDS.map((field) => [field, screenInfo[field]])),
    })),
  }));
  logger.info(`${label} NormalScreen Store: `, reduced);
}
