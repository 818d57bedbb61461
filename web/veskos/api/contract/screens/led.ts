import * as v from 'valibot';
import { ScreenControlMode } from '../../../foundation/enums/device';
import { NetportBackupVerify } from '../../../foundation/enums/ports';
import { type EndpointTable, ofDevice, ofServiceViaDevice } from '../endpoint';
import { filledText, id, integer, listOf, onOff } from '../fields';
import { guids } from './fields';

/** The settings that only a screen of cabinets has. */
export const SCREEN_LED_ENDPOINTS = {
  'PUT screen/base/general': ofDevice({
    body: v.object({
      guid: filledText,
      mode: v.optional(v.enum(ScreenControlMode)),
      screenName: v.optional(filledText),
      lowDelayEnable: v.optional(onOff),
      layout: v.optional(id),
    }),
  }),
  'POST vexhub/screen/brightness': ofServiceViaDevice({
    body: v.object({
      brightness: v.object({
        ratio: v.pipe(v.number(), v.minValue(0)),
        ratioScale: v.pipe(v.number(), v.minValue(1)),
        nit: v.optional(v.number()),
        nitType: v.optional(v.number()),
      }),
      guidList: guids,
    }),
    isInferred: 'path',
  }),
  'POST vexhub/screen/update-canvas': ofServiceViaDevice({
    body: listOf({
      sn: filledText,
      canvasInfo: listOf({
        sn: v.optional(v.string()),
        canvasID: id,
        canvasSize: v.object({ canvasWidth: id, canvasHeight: id, isCustomResolution: v.optional(onOff) }),
        canvasPosition: v.optional(v.object({ x: integer, y: integer })),
      }),
    }),
  }),
  'PUT vexhub/screen/netport-backup': ofServiceViaDevice({
    body: v.object({
      sn: filledText,
      /** All pairs of the device. When the list is missing, they stay. */
      list: v.optional(listOf({ masterNetportId: id, backupNetportId: id })),
      /** The device whose cables lead to the second receiving card of each cabinet. */
      dualCard: v.optional(v.object({ enable: onOff, sn: v.string() })),
      /** The screen that the next two are about. */
      screenId: v.optional(id),
      enableType: v.optional(onOff),
      verify: v.optional(v.enum(NetportBackupVerify)),
    }),
    isInferred: true,
  }),
  /** Copies the format of one cabinet to others. */
  'PUT vexhub/screen/painter': ofServiceViaDevice({
    body: v.object({
      guid: filledText,
      list: listOf({ sn: filledText, cabinetIDs: v.array(id) }),
      source: v.object({ cabinetID: id }),
    }),
    isInferred: true,
  }),
} satisfies EndpointTable;
