import { useEffect } from 'react';
import { PROJECT_REPLACING_STATES } from '../../foundation/enums/device';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { CreateCropDialog, DeleteCropDialog, RenameCropDialog } from './cropDialogs';
import { DeleteGroupDialog, EditGroupDialog } from './groupDialogs';
import { setSourceDialog, useSourcePanelStore } from './sourcePanelStore';

const close = () => setSourceDialog(undefined);

export function SourceDialogHost() {
  const dialog = useSourcePanelStore((state) => state.dialog);
  const sn = dialog && ('sn' in dialog ? dialog.sn : dialog.source.sn);
  const status = useDeviceSection(sn, DeviceStoreKey.baseInfo)?.status;
  const isReplaced = status !== undefined && PROJECT_REPLACING_STATES.includes(status);
  useEffect(() => close, []);
  useEffect(() => {
    // The id of the source or group may mean another one in the new project.
    if (isReplaced) close();
  }, [isReplaced]);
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
    default:
      return null;
  }
}
