import { useEffect, useState } from 'react';
import { createAtom } from '../../../foundation/stores/atom';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import { writeProductionLog } from '../runner/productionLog';
import type { ProductionTest } from '../runner/productionTest';
import { useProductionText } from '../runner/productionText';
import { ConsolePicture } from '../shell/ConsoleModelImages';
import { ScanField } from '../shell/ScanField';
import { TestPage } from '../shell/TestPage';
import { freeTestedDevice } from '../shell/testedDevice';
import { AGEING_TESTS, BARE_METAL_TESTS, MACHINE_TESTS, MAINTENANCE_TESTS } from './consoleTests';

/** The number on the label of the console that the tool runs on. The console does not know it. */
const consoleSnAtom = createAtom('production-console-sn', '');

function ConsoleSn() {
  const format = useProductionText();
  const [text, setText] = useState(consoleSnAtom.get());

  function change(next: string): void {
    setText(next);
    // Until the new number is whole, nothing may be tested under the old one.
    consoleSnAtom.set('');
  }

  function submit(): void {
    const sn = text.trim();
    consoleSnAtom.set(sn);
    if (sn) writeProductionLog(`${format({ id: 'production-test-log-scanSnDone' })} ${sn}`);
  }

  return (
    <div className="scanned-sn">
      <ScanField
        name="console-sn"
        text={text}
        isTaken={consoleSnAtom.get() !== ''}
        onChange={change}
        onEnter={submit}
      />
    </div>
  );
}

const consolePage = (tests: readonly ProductionTest[], isInOrder: boolean) =>
  function ConsolePage() {
    const format = useProductionText();
    const sn = useAtomValue(consoleSnAtom);
    // Lets go of the device that was tested before, since it is the console's turn now.
    useEffect(freeTestedDevice, []);
    return (
      <TestPage
        tests={tests}
        sn={sn}
        isInOrder={isInOrder}
        header={
          <>
            <ConsolePicture />
            <ConsoleSn />
          </>
        }
        obstacle={sn ? undefined : format({ id: 'production-scan-console' })}
      />
    );
  };

export const ConsoleMachinePage = consolePage(MACHINE_TESTS, true);
export const ConsoleBareMetalPage = consolePage(BARE_METAL_TESTS, true);
export const ConsoleMaintenancePage = consolePage(MAINTENANCE_TESTS, false);
export const ConsoleAgeingPage = consolePage(AGEING_TESTS, false);
