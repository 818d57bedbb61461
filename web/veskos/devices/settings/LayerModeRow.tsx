import { Select } from 'antd';
import { useState } from 'react';
import { ActionDialog } from '../../api/changes/ActionDialog';
import type { Failure } from '../../api/client/serviceReply';
import { putNodeLayerMode } from '../../api/endpoints/nodeSettings';
import { confirmOnDevices } from '../../device/core/confirmOnDevices';
import { useDeviceObstacle } from '../../device/settings/useDeviceObstacle';
import { LayerMode } from '../../foundation/enums/device';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { nodeIdOf } from './nodeSettings';
import { ScreensAtStake } from './ScreensAtStake';

const OPTIONS: readonly { name: MessageId; val: LayerMode }[] = [
  { name: 'layer-mode-standard', val: LayerMode.normal },
  { name: 'layer-mode-four-main-four-pip', val: LayerMode.fourMainAndFourPip },
];

export const changeLayerMode = (sn: string, layerMode: LayerMode): Promise<Failure | undefined> =>
  confirmOnDevices(
    [sn],
    DeviceStoreKey.baseInfo,
    putNodeLayerMode({ nodeId: nodeIdOf(sn), layerMode }, { sn }),
    () => readDeviceBaseInfo(sn)?.layerMode === layerMode,
  );

/**
 * The choice of how many layers of which size a device can show. A change costs all layers that it has, so there is a
 * question first.
 */
export function LayerModeRow({ sn }: { sn: string }) {
  const formatMessage = useFormatMessage();
  const device = useDeviceSection(sn, DeviceStoreKey.baseInfo);
  const obstacleId = useDeviceObstacle(sn);
  const [wanted, setWanted] = useState<LayerMode>();
  if (!device) return null;

  const label = formatMessage({ id: 'layer-mode' });
  return (
    <>
      <div
        className="fenn-field-row"
        data-kind="select"
        data-field="layer-mode"
        title={obstacleId && formatMessage({ id: obstacleId })}
      >
        <span className="fenn-field-label">{label}</span>
        <Select
          aria-label={label}
          value={device.layerMode}
          disabled={obstacleId !== undefined}
          options={OPTIONS.map(({ name, val }) => ({ value: val, label: formatMessage({ id: name }) }))}
          onChange={(mode) => mode !== device.layerMode && setWanted(mode)}
        />
      </div>
      {wanted !== undefined && (
        <ActionDialog
          isDangerous
          titleId="layer-mode"
          okId="common-action-yes"
          cancelId="common-action-no"
          act={() => changeLayerMode(sn, wanted)}
          onClose={() => setWanted(undefined)}
        >
          <p>{formatMessage({ id: 'layer-mode-tips' })}</p>
          <ScreensAtStake snList={[sn]} />
        </ActionDialog>
      )}
    </>
  );
}
