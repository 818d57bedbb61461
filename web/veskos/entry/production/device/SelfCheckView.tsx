import { useEffect, useMemo, useState } from 'react';
import { StateMark } from '../../../../kit/controls/smallControls';
import type { PanelLayout } from '../../../devices/rearPanel/layout/panelLayout';
import { PanelDrawing } from '../../../devices/rearPanel/PanelDrawing';
import { PanelPicture } from '../../../devices/rearPanel/panelPicture';
import { followStates } from '../../../devices/rearPanel/RearPanel';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../../foundation/stores/useDeviceSection';
import type { DeviceRecord } from '../../../foundation/types/device';
import { useProductionText } from '../runner/productionText';
import { useTestedDevice } from '../shell/testedDevice';
import { loadProductionPanelConfig } from './panelConfig';
import type { CheckedItem } from './selfCheck';
import '../../../devices/rearPanel/rearPanel.css';

/** What the self check has come to, and the rear panel of the device under test. */
export function SelfCheckView({ state: items }: { state: readonly CheckedItem[] | undefined }) {
  const format = useProductionText();
  const device = useTestedDevice();
  return (
    <>
      {items && (
        <table className="check-results">
          <thead>
            <tr>
              <th>{format({ id: 'production-device-check-self-check-item' })}</th>
              <th>{format({ id: 'production-link-io-test-result' })}</th>
            </tr>
          </thead>
          <tbody>
            {items.map(({ id, name, isNormal }) => (
              <tr key={id}>
                <td>{name}</td>
                <td>
                  <StateMark tone={isNormal ? 'good' : 'error'}>
                    {format({ id: isNormal ? 'normal-load' : 'abnormal-load' })}
                  </StateMark>
                </td>
              </tr>
            ))}
          </tbody>
        </table>
      )}
      {device && <DevicePanel key={device.sn} device={device} />}
    </>
  );
}

function DevicePanel({ device }: { device: DeviceRecord }) {
  const { sn, subcards } = device;
  const [layout, setLayout] = useState<PanelLayout>();
  const picture = useMemo(() => new PanelPicture(), []);
  const shape = subcards?.map(({ slotId, modelId, online }) => `${slotId}:${modelId}:${online}`).join();
  const description = useDeviceSection(sn, DeviceStoreKey.xml);
  useEffect(() => {
    let isShown = true;
    void loadProductionPanelConfig(device, (found) => isShown && setLayout(found));
    return () => {
      isShown = false;
    };
  }, [sn, shape, description]);
  useEffect(() => followStates(sn, picture), [sn, picture]);
  return (
    layout && (
      <section className="rear-panel">
        <PanelDrawing sn={sn} layout={layout} picture={picture} />
      </section>
    )
  );
}
