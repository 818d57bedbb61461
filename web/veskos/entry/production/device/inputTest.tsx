/*
 * Leads the operator through the inputs of a device, putting one input at a time on a single
 * output that stays fixed. The run prepares screens and input types, shows a first input if there
 * is one, and then leaves the loop to `followCables`, which hands it cable events and choices one
 * after the other until the run ends. What is shown and what was seen goes into the shared
 * interface lists, from which the panel draws. In return the panel gets the `choose` function
 * through the state of the run.
 */
import { colon } from '../../../foundation/messages/colon';
import type { InterfaceRecord } from '../../../foundation/types/interface';
import { useBenchSession } from '../runner/benchSession';
import { productionTest, type TestRun } from '../runner/productionTest';
import { formatProductionText, useProductionText } from '../runner/productionText';
import { useTestRun } from '../runner/testRunner';
import { askSourcesFor4K } from './askSourcesFor4K';
import { ConnectorTable } from './ConnectorTable';
import { resetInputTypes, switchToConnector } from './connectorTypes';
import { followCables, readInterface } from './followDevice';
import { beginInterfaceLists, noteShown, setInterfaceList, useInterfaceLists } from './interfaceLists';
import { clearScreens, createTestScreen, openPicture } from './quickConfig';
import {
  canShowPicture,
  describeConnector,
  hasPictures,
  isPluggedIn,
  listPictureInputs,
  listWorkingInputs,
  lockConnector,
  lockOutput,
  tellLocked,
} from './testedConnectors';

interface InputState {
  choose(id: number): void;
}

/** Runs the test of the inputs. One output stays as it is, and shows the input that was plugged in last. */
async function runInputTest(run: TestRun<InputState>): Promise<void> {
  const { sn, log, note, tell, show, askForVerdict } = run;
  tell('production-input-interface-test-configuring');
  await clearScreens(run);
  // Has to come before `setInterfaceList` and `noteShown` below, or it would wipe what they have
  // noted for this run.
  beginInterfaceLists('input');
  await resetInputTypes(run);
  await askSourcesFor4K(run);
  const output = lockOutput(run);
  tellLocked(run, 'production-log43', output);
  const showInputs = openPicture(run, await createTestScreen(run, output));
  setInterfaceList('outputIds', [output.interfaceId]);

  async function showInput(record: InterfaceRecord): Promise<void> {
    const { interfaceId } = record;
    await showInputs([interfaceId]);
    noteShown('input', [interfaceId]);
    // Without a cable there is no picture to judge.
    if (isPluggedIn(record)) askForVerdict();
  }
  // Taken before the first input is shown. `followCables` compares the live list with this one, so
  // a cable that moves while `showInput` is still waiting is reported afterwards and not lost.
  const before = listPictureInputs(sn);
  const first = lockConnector(listWorkingInputs(sn));
  log(first && isPluggedIn(first) ? 'production-log48' : 'production-log49');
  // With no input to show, the run still goes on and waits for the first cable.
  if (first) await showInput(first);
  await followCables(run, {
    before,
    // Read afresh on each call, because the connectors of a pulled card leave the list.
    list: () => listPictureInputs(sn),
    isPluggedIn,
    offerChoice: (choose) => show({ choose }),
    async onEvent(record, event) {
      const { interfaceId } = record;
      const words = describeConnector(sn, record);
      // A pulled cable is only logged. The output keeps its input and the lists stay as they are
      // until the next cable or choice.
      if (event === 'pulledOut') {
        log('production-log51', words);
        return;
      }
      // The switch is awaited before the input goes on screen, so `showInput` never starts on a
      // connector that is still changing type.
      if (!canShowPicture(record)) {
        log('production-input-interface-type-replacing');
        await switchToConnector(run, interfaceId);
      }
      await showInput(record);
      // The last branch is reached only when the operator chooses a connector without a cable. It
      // is put on the output all the same, but gets a note in place of a log line, and `showInput`
      // asks for no verdict.
      if (event === 'pluggedIn') log('production-log50', words);
      else if (isPluggedIn(record)) log('production-log54', words);
      else note(`${words.name}${colon()}${formatProductionText({ id: 'production-input-signal-not-detected' })}`);
    },
  });
}

/**
 * `InputsOfTest` can be used here ahead of its declaration because function declarations are
 * hoisted. As a `const` it would throw when the module loads.
 */
export const inputTest = productionTest<InputState>({
  key: 'input',
  titleId: 'production-menu-input',
  stepIds: ['production-input-step1', 'production-input-step2', 'production-input-step3'],
  buttonId: 'production-one-click-config',
  promptId: 'production-complete-enter-test',
  judge: 'operator',
  waitsForOperator: true,
  isOffered: hasPictures,
  cables: 1,
  run: runInputTest,
  Live: InputsOfTest,
});

/**
 * `state` is undefined until the run has called `show`. Until then the table gets no `onChoose`.
 */
function InputsOfTest({ state }: { state: InputState | undefined }) {
  const format = useProductionText();
  const isRunning = useTestRun((run) => run.isRunning);
  const { inputIds, overInputIds } = useInterfaceLists();
  const sn = useBenchSession((session) => session.sn);
  // `showInput` stores a single id, so the first entry is the input on screen. The lists outlive
  // the run, which is why the name below also depends on `isRunning`.
  const [shownId] = inputIds;
  const shown = shownId === undefined ? undefined : readInterface(sn, shownId);
  return (
    <>
      <h3 className="group-title">{format({ id: 'production-input-interface-test' })}</h3>
      {isRunning && shown && (
        <p>
          <strong>{describeConnector(sn, shown).name}</strong>{' '}
          {format({
            id: isPluggedIn(shown) ? 'production-input-signal-detected' : 'production-input-signal-not-detected',
          })}
        </p>
      )}
      <ConnectorTable
        titleId="production-input-interface"
        placeId="production-input-group-interface"
        list={listPictureInputs}
        shownIds={inputIds}
        seenIds={overInputIds}
        onChoose={state?.choose}
      />
    </>
  );
}
