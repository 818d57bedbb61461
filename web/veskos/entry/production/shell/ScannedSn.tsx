import { useState } from 'react';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { toast } from '../../../../kit/toast/toast';
import { describeRefusal } from '../../../api/changes/tellRefusal';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import type { MessageId } from '../../../foundation/messages/lookup';
import { createAtom } from '../../../foundation/stores/atom';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import { ProductionMessageType, writeProductionLog } from '../runner/productionLog';
import { formatProductionText, useProductionText } from '../runner/productionText';
import { useTestRun } from '../runner/testRunner';
import { ScanField } from './ScanField';
import { isOnline, releaseDevice, takeUnderTest, useTestedDevice } from './testedDevice';

/** What the scanner has read last. */
const scannedSnAtom = createAtom('production-scanned-sn', '');

const describeMismatch = (scan: string, deviceSn: string) =>
  formatProductionText({ id: 'production-scan-sn-error' }, { scan, deviceSn });

/** After a wrong scan nothing can be tested: what lies on the table is not what is connected. */
export function useScanObstacle(): string | undefined {
  const scan = useAtomValue(scannedSnAtom);
  const deviceSn = useTestedDevice()?.sn;
  return scan && deviceSn && scan !== deviceSn ? describeMismatch(scan, deviceSn) : undefined;
}

/** Takes the device of this number under test, unless another one is. Gives the reason when it cannot. */
async function acceptScan(scan: string, deviceSn: string | undefined): Promise<string | undefined> {
  const isListed = useDeviceListStore.getState().allDeviceList.some(({ sn }) => sn === scan);
  if (deviceSn && scan !== deviceSn) return describeMismatch(scan, deviceSn);
  if (!isListed) return describeMismatch(scan, '–');
  const failure = deviceSn ? undefined : await takeUnderTest(scan);
  return failure && describeRefusal(failure);
}

/** Takes the device under test whose label is scanned, and lets it go. */
export function ScannedSn({ labelId }: { labelId?: MessageId }) {
  const format = useProductionText();
  const device = useTestedDevice();
  // A device that was unplugged makes room for the next one.
  const deviceSn = isOnline(device) ? device?.sn : undefined;
  const isRunning = useTestRun((run) => run.isRunning);
  const obstacle = useScanObstacle();
  const scanned = useAtomValue(scannedSnAtom);
  const [text, setText] = useState(scanned);

  async function submit(): Promise<void> {
    const scan = text.trim();
    if (!scan) return;
    scannedSnAtom.set(scan);
    const reason = await acceptScan(scan, deviceSn);
    if (reason) toast.error(reason);
    writeProductionLog(reason ?? `${format({ id: 'production-test-log-scanSnDone' })} ${scan}`, {
      msgType: reason ? ProductionMessageType.failed : ProductionMessageType.info,
    });
  }

  function finish(): void {
    releaseDevice();
    scannedSnAtom.set('');
    setText('');
  }

  return (
    <div className="scanned-sn">
      <ScanField
        name="scanned-sn"
        label={labelId && format({ id: labelId })}
        text={text}
        isTaken={text.trim() === scanned}
        isRefused={obstacle !== undefined}
        onChange={setText}
        onEnter={() => void submit()}
      />
      {obstacle && <span className="flaw">{obstacle}</span>}
      {device && (
        <KitButton data-command="end-tests" disabled={isRunning} onClick={finish}>
          {format({ id: 'production-operation-end' })}
        </KitButton>
      )}
    </div>
  );
}
