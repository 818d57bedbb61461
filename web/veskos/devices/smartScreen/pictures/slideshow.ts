/*
 * Holds the page's side of the slide show: its settings, the order of its pictures, and their
 * upload and removal. Order and settings go through serviceSetting, which is given how to read a
 * value from the kept state, write it back and send it. Upload and removal instead hand over a way
 * to read the list again and a test on the picture ids that tells whether the change has happened.
 */
import { changeAndRead } from '../../../api/changes/confirmChange';
import { createOnce } from '../../../api/changes/createOnce';
import { tellUnder } from '../../../api/changes/tellRefusal';
import type { Failure } from '../../../api/client/serviceReply';
import {
  deleteVideoStationSmartscreenStaticpicture,
  postVideoStationSmartscreenStaticpicture,
  putVideoStationSmartscreenStaticpicture,
  putVideoStationSmartscreenStaticpictureOrder,
} from '../../../api/endpoints/videoStation';
import { keptPictures, keptSlideshow } from '../../../device/reports/serviceData';
import { serviceSetting } from '../../../device/settings/serviceSetting';
import { SlideEffect } from '../../../foundation/enums/consoleSettings';
import { DeviceReportTag } from '../../../foundation/enums/reportTags';
import { tagSequence } from '../../../foundation/ids/tagSequence';
import type { PicturePolling, SlideshowSetting, StaticPicture } from '../../../foundation/types/consoleSettings';

/** The settings of the slide show until the operator has changed them. */
export const DEFAULT_SETTING: SlideshowSetting = { switchEffect: SlideEffect.cut, switchSpeed: 5 };

/** Gives the settings that are known. A duration of 0 is none: the service has it until one was set. */
export function readKnown({ pollingSetting: { switchSpeed, ...others } }: PicturePolling): Partial<SlideshowSetting> {
  // A 0 is left out rather than passed on, because in readSlideshow it would replace the default:
  // with it left out, the duration there is 5.
  return switchSpeed ? { ...others, switchSpeed } : others;
}

export const readSlideshow = (polling: PicturePolling): SlideshowSetting => ({
  ...DEFAULT_SETTING,
  ...readKnown(polling),
});

/**
 * Sorts a copy, so the kept list stays as it is.
 */
export const listInOrder = ({ pictureList }: Pick<PicturePolling, 'pictureList'>) =>
  pictureList.toSorted((a, b) => a.order - b.order);

const tellRefusal = tellUnder('dorazi-static-img');

const orderSetting = serviceSetting<StaticPicture[], readonly number[]>(keptPictures, {
  tellRefusal,
  read: (pictureList) => listInOrder({ pictureList }).map(({ id }) => id),
  // The pictures keep their places in the array and only their order changes, counted from 1: with
  // the ids 2, 3, 1, picture 1 gets order 3.
  write: (pictureList, ids) => pictureList.map((picture) => ({ ...picture, order: ids.indexOf(picture.id) + 1 })),
  send: (ids) => putVideoStationSmartscreenStaticpictureOrder(ids.map((id, place) => ({ id, order: place + 1 }))),
});

/** Moves a picture to the place of another one. */
export const movePicture = (id: number, targetId: number) =>
  orderSetting.set([keptPictures.get()], (ids) => {
    // The place is looked up before the picture is taken out. In 1, 2, 3, moving 1 to 3 gives 2,
    // 3, 1, and moving 3 to 1 gives 3, 1, 2. A target that is no longer listed leaves the order
    // alone.
    const place = ids.indexOf(targetId);
    return place < 0 ? ids : ids.filter((other) => other !== id).toSpliced(place, 0, id);
  });

/** Each field is sent alone, because the service may have other values for the rest than the page knows. */
const fieldSetting = <Field extends keyof SlideshowSetting>(field: Field) =>
  serviceSetting<PicturePolling, SlideshowSetting[Field] | undefined>(keptSlideshow, {
    tellRefusal,
    // Gives undefined for a duration of 0, so an unknown value is not mistaken for a set one.
    read: (polling) => readKnown(polling)[field],
    write: (polling, value) => ({ ...polling, pollingSetting: { ...polling.pollingSetting, [field]: value } }),
    send: (value) =>
      putVideoStationSmartscreenStaticpicture(
        { pollingSetting: { [field]: value } },
        { seq: tagSequence.next(DeviceReportTag.picturePollingSettingTag) },
      ),
  });

export const effectSetting = fieldSetting('switchEffect');
export const durationSetting = fieldSetting('switchSpeed');

export async function uploadPictures(files: readonly File[]): Promise<Failure | undefined> {
  const listIds = () => keptPictures.get().map(({ id }) => id);
  // Must be read before sending, since new pictures are told by ids that are missing here. With 1
  // and 2 known, two files count as uploaded once the list has two further ids, even if picture 1
  // was deleted meanwhile.
  const known = listIds();
  const isUploaded = () => listIds().filter((id) => !known.includes(id)).length >= files.length;
  const what = JSON.stringify(files.map(({ name, size }) => [name, size]));
  const send = () => postVideoStationSmartscreenStaticpicture({ file: files });
  return (await createOnce(what, send, keptPictures.read, isUploaded)).failure;
}

export function deletePictures(doomed: readonly number[]): Promise<Failure | undefined> {
  // Reads the kept list at each call, so it sees what the latest reading brought. Ids that were
  // not listed to begin with count as gone.
  const areGone = () => keptPictures.get().every(({ id }) => !doomed.includes(id));
  const request = deleteVideoStationSmartscreenStaticpicture({ ids: [...doomed] });
  return changeAndRead(request, keptPictures.read, areGone);
}
