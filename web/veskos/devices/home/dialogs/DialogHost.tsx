import { type ComponentType, useEffect } from 'react';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import { useDeviceSection } from '../../../foundation/stores/useDeviceSection';
import {
  type DeviceDialogProps,
  LogInDialog,
  RemoveDeviceDialog,
  RenameDeviceDialog,
  SaveParametersDialog,
} from './deviceDialogs';
import { closeDialog, type DeviceDialogKind, openDialogAtom, type ProjectDialogKind } from './openDialog';
import {
  AddDevicesDialog,
  CloseProjectDialog,
  CreateProjectDialog,
  OpenProjectDialog,
  RenameProjectDialog,
} from './projectDialogs';
import { AddVirtualDeviceDialog, ChangeVirtualCardsDialog, DeleteVirtualDeviceDialog } from './virtualDeviceDialogs';

const DEVICE_DIALOGS: Record<DeviceDialogKind, ComponentType<DeviceDialogProps>> = {
  logIn: LogInDialog,
  renameDevice: RenameDeviceDialog,
  saveParameters: SaveParametersDialog,
  removeDevice: RemoveDeviceDialog,
  changeVirtualCards: ChangeVirtualCardsDialog,
  deleteVirtualDevice: DeleteVirtualDeviceDialog,
};

const PROJECT_DIALOGS: Record<ProjectDialogKind, ComponentType> = {
  createProject: CreateProjectDialog,
  openProject: OpenProjectDialog,
  renameProject: RenameProjectDialog,
  closeProject: CloseProjectDialog,
  addDevices: AddDevicesDialog,
  addVirtualDevice: AddVirtualDeviceDialog,
};

export function DialogHost() {
  const request = useAtomValue(openDialogAtom);
  if (!request) return null;
  if ('sn' in request) return <DeviceDialog key={request.sn} {...request} />;
  const Dialog = PROJECT_DIALOGS[request.kind];
  return <Dialog />;
}

function DeviceDialog({ kind, sn }: { kind: DeviceDialogKind; sn: string }) {
  const device = useDeviceSection(sn, DeviceStoreKey.baseInfo);
  const isGone = !device;
  // The dialog closes when its device goes, or it would spring up again when that comes back.
  useEffect(() => {
    if (isGone) closeDialog();
  }, [isGone]);
  const Dialog = DEVICE_DIALOGS[kind];
  return device && <Dialog device={device} />;
}
