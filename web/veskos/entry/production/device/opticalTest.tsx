import { colon } from '../../../foundation/messages/colon';
import { productionTest, type TestRun } from '../runner/productionTest';
import { formatProductionText } from '../runner/productionText';
import { ConnectorTable } from './ConnectorTable';
import { followCables } from './followDevice';
import { clearScreens, createTestScreen, openPicture } from './quickConfig';
import {
  canShowPicture,
  describeConnector,
  hasPictures,
  isPluggedIn,
  listOpticalPorts,
  lockInput,
  lockOutput,
  tellLocked,
} from './testedConnectors';

/** Runs the test of the optical ports: one input is on one output, while the operator plugs the fibres in and out. */
async function runOpticalTest(run: TestRun<true>): Promise<void> {
  const { sn, log, note, tell, show, askForVerdict } = run;
  tell('production-optical-configuring');
  await clearScreens(run);
  const before = listOpticalPorts(sn);
  const [input, output] = [lockInput(run), lockOutput(run)];
  tellLocked(run, 'production-log44', input);
  log(isPluggedIn(output) ? 'production-log46' : 'production-log47');
  const showInputs = openPicture(run, await createTestScreen(run, output));
  await showInputs([input.interfaceId]);
  show(true);
  if (before.some(isPluggedIn)) askForVerdict();
  await followCables(run, {
    before,
    list: () => listOpticalPorts(sn),
    isPluggedIn,
    async onEvent(port, event) {
      const words = describeConnector(sn, port);
      if (event === 'pulledOut') {
        log('production-log60', words);
        return;
      }
      if (canShowPicture(port)) {
        await showInputs([port.interfaceId]);
        log('production-log54', words);
      } else {
        note(`${words.name}${colon()}${formatProductionText({ id: 'production-usb-connected' })}`);
      }
      askForVerdict();
    },
  });
}

export const opticalTest = productionTest<true>({
  key: 'optical',
  titleId: 'production-menu-optical',
  stepIds: ['production-optical-step1', 'production-optical-step2', 'production-optical-step3'],
  buttonId: 'production-one-click-config',
  promptId: 'production-complete-enter-test',
  judge: 'operator',
  waitsForOperator: true,
  isOffered: (device) => hasPictures(device) && listOpticalPorts(device.sn).length > 0,
  cables: 3,
  run: runOpticalTest,
  Live: () => <ConnectorTable titleId="production-menu-optical" list={listOpticalPorts} />,
});
