import { useKitMessage } from '../../../kit/config/useKitMessage';
import { useObstacle } from '../../../kit/form/useObstacle';
import { putInterfaceResetHdr } from '../../api/endpoints/interfaceTiming';
import { changeFields } from '../../device/settings/changeFields';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import type { MessageId } from '../../foundation/messages/lookup';
import { IconButton } from '../../foundation/ui/IconButton';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { connectorHdrSection, resetHdrOverrides } from './inputColour';

interface ResetHdrButtonProps {
  record: DeviceInterface;
  /** Why the values are not set here, if they are set elsewhere. */
  bar?: MessageId;
}

const HDR_TAGS = [DeviceReportTag.interfaceHdrTag, DeviceReportTag.interfaceHdrConfigTag];

/**
 * Gives a connector back all HDR values of the factory, also those that replace what an input's source states. The page
 * stays free meanwhile, as the device may take long and the show goes on.
 */
export function ResetHdrButton({ record, bar }: ResetHdrButtonProps) {
  const formatMessage = useFormatMessage();
  const message = useKitMessage();
  const ownObstacle = useObstacle(connectorHdrSection.setting, record);
  const obstacle = bar ?? ownObstacle;

  async function resetHdrValues(): Promise<void> {
    const { sn, interfaceId } = record;
    const send = () => putInterfaceResetHdr([{ interfaceId }], { sn });
    const isReset = await changeFields(sn, HDR_TAGS, send);
    // Not every device counts these among the values of the connector.
    if (isReset && record.hdrOverrides) await resetHdrOverrides(record);
  }

  return (
    <IconButton
      icon="icon-icon_zhongzhi"
      size="small"
      label={formatMessage({ id: 'colour-reset-hdr' })}
      title={obstacle && message(obstacle)}
      disabled={obstacle !== undefined}
      onClick={() => void resetHdrValues()}
    />
  );
}
