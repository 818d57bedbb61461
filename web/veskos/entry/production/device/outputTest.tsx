import { productionTest, type TestRun } from '../runner/productionTest';
import { ConnectorTable } from './ConnectorTable';
import { separateOutputs } from './connectorTypes';
import { followCables } from './followDevice';
import { beginInterfaceLists, noteShown, setInterfaceList, useInterfaceLists } from './interfaceLists';
import { clearScreens, createTestScreen, deleteTestScreen, openPicture } from './quickConfig';
import {
  describeConnector,
  hasPictures,
  isPluggedIn,
  listPictureOutputs,
  lockInput,
  lockOutput,
  tellLocked,
} from './testedConnectors';

/**
 * Runs the test of the outputs. One input stays as it is, and every output that is plugged in gets a screen that shows
 * it.
 */
async function runOutputTest(run: TestRun<true>): Promise<void> {
  const { sn, log, tell, show, askForVerdict } = run;
  tell('production-output-interface-test-configuring');
  await clearScreens(run);
  beginInterfaceLists('output');
  await separateOutputs(run);
  const input = lockInput(run);
  tellLocked(run, 'production-log45', input);
  setInterfaceList('inputIds', [input.interfaceId]);
  log(isPluggedIn(lockOutput(run)) ? 'production-log46' : 'production-log47');
  show(true);

  const screens = new Map<number, string>();
  const noteOutputs = () => noteShown('output', [...screens.keys()]);
  await followCables(run, {
    // None counts as plugged in before, so those that are get their screens too.
    before: [],
    list: () => listPictureOutputs(sn),
    isPluggedIn,
    async onEvent(output, event) {
      const { interfaceId } = output;
      const words = describeConnector(sn, output);
      const guid = screens.get(interfaceId);
      if (event === 'pulledOut') {
        if (guid) await deleteTestScreen(run, guid);
        screens.delete(interfaceId);
        log('production-log53', words);
      } else {
        const screen = await createTestScreen(run, output);
        screens.set(interfaceId, screen.guid);
        await openPicture(run, screen)([input.interfaceId]);
        log('production-log52', words);
        askForVerdict();
      }
      noteOutputs();
    },
  });
}

export const outputTest = productionTest<true>({
  key: 'output',
  titleId: 'production-menu-output',
  stepIds: ['production-output-step1', 'production-output-step2', 'production-output-step3'],
  buttonId: 'production-one-click-config',
  promptId: 'production-complete-enter-test',
  judge: 'operator',
  waitsForOperator: true,
  isOffered: hasPictures,
  cables: 2,
  run: runOutputTest,
  Live: function OutputsOfTest() {
    const { outputIds, overOutputIds } = useInterfaceLists();
    return (
      <ConnectorTable
        titleId="production-menu-output"
        list={listPictureOutputs}
        shownIds={outputIds}
        seenIds={overOutputIds}
      />
    );
  },
});
