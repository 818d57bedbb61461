import { useEffect, useRef } from 'react';
import { StateMark } from '../../../../kit/controls/smallControls';
import { toast } from '../../../../kit/toast/toast';
import { describeRefusal } from '../../../api/changes/tellRefusal';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { ModelId } from '../../../foundation/enums/device';
import { memberName } from '../../../foundation/enums/memberName';
import { useProductionText } from '../runner/productionText';
import { useTestRun } from '../runner/testRunner';
import { isOnline, takeUnderTest, useTestedDevice } from '../shell/testedDevice';

/** The connected devices, one of which is under test. */
export function DeviceChoice() {
  const format = useProductionText();
  const devices = useDeviceListStore(({ allDeviceList }) => allDeviceList);
  const isRunning = useTestRun((run) => run.isRunning);
  const tested = useTestedDevice();

  const list = useRef<HTMLUListElement>(null);
  // A scan chooses a device that may lie below the edge.
  useEffect(() => {
    list.current?.querySelector('[aria-pressed=true]')?.scrollIntoView?.({ block: 'nearest' });
  }, [tested?.sn]);

  async function choose(sn: string): Promise<void> {
    // Only a scan begins the tests of the same device anew.
    if (sn === tested?.sn) return;
    const failure = await takeUnderTest(sn);
    if (failure) toast.error(describeRefusal(failure));
  }

  return (
    <section className="device-choice">
      <div className="panel-title">
        <h3>{format({ id: 'production-device-check-connected-device' })}</h3>
      </div>
      {devices.length === 0 && <p className="no-rows">{format({ id: 'production-no-device' })}</p>}
      <ul ref={list}>
        {devices.map((device) => {
          const { sn, deviceName, modelId } = device;
          return (
            <li key={sn}>
              <button
                type="button"
                className="list-row"
                data-device={sn}
                aria-pressed={sn === tested?.sn}
                disabled={isRunning || !isOnline(device)}
                onClick={() => void choose(sn)}
              >
                <StateMark tone={isOnline(device) ? 'good' : 'quiet'}>
                  <strong className="ellipsis">{deviceName}</strong>
                </StateMark>
                <span className="facts">
                  {sn} · {format({ id: 'production-device-check-model' })} {memberName(ModelId, modelId) ?? modelId}
                </span>
              </button>
            </li>
          );
        })}
      </ul>
    </section>
  );
}
