/*
 * Tests the SDI matrix by sending one input to all the outputs that the device reports, and
 * sending another whenever its cable is plugged in. The run waits for the device to load and
 * checks the cards before it asks for the outputs, then waits until a usable input is plugged in.
 * The list of outputs is read once and serves every later mapping. A mapping that the device
 * refuses fails the test.
 */
import { describeRefusal } from '../../../api/changes/tellRefusal';
import { getInterfaceOutputDisplay, postInterfaceOutputDisplay } from '../../../api/endpoints/interfaceFiles';
import { findSdiFault } from '../../../device/connectors/sdiMatrix';
import { InterfaceCategory, InterfaceType, SdiMatrixSourceType } from '../../../foundation/enums/interface';
import { readDeviceInterfaceList } from '../../../foundation/stores/readDeviceSections';
import type { InterfaceRecord } from '../../../foundation/types/interface';
import { productionTest, type TestRun } from '../runner/productionTest';
import { formatProductionText } from '../runner/productionText';
import { ConnectorTable } from './ConnectorTable';
import { checkCards } from './cardChecks';
import { followCables, followDevice, untilDeviceIsLoaded } from './followDevice';
import { describeConnector, isPluggedIn, listWorkingInputs } from './testedConnectors';

const listMatrixOutputs = (sn: string) =>
  readDeviceInterfaceList(sn).filter(
    ({ type, auxiliaryInfo }) =>
      type === InterfaceType.SDI_12G && auxiliaryInfo.connectorInfo.interfaceType === InterfaceCategory.AUX,
  );

/** Runs the test of the SDI matrix. Every output shows the input that was plugged in last. */
async function runSdiMatrixTest(run: TestRun<true>): Promise<void> {
  const { sn, log, note, tell, need, change, fail, until, show, askForVerdict } = run;
  tell('production-sdi-matrix-configuring');
  await untilDeviceIsLoaded(run);
  await checkCards(run);
  const { list } = await need(getInterfaceOutputDisplay({ interfaceType: InterfaceType.SDI_12G }, { sn }));
  // Without outputs the mapping below would have an empty body and prove nothing.
  if (list.length === 0) fail(formatProductionText({ id: 'production-sdi-no-device-info' }));
  show(true);

  async function mapInput(input: InterfaceRecord): Promise<void> {
    note(`${formatProductionText({ id: 'production-sdi-input-connected' })} ${describeConnector(sn, input).name}`);
    const source = { sourceType: SdiMatrixSourceType.Input, sourceId: input.interfaceId };
    // Every output gets the same source. With outputs 3 and 4 and input 7, the body has two
    // entries, both with sourceId 7.
    const body = list.map(({ interfaceId }) => ({ interfaceId, ...source }));
    const failure = await change(() => postInterfaceOutputDisplay(body, { sn }));
    if (failure) {
      fail(`${formatProductionText({ id: 'production-sdi-matrix-mapping-fail' })} ${describeRefusal(failure)}`);
    }
    log('production-sdi-matrix-mapping-success');
  }
  // Monitors at SDI outputs stay dark with pictures of other sizes, and a good output would seem to be faulty.
  const findInput = () => {
    const inputs = listWorkingInputs(sn).filter(isPluggedIn);
    // An input without a fault goes first, even if it stands later on the device. If all have one,
    // the first is used, and undefined means that nothing is plugged in.
    return inputs.find((input) => !findSdiFault(input)) ?? inputs[0];
  };
  if (!findInput()) tell('production-sdi-input-no-signal');
  await until(followDevice(sn), () => findInput() !== undefined);
  // Taken before the first mapping is awaited, so that a cable plugged in meanwhile still differs
  // from this list.
  const before = listWorkingInputs(sn);
  const first = findInput();
  if (first) await mapInput(first);
  log('production-sdi-matrix-testing');
  askForVerdict('production-sdi-matrix-mapping-success');

  await followCables(run, {
    before,
    list: () => listWorkingInputs(sn),
    isPluggedIn,
    // The promise of the mapping is handed back, while a pulled cable leaves the outputs mapped as
    // they are.
    onEvent: (input, event) =>
      event === 'pulledOut' ? log('production-log59', describeConnector(sn, input)) : mapInput(input),
  });
}

export const sdiMatrixTest = productionTest<true>({
  key: 'sdiMatrix',
  titleId: 'production-menu-sdi-matrix',
  stepIds: ['production-sdi-step1', 'production-sdi-step2', 'production-sdi-step3'],
  buttonId: 'production-one-click-config',
  promptId: 'production-complete-enter-test',
  judge: 'operator',
  waitsForOperator: true,
  isOffered: ({ sn }) => listMatrixOutputs(sn).length > 0,
  cables: 2,
  run: runSdiMatrixTest,
  Live: () => <ConnectorTable titleId="production-menu-sdi-matrix" list={listMatrixOutputs} />,
});
