import { useEffect } from 'react';
import { useProjectEnd } from '../../device/hooks/useProjectEnd';
import { CreateCropDialog, DeleteCropDialog, RenameCropDialog } from './cropDialogs';
import { GalleryDialogs } from './gallery/galleryDialogs';
import { DeleteGroupDialog, EditGroupDialog } from './groupDialogs';
import { setSourceDialog, useSourcePanelStore } from './sourcePanelStore';

const close = () => setSourceDialog(undefined);

/** The open dialog of the source library. It outlives the list of its device, which goes when other screens are chosen. */
export function SourceDialogHost() {
  const dialog = useSourcePanelStore((state) => state.dialog);
  const sn = dialog && ('sn' in dialog ? dialog.sn : dialog.source.sn);
  useEffect(() => close, []);
  useProjectEnd(sn ? [sn] : [], close);
  switch (dialog?.kind) {
    case 'createCrop':
      return <CreateCropDialog source={dialog.source} onClose={close} />;
    case 'renameCrop':
      return <RenameCropDialog source={dialog.source} onClose={close} />;
    case 'deleteCrop':
      return <DeleteCropDialog source={dialog.source} onClose={close} />;
    case 'editGroup':
      return <EditGroupDialog sn={dialog.sn} group={dialog.group} onClose={close} />;
    case 'deleteGroup':
      return <DeleteGroupDialog sn={dialog.sn} group={dialog.group} onClose={close} />;
    case 'gallery':
      return <GalleryDialogs sn={dialog.sn} kind={dialog.pictureType} dialog={dialog.about} onClose={close} />;
    default:
      return null;
  }
}
