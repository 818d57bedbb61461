/*
 * Answers the requests about pictures, fonts and weather cities. The reading handlers build their
 * replies from the device's picture list and the file store. Those that change something pass the
 * step on to the functions that do the work, together with the part of the request they need.
 * Renaming a picture is the exception and is done here in full.
 */
import type { PICTURE_ENDPOINTS } from '../../../web/veskos/api/contract/pictures';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { GalleryState, PictureType } from '../../../web/veskos/foundation/enums/source';
import { evenWhileBusy, type Handlers } from '../handler';
import { refreshLayerSources } from '../layers/layerReports';
import { refuse } from '../Refusal';
import { requireFreeName } from '../requireFreeName';
import { capturePicture } from './capturePicture';
import { deletePictures } from './deletePictures';
import { deleteFonts, uploadFont } from './fonts';
import {
  getCapacity,
  getPicture,
  isPictureUsed,
  requireGalleryReady,
  requireShortName,
  toPictureRecord,
} from './gallery';
import { toBmp } from './imaging/bmp';
import { importPicture } from './importPicture';
import { getIncomingId } from './transfers';
import { findCities } from './weatherCities';

/**
 * The picture list comes with two capacities, because OSD pictures have their own store.
 * Backgrounds and logos share the other one, so asking for the background type covers both.
 */
export const pictureHandlers: Handlers<typeof PICTURE_ENDPOINTS> = {
  'GET picture/list-detail': ({ device }) => ({
    list: device.pictureList.map((picture) => toPictureRecord(device, picture)),
    pictureCapacity: getCapacity(device, PictureType.BKG),
    osdPictureCapacity: getCapacity(device, PictureType.OSD),
  }),

  'GET picture/parts-detail'({ device }) {
    // Whether a picture is not there yet. A gallery loads the pictures in use first.
    const isWaiting = (id: number) =>
      id === getIncomingId(device) || (device.galleryState === GalleryState.loading && !isPictureUsed(device, id));
    // While the gallery loads, a picture counts as finished if an enabled layer shows it. With
    // pictures 1 and 2, of which 1 is shown, the reply has 1 as finish and 2 as unStart. An
    // incoming picture stays unStart in either case.
    return {
      partsDetail: device.pictureList.map(({ pictureId }) => ({
        pictureId,
        process: isWaiting(pictureId) ? 'unStart' : 'finish',
      })),
      status: device.galleryState,
    };
  },

  /** An import has its own words for a busy device. */
  'PUT picture/import': evenWhileBusy((step) => importPicture(step, step.device, step.form)),
  'POST picture/capture': (step) => capturePicture(step, step.device, step.body),

  'GET picture/export'({ device, query, machine }) {
    const { file, general } = getPicture(device, query.pictureId);
    // The record and the file are stored apart, so a record can be found while its file is not.
    const bytes = machine.files.read(file) ?? refuse('the file of the picture is lost');
    // Kept files have formats of their own, captures being PNG, so the bytes are converted to
    // match the content type.
    return { bytes: toBmp(file, bytes, general), contentType: 'image/bmp' };
  },

  'PUT picture/general'(step) {
    const { device } = step;
    const { pictureId, name } = step.body;
    requireGalleryReady(device);
    // The picture's own name is left out, or saving it unchanged would clash with itself.
    const takenNames = device.pictureList
      .filter((other) => other.pictureId !== pictureId)
      .map(({ general }) => general.name);
    // An unknown id is refused by getPicture, and a name of more than 32 bytes by requireShortName
    // before it is compared with the others.
    getPicture(device, pictureId).general.name = requireFreeName(requireShortName(name), takenNames);
    step.report(device, DeviceReportTag.pictureChangeNameTag, { pictureId, name });
    // The refresh has to follow the assignment, so that it finds the new name in the picture list.
    refreshLayerSources(step, device);
  },

  'DELETE picture': (step) => deletePictures(step, step.device, step.body.pictureIds),

  'POST font/upload': (step) => uploadFont(step, step.device, step.form),
  'POST font/delete': (step) => deleteFonts(step, step.device, step.body.ids),

  'GET vexhub/weather/city': ({ query }) => ({ location: findCities(query.address, query.language) }),
};
