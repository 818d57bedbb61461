import { MessageModal } from '../../kit/controls/modals';
import { useFormatMessage } from '../messages/lookup';
import type { SmallDesk } from '../stores/miniPageStore';

interface UpgradeConfirmDialogProps {
  open: boolean;
  /** Whether the device cannot be upgraded now, as while another computer resets it. */
  isBarred: boolean;
  /** The devices that would lose their settings, because their software is newer than the package. */
  lowVersionList: readonly Pick<SmallDesk, 'sn' | 'deviceName'>[];
  /** The version of the package. */
  mainVersion?: string;
  onOk(): void;
  onCancel(): void;
}

/** Asks a last time before an upgrade. */
export function UpgradeConfirmDialog(props: UpgradeConfirmDialogProps) {
  const { open, lowVersionList, mainVersion: version = '', onOk, onCancel } = props;
  const formatMessage = useFormatMessage();
  const isSafe = lowVersionList.length === 0;
  return (
    <MessageModal
      isModalVisible={open}
      isConfirmDisabled={props.isBarred}
      closable={false}
      showIconType={isSafe ? 'infoTips' : 'warningTips'}
      tips={formatMessage({ id: isSafe ? 'device-upgrade-confirm' : 'low-version-tips' }, { version })}
      content={lowVersionList.map(({ sn, deviceName }) => deviceName || sn).join(', ')}
      confirmText="common-action-confirm"
      cancelText="common-action-cancel"
      handleOk={onOk}
      handleCancel={onCancel}
    />
  );
}
