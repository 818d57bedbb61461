import { useState } from 'react';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { toast } from '../../../../kit/toast/toast';
import { describeRefusal } from '../../../api/changes/tellRefusal';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import type { MessageId } from '../../../foundation/messages/lookup';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import { beginSession, useBenchSession } from '../runner/benchSession';
import { ProductionMessageType, writeProductionLog } from '../runner/productionLog';
import { formatProductionText, useProductionText } from '../runner/productionText';
import { useTestRun } from '../runner/testRunner';
import { ScanField } from './ScanField';
import { isOnline, releaseDevice, scannedSnAtom, takeUnderTest, takingAtom, useTestedDevice } from './testedDevice';

const describeMismatch = (scan: string, deviceSn: string) =>
  formatProductionText({ id: 'production-scan-sn-error' }, { scan, deviceSn });

/** Gives the number that a scanner has read. With the caps lock on, it types capital letters as small ones. */
function readScan(text: string): string {
  const scan = text.trim();
  const isMeant = ({ sn }: { sn: string }) => sn.toUpperCase() === scan.toUpperCase();
  return useDeviceListStore.getState().allDeviceList.find(isMeant)?.sn ?? scan;
}

/** After a wrong scan nothing can be tested: what lies on the table is not what is connected. */
export function useScanObstacle(): string | undefined {
  const scan = useAtomValue(scannedSnAtom);
  const deviceSn = useTestedDevice()?.sn;
  return scan && deviceSn && scan !== deviceSn ? describeMismatch(scan, deviceSn) : undefined;
}

/**
 * Takes up what was scanned. While a device is under test, only its own number is right. It begins its tests anew, unless
 * it only corrects a wrong scan. Gives the reason when the number is refused.
 */
async function acceptScan(scan: string, deviceSn: string | undefined, before: string): Promise<string | undefined> {
  const isListed = useDeviceListStore.getState().allDeviceList.some(({ sn }) => sn === scan);
  const isHandedIn = useBenchSession.getState().handIn === 'done';
  if (deviceSn && scan !== deviceSn && !isHandedIn) return describeMismatch(scan, deviceSn);
  if (!isListed) return describeMismatch(scan, '–');
  if (scan === deviceSn) {
    if (!before || before === deviceSn) void beginSession(scan);
    return undefined;
  }
  const failure = await takeUnderTest(scan);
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
  // What is being typed, until it is taken up.
  const [typed, setTyped] = useState<string>();
  const text = typed ?? scanned;

  async function submit(): Promise<void> {
    const scan = readScan(text);
    // Without a scan before it, an Enter must not forget what has been tested. It can only try a refused number again.
    const isRepeated = typed === undefined && scan === deviceSn;
    // A scanner may read a label twice, or end it with two Enters.
    if (!scan || isRepeated || takingAtom.get() === scan) return;
    scannedSnAtom.set(scan);
    setTyped(undefined);
    const reason = await acceptScan(scan, deviceSn, scanned);
    if (reason) toast.error(reason);
    writeProductionLog(reason ?? `${format({ id: 'production-test-log-scanSnDone' })} ${scan}`, {
      msgType: reason ? ProductionMessageType.failed : ProductionMessageType.info,
    });
  }

  function finish(): void {
    releaseDevice();
    setTyped(undefined);
  }

  return (
    <div className="scanned-sn">
      <ScanField
        name="scanned-sn"
        label={labelId && format({ id: labelId })}
        text={text}
        isTaken={typed === undefined}
        isRefused={obstacle !== undefined}
        onChange={setTyped}
        onEnter={() => void submit()}
      />
      {/* The button stays in its place, so that the second half of a double click takes no device from the list below. */}
      <KitButton data-command="end-tests" disabled={isRunning || !device} onClick={finish}>
        {format({ id: 'production-operation-end' })}
      </KitButton>
      {obstacle && <span className="flaw">{obstacle}</span>}
    </div>
  );
}
