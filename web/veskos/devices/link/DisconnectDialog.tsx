import { KitIcon } from '../../../kit/controls/iconFont';
import { toast } from '../../../kit/toast/toast';
import { ActionDialog } from '../../api/changes/ActionDialog';
import { useProjectEnd } from '../../device/hooks/useProjectEnd';
import { handleDeleteGroup } from '../../device/link/linkGroupCommands';
import type { LinkGroupSelection } from '../../device/link/linkGroupStore';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { SharedOnAir } from './SharedOnAir';

interface DisconnectDialogProps {
  selection: LinkGroupSelection;
  onClose(): void;
}

export function DisconnectDialog({ selection, onClose }: DisconnectDialogProps) {
  const formatMessage = useFormatMessage();
  useProjectEnd(selection.deviceSNList, onClose);
  async function disconnect() {
    const failure = await handleDeleteGroup(selection);
    if (!failure) toast.success(formatMessage({ id: 'operate-success' }));
    return failure;
  }
  return (
    <ActionDialog titleId="common-header-tips" isDangerous act={disconnect} onClose={onClose}>
      <p>
        <KitIcon type="icon-Warning1" /> {formatMessage({ id: 'link-group-delete-msg' })}
      </p>
      <SharedOnAir snList={selection.deviceSNList} />
    </ActionDialog>
  );
}
