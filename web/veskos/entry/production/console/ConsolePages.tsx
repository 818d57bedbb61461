import { useEffect, useState } from 'react';
import { useDeviceDataStore } from '../../../api/stores/deviceData';
import { beginSession, useBenchSession } from '../runner/benchSession';
import { writeProductionLog } from '../runner/productionLog';
import type { ProductionTest } from '../runner/productionTest';
import { useProductionText } from '../runner/productionText';
import { ConsolePicture } from '../shell/ConsoleModelImages';
import { ProductionRoute } from '../shell/ProductionRoute';
import { ScanField } from '../shell/ScanField';
import { TestPage } from '../shell/TestPage';
import { releaseDevice, takingAtom } from '../shell/testedDevice';
import { AGEING_TESTS, BARE_METAL_TESTS, MACHINE_TESTS, MAINTENANCE_TESTS } from './consoleTests';

interface ConsoleSnProps {
  /** What is being typed. Without it the field shows the number that was taken up. */
  typed: string | undefined;
  type(text: string | undefined): void;
}

/** The field for the number on the label of the console that the tool runs on. The console does not know it. */
function ConsoleSn({ typed, type }: ConsoleSnProps) {
  const format = useProductionText();
  const taken = useBenchSession(({ sn }) => sn);

  function submit(): void {
    // Without a scan before it, an Enter must not forget what has been tested.
    if (typed === undefined) return;
    const sn = typed.trim();
    type(undefined);
    if (!sn) return;
    void beginSession(sn);
    writeProductionLog(`${format({ id: 'production-test-log-scanSnDone' })} ${sn}`);
  }

  return (
    <div className="scanned-sn">
      <ScanField
        name="console-sn"
        text={typed ?? taken}
        isTaken={typed === undefined}
        onChange={type}
        onEnter={submit}
      />
    </div>
  );
}

const consolePage = (page: ProductionRoute, tests: readonly ProductionTest[], isInOrder: boolean) =>
  function ConsolePage() {
    const format = useProductionText();
    const taken = useBenchSession(({ sn }) => sn);
    const [typed, type] = useState<string>();
    // Until the new number is whole, nothing may be tested under the old one.
    const sn = typed === undefined ? taken : '';
    // Lets go of the device that was tested before, since it is the console's turn now.
    useEffect(() => {
      if (useDeviceDataStore.getState().selectDeviceKey || takingAtom.get()) releaseDevice();
    }, []);
    return (
      <TestPage
        page={page}
        tests={tests}
        sn={sn}
        isInOrder={isInOrder}
        header={
          <>
            <ConsolePicture />
            <ConsoleSn typed={typed} type={type} />
          </>
        }
        obstacle={sn ? undefined : format({ id: 'production-scan-console' })}
      />
    );
  };

export const ConsoleMachinePage = consolePage(ProductionRoute.consoleMachine, MACHINE_TESTS, true);
export const ConsoleBareMetalPage = consolePage(ProductionRoute.consoleBareMetal, BARE_METAL_TESTS, true);
export const ConsoleMaintenancePage = consolePage(ProductionRoute.consoleMaintenance, MAINTENANCE_TESTS, false);
export const ConsoleAgeingPage = consolePage(ProductionRoute.consoleAging, AGEING_TESTS, false);
