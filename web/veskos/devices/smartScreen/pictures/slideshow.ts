import { createSetting } from '../../../../kit/form/createSetting';
import { toast } from '../../../../kit/toast/toast';
import { askBehindReports } from '../../../api/changes/askBehindReports';
import { confirmChange } from '../../../api/changes/confirmChange';
import { createOnce } from '../../../api/changes/createOnce';
import { repeatChange } from '../../../api/changes/repeatChange';
import { describeRefusal } from '../../../api/changes/tellRefusal';
import { type ChangeReply, type Failure, isSuccess } from '../../../api/client/serviceReply';
import {
  deleteVideoStationSmartscreenStaticpicture,
  getVideoStationSmartscreenStaticpicture,
  postVideoStationSmartscreenStaticpicture,
  putVideoStationSmartscreenStaticpicture,
  putVideoStationSmartscreenStaticpictureOrder,
} from '../../../api/endpoints/videoStation';
import { changeSlideshow } from '../../../device/reports/changeSlideshow';
import { SlideEffect } from '../../../foundation/enums/consoleSettings';
import { DeviceReportTag } from '../../../foundation/enums/reportTags';
import { tagSequence } from '../../../foundation/ids/tagSequence';
import { formatMessage } from '../../../foundation/messages/lookup';
import { picturePollingState } from '../../../foundation/stores/consoleAtoms';
import type { PicturePolling, SlideshowSetting } from '../../../foundation/types/consoleSettings';

/** The settings of the slide show until the operator has changed them. */
export const DEFAULT_SETTING: SlideshowSetting = { switchEffect: SlideEffect.cut, switchSpeed: 5 };

/** Gives the settings that are known. A duration of 0 is none: the service has it until one was set. */
export function readKnown({ pollingSetting: { switchSpeed, ...others } }: PicturePolling): Partial<SlideshowSetting> {
  return switchSpeed ? { ...others, switchSpeed } : others;
}

export const readSlideshow = (polling: PicturePolling): SlideshowSetting => ({
  ...DEFAULT_SETTING,
  ...readKnown(polling),
});

export const listInOrder = ({ pictureList }: PicturePolling) => pictureList.toSorted((a, b) => a.order - b.order);

/** The name of the slide show, of which there is one. */
const SLIDESHOW = 'slideshow';

/** Makes a setting of the slide show, which the service keeps. A change shows at once, and a refusal takes it back. */
function slideshowSetting<Value>(rules: {
  read(polling: PicturePolling): Value;
  write(value: Value, polling: PicturePolling): Partial<PicturePolling>;
  send(value: Value): Promise<ChangeReply>;
}) {
  return createSetting<PicturePolling, Value, Failure>({
    read: rules.read,
    nameOf: () => SLIDESHOW,
    receiverOf: () => SLIDESHOW,
    track: () => ({ key: SLIDESHOW, find: picturePollingState.get }),
    draw([edit]) {
      if (edit) changeSlideshow(rules.write(edit.value, picturePollingState.get()));
    },
    send: async (_receiver, [edit], repetition) => edit && repeatChange(() => rules.send(edit.value), repetition),
    tellRefusal: (_receiver, failure) =>
      toast.error(`${formatMessage({ id: 'dorazi-static-img' })}: ${describeRefusal(failure)}`),
    readBack: () => readPictures(),
  });
}

const orderSetting = slideshowSetting<readonly number[]>({
  read: (polling) => listInOrder(polling).map(({ id }) => id),
  write: (ids, { pictureList }) => ({
    pictureList: pictureList.map((picture) => ({ ...picture, order: ids.indexOf(picture.id) + 1 })),
  }),
  send: (ids) => putVideoStationSmartscreenStaticpictureOrder(ids.map((id, place) => ({ id, order: place + 1 }))),
});

/** Moves a picture to the place of another one. */
export const movePicture = (id: number, targetId: number) =>
  orderSetting.set([picturePollingState.get()], (ids) => {
    const place = ids.indexOf(targetId);
    return place < 0 ? ids : ids.filter((other) => other !== id).toSpliced(place, 0, id);
  });

/** The settings of the slide show. What is not known here is not sent either, because the service may know it. */
export const showSetting = slideshowSetting<Partial<SlideshowSetting>>({
  read: readKnown,
  write: (pollingSetting) => ({ pollingSetting }),
  send: (pollingSetting) =>
    putVideoStationSmartscreenStaticpicture(
      { pollingSetting: { ...pollingSetting } },
      { seq: tagSequence.next(DeviceReportTag.picturePollingSettingTag) },
    ),
});

export async function readPictures(): Promise<Failure | undefined> {
  const readShown = () => picturePollingState.get().pictureList;
  const reply = await askBehindReports(getVideoStationSmartscreenStaticpicture, readShown);
  if (!isSuccess(reply)) return reply;
  changeSlideshow({ pictureList: reply.data ?? [] });
  return undefined;
}

export async function uploadPictures(files: readonly File[]): Promise<Failure | undefined> {
  const listIds = () => picturePollingState.get().pictureList.map(({ id }) => id);
  const known = listIds();
  const isUploaded = () => listIds().filter((id) => !known.includes(id)).length >= files.length;
  const what = JSON.stringify(files.map(({ name, size }) => [name, size]));
  const send = () => postVideoStationSmartscreenStaticpicture({ file: files });
  return (await createOnce(what, send, readPictures, isUploaded)).failure;
}

export function deletePictures(doomed: readonly number[]): Promise<Failure | undefined> {
  const areGone = () => picturePollingState.get().pictureList.every(({ id }) => !doomed.includes(id));
  const request = deleteVideoStationSmartscreenStaticpicture({ ids: [...doomed] });
  return confirmChange(request, readPictures, areGone).finally(readPictures);
}
