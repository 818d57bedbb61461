import * as v from 'valibot';
import { PictureType, PictureVariant } from '../../foundation/enums/source';
import type { PictureListDetail, PicturePartsDetail, WeatherCity } from '../../foundation/types/picture';
import { type EndpointTable, ofDevice, ofService, returns, returnsFile } from './endpoint';
import { filledText, id } from './fields';
import { CITY } from './records/osdShapes';
import { PICTURE_LIST, PICTURE_PARTS } from './records/pictureShapes';
import { ID } from './records/shape';

const pictureKind = v.enum(PictureType);

/** The description of an uploaded picture. With a `pictureId` the picture replaces that one. */
export const pictureDescription = v.object({
  type: v.literal(1),
  pictureObj: v.object({ type: pictureKind }),
  general: v.object({ name: filledText, width: id, height: id }),
  pictureId: v.optional(id),
});

const capturedPicture = { type: pictureKind, name: v.optional(filledText) };

export const PICTURE_ENDPOINTS = {
  'GET picture/list-detail': ofDevice({ isInferred: true, reply: returns<PictureListDetail>(PICTURE_LIST) }),
  'GET picture/parts-detail': ofDevice({ isInferred: true, reply: returns<PicturePartsDetail>(PICTURE_PARTS) }),

  /** Sends a picture, with the JSON text of a `pictureDescription`. The reply comes before the picture is imported. */
  'PUT picture/import': ofDevice({ timeoutMs: 300_000, form: { fields: ['description'], files: ['pictureFile'] } }),
  'POST picture/capture': ofDevice({
    body: v.union([v.object({ screenId: id, ...capturedPicture }), v.object({ interfaceId: id, ...capturedPicture })]),
    isInferred: true,
  }),
  /** Reads a picture as a BMP file. It is fetched from the device's own address. */
  'GET picture/export': ofDevice({
    timeoutMs: 0,
    query: v.object({ pictureId: id, pictureType: v.enum(PictureVariant), type: v.literal(1) }),
    reply: returnsFile,
  }),
  'PUT picture/general': ofDevice({ body: v.object({ pictureId: id, name: filledText }) }),
  /** Deletes pictures, and answers with the ids of those that have stayed. */
  'DELETE picture': ofDevice({
    timeoutMs: 60_000,
    body: v.object({ pictureIds: v.array(id) }),
    reply: returns<number[]>([ID]),
  }),

  'POST font/upload': ofDevice({ form: { files: ['file'] } }),
  'POST font/delete': ofDevice({ body: v.object({ ids: v.array(id) }), isInferred: true }),

  /** Reads the cities with a weather forecast. `language` is 0 for Chinese and 1 for any other. */
  'GET vexhub/weather/city': ofService({
    query: v.object({ address: v.string(), language: v.picklist([0, 1]) }),
    reply: returns<{ location: WeatherCity[] }>({ location: [CITY] }),
    isInferred: true,
  }),
} satisfies EndpointTable;
