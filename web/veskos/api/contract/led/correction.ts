import * as v from 'valibot';
import {
  CorrectionCoefficientType,
  CorrectionFlashArea,
  CorrectionObjectType,
  CorrectionOpType,
  DisplayModeKind,
} from '../../../foundation/enums/cabinets';
import type { OnOff } from '../../../foundation/enums/screen';
import type { CorrectionSwitch } from '../../../foundation/types/cabinet';
import { type EndpointTable, ofDevice, ofService, ofServiceViaDevice, returns, returnsFile } from '../endpoint';
import { filledText, id, integer, listOf, onOff, rgb } from '../fields';
import { KEY_TEXT } from '../records/shape';
import { ids } from './ledFields';

/** The screen: its guid, or its id on the current device. */
const screenId = v.union([id, v.string()]);
const WHOLE_SCREEN_TIMEOUT_MS = 60_000;
const area = { x: integer, y: integer, w: id, h: id };
/** The device whose cabinets are meant. The devices of a screen may use the same ids; without one, all are meant. */
const ofDeviceOnly = { sn: v.optional(filledText) };
const ofCabinets = { screenId, cabinetIds: ids, ...ofDeviceOnly };
const someIds = v.optional(ids);
const coefficientType = v.enum(CorrectionCoefficientType);

export const CORRECTION_ENDPOINTS = {
  'GET vexhub/correction/screen/switch': ofServiceViaDevice({
    query: v.object({ screenId }),
    reply: returns<CorrectionSwitch>({ enable: 0, switchMode: 0 }),
  }),
  'PUT vexhub/correction/screen/switch': ofServiceViaDevice({
    body: v.object({ enable: onOff, switchMode: integer, screenId }),
  }),
  'PUT vexhub/correction/display-mode': ofServiceViaDevice({
    body: v.object({
      mode: v.enum(DisplayModeKind),
      color: v.optional(rgb),
      screenIds: v.array(screenId),
      ...ofDeviceOnly,
    }),
    isInferred: 'path',
  }),
  'GET cabinet/correction/is-hidden-cursor': ofDevice({ reply: returns<{ isHidden: OnOff }>({ isHidden: 0 }) }),

  /** Applies the coefficients to the whole screen. */
  'PUT vexhub/correction/screen': ofServiceViaDevice({
    timeoutMs: WHOLE_SCREEN_TIMEOUT_MS,
    query: v.object({ screenId }),
  }),
  'PUT vexhub/cabinet/correction/avgcoefficient': ofServiceViaDevice({
    timeoutMs: WHOLE_SCREEN_TIMEOUT_MS,
    /** The cabinets or modules of the area that are meant. Without any, all are. */
    body: v.object({
      screenId,
      ...area,
      values: v.array(v.number()),
      cabinetIds: someIds,
      moduleIds: someIds,
      ...ofDeviceOnly,
    }),
    isInferred: true,
  }),
  /** Has the service read coefficients from the file at `path`. */
  'POST vexhub/correction/cabinet/coefficient': ofService({
    client: 'sharedApiClient',
    timeoutMs: 600_000,
    body: v.object({ ...ofCabinets, coefficientType, path: v.optional(v.string()) }),
    isInferred: true,
  }),
  'PUT vexhub/correction/coefficient-op': ofServiceViaDevice({
    body: v.object({ ...ofCabinets, coefficientType, opType: v.enum(CorrectionOpType) }),
    isInferred: 'path',
  }),
  'PUT vexhub/correction/seam': ofServiceViaDevice({
    body: v.object({
      screenId,
      seams: listOf({ ...ofDeviceOnly, cabinetId: id, moduleId: v.optional(id), side: integer, value: v.number() }),
    }),
    isInferred: true,
  }),
  'PUT vexhub/correction/solidify': ofServiceViaDevice({
    body: v.object({
      ...ofCabinets,
      coefficientTypes: v.array(coefficientType),
      flashAreas: v.optional(v.array(v.enum(CorrectionFlashArea))),
    }),
    isInferred: true,
  }),

  // The desktop shell sends the next four requests. The first two go straight to the device.
  'GET cabinet/correction/avgcoefficient': ofDevice({
    query: v.object({ cabinetId: id, ...area }),
    reply: returnsFile,
  }),
  'POST vexhub/cabinet/correction/avgcoefficient': ofDevice({ form: { fields: ['params'], files: ['file'] } }),
  'POST vexhub/correction/cabinet/coefficient/export': ofService({
    body: v.object({ idList: ids, objType: v.enum(CorrectionObjectType), path: v.optional(v.string()) }),
    reply: returns<{ path: string }>({ path: KEY_TEXT }),
  }),
  /** Writes coefficients to a file. `param` is the JSON text of `screenId`, `area` and the `path` of that file. */
  'GET vexhub/correction/screen/coefficient': ofService({
    query: v.object({ param: v.string() }),
    reply: returns<{ path: string }>({ path: KEY_TEXT }),
  }),
} satisfies EndpointTable;
