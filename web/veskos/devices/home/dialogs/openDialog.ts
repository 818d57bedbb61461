import { ownedBy } from '../../../api/stores/owners';
import { createAtom } from '../../../foundation/stores/atom';

export type DeviceDialogKind =
  'logIn' | 'renameDevice' | 'saveParameters' | 'removeDevice' | 'changeVirtualCards' | 'deleteVirtualDevice';
export type ProjectDialogKind =
  'createProject' | 'openProject' | 'renameProject' | 'closeProject' | 'addDevices' | 'addVirtualDevice';

export type DialogRequest = { kind: DeviceDialogKind; sn: string } | { kind: ProjectDialogKind };

/**
 * The open dialog. There is one at a time, and it outlasts the row or menu that opened it, but not the project, since what
 * was entered would change the next one.
 */
export const openDialogAtom = ownedBy(
  'project',
  createAtom<DialogRequest | undefined>('device-home-dialog', undefined),
);

export const openDialog = (request: DialogRequest) => openDialogAtom.set(request);
export const closeDialog = () => openDialogAtom.set(undefined);
