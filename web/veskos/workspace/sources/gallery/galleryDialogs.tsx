/*
 * Draws whichever dialog is open over a picture gallery: capturing, renaming or deleting.
 * `GalleryDialogs` picks it by the `kind` of the tagged `dialog` value and hands on the device,
 * the picture type and `onClose`. Renaming and deleting each build an `act` for the shared
 * `ActionDialog`, together with an obstacle for as long as the action makes no sense. Deleting
 * runs in rounds: ask the device about use, put the question, delete, and after a failure ask
 * again about the pictures still there.
 */
import { Skeleton } from 'antd';
import { useEffect, useState } from 'react';
import { ActionDialog } from '../../../api/changes/ActionDialog';
import { describeRefusal } from '../../../api/changes/tellRefusal';
import type { Failure } from '../../../api/client/serviceReply';
import { useProjectEnd } from '../../../device/hooks/useProjectEnd';
import type { PictureType } from '../../../foundation/enums/source';
import { readDevicePictureList } from '../../../foundation/stores/readDeviceSections';
import type { PictureRecord } from '../../../foundation/types/picture';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { TextField } from '../../../foundation/ui/TextField';
import { WarningBadgeIcon } from '../../../foundation/ui/WarningBadgeIcon';
import {
  askToDelete,
  deletePictures,
  findPicturesInUse,
  type PictureUse,
} from '../../../layers/gallery/deletePictures';
import { selectPictures, useGalleryStore } from '../../../layers/gallery/galleryStore';
import { renameGalleryPicture } from '../../../layers/gallery/renamePicture';
import { PICTURE_NAME_MAX_BYTES } from '../../../layers/gallery/uploadPicture';
import { CaptureDialog } from './CaptureDialog';

/**
 * Each kind carries just the pictures its own dialog works on. `undefined` in place of this value
 * means that no dialog is open.
 */
export type GalleryDialog =
  | { kind: 'capture' }
  | { kind: 'rename'; picture: PictureRecord }
  | { kind: 'delete'; pictures: readonly PictureRecord[] };

interface GalleryDialogsProps {
  sn: string;
  kind: PictureType;
  dialog: GalleryDialog | undefined;
  onClose(): void;
}

export function GalleryDialogs({ dialog, ...props }: GalleryDialogsProps) {
  // Hooks must run on every render, so this stands before the switch and passes an empty list
  // while no dialog is open.
  useProjectEnd(dialog ? [props.sn] : [], props.onClose);
  switch (dialog?.kind) {
    case 'capture':
      return <CaptureDialog {...props} />;
    case 'rename':
      return <RenamePictureDialog {...props} picture={dialog.picture} />;
    case 'delete':
      return <DeletePicturesDialog {...props} pictures={dialog.pictures} />;
    default:
      return null;
  }
}

type DialogProps = Omit<GalleryDialogsProps, 'dialog'>;

function RenamePictureDialog({ sn, picture, onClose }: DialogProps & { picture: PictureRecord }) {
  const formatMessage = useFormatMessage();
  // The name is taken over once, at mount. A later change of `picture` does not overwrite what is
  // being typed.
  const [name, setName] = useState(picture.general.name);
  // A name of spaces alone counts as missing, because the name is sent trimmed. The same text
  // blocks the dialog and marks the field.
  const flaw = name.trim() ? undefined : formatMessage({ id: 'gallery-name-missing' });
  // Another console may have renamed the picture since. Its name stays when nothing is typed here.
  const act = () =>
    name === picture.general.name ? undefined : renameGalleryPicture(sn, picture.pictureId, name.trim());
  return (
    <ActionDialog titleId="rename" obstacle={flaw} act={act} onClose={onClose}>
      {(submit) => (
        <TextField
          id="picture-name"
          label={formatMessage({ id: 'gallery-name' })}
          maxBytes={PICTURE_NAME_MAX_BYTES}
          takesFocus
          value={name}
          flaw={flaw}
          onChange={setName}
          onEnter={submit}
        />
      )}
    </ActionDialog>
  );
}

/**
 * Asks before pictures are deleted, and first asks the device who shows them. While that is unknown, nothing can be
 * deleted.
 */
function DeletePicturesDialog({ sn, kind, pictures, onClose }: DialogProps & { pictures: readonly PictureRecord[] }) {
  const formatMessage = useFormatMessage();
  // Empty until the device has answered, then either the use or a failure. The two are told apart
  // by the `code` that a failure has.
  const [use, setUse] = useState<PictureUse | Failure>();
  /** The pictures that have stayed after a question that was answered in vain. The next one says who shows them. */
  const [left, setLeft] = useState<readonly PictureRecord[]>();
  // The first round is about the pictures handed in, each later one about those that a failed
  // attempt has left.
  const asked = left ?? pictures;
  // The question is sent again whenever `asked` is another array, which is how `setLeft` starts
  // the next round. The caller should therefore keep the same `pictures` array between renders, or
  // each new one costs another request.
  useEffect(() => {
    const ids = asked.map(({ pictureId }) => pictureId);
    void findPicturesInUse(sn, ids).then(setUse);
  }, [sn, asked]);

  const refusal = use && 'code' in use ? describeRefusal(use) : undefined;
  // There is a question only after a successful answer, so a failed one leaves the dialog blocked
  // with its refusal. The last argument is true from the second round on.
  const question =
    use && !('code' in use) ? askToDelete(sn, kind, asked.length, use, left ? true : undefined) : undefined;
  async function act(): Promise<Failure | string | undefined> {
    // Without a question there is nothing the operator could have agreed to, so nothing is sent.
    if (!question) return undefined;
    const ids = asked.map(({ pictureId }) => pictureId);
    const failure = await deletePictures(sn, ids, question);
    // The list is read afresh, as some of the pictures may be gone despite the failure. Of the ids
    // 4, 5 and 6 with 5 gone, the next round asks about 4 and 6.
    if (failure) setLeft(readDevicePictureList(sn).filter(({ pictureId }) => ids.includes(pictureId)));
    // What is selected in the gallery of another device stays so.
    if (!failure && useGalleryStore.getState().selection?.sn === sn) selectPictures(undefined);
    return failure;
  }
  return (
    <ActionDialog
      titleId="common-delete"
      okId="common-action-yes"
      cancelId="common-action-no"
      isDangerous
      obstacle={question ? undefined : (refusal ?? formatMessage({ id: 'gallery-asking-use' }))}
      act={act}
      onClose={onClose}
    >
      <strong>{asked.map(({ general }) => general.name).join(', ')}</strong>
      {question || refusal ? (
        <p className="delete-question">
          {question?.saysUse && <WarningBadgeIcon />}
          {question?.text ?? refusal}
        </p>
      ) : (
        <Skeleton active title={false} paragraph={{ rows: 1 }} />
      )}
    </ActionDialog>
  );
}
