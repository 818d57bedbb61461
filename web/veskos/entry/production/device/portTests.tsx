// The tests in which ports of the device are joined by cables, and the device says whether they work.

import { StateMark } from '../../../../kit/controls/smallControls';
import { getInterfaceListDetail } from '../../../api/endpoints/interfaceFiles';
import { getNodeUsb } from '../../../api/endpoints/nodeSettings';
import { findStreamPorts } from '../../../device/connectors/streamPorts';
import { MachineTestState, UsbLinkState } from '../../../foundation/enums/diagnostics';
import { InterfaceType } from '../../../foundation/enums/interface';
import { colon } from '../../../foundation/messages/colon';
import { readDeviceBaseInfo } from '../../../foundation/stores/readDeviceSections';
import { INTERFACE_TYPE_NAME } from '../../../foundation/tables/interfaceTypeNames';
import type { UsbLink } from '../../../foundation/types/device';
import type { InterfaceRecord } from '../../../foundation/types/interface';
import { productionTest } from '../runner/productionTest';
import { formatProductionText, useProductionText } from '../runner/productionText';
import { readUntil } from './followDevice';
import { hasPassed, runDeviceTest } from './runDeviceTest';
import { describeConnector, isPluggedIn, listStreamPorts } from './testedConnectors';

const LINK_LIMIT_MS = 20_000;

interface Port {
  name: string;
  isLinked: boolean;
}

function Ports({ state: ports }: { state: readonly Port[] | undefined }) {
  const format = useProductionText();
  return (
    <ul className="tested-ports">
      {ports?.map(({ name, isLinked }) => (
        <li key={name}>
          <StateMark tone={isLinked ? 'good' : 'quiet'}>
            {name}
            {colon()}
            {format({ id: isLinked ? 'production-usb-connected' : 'production-usb-not-connected' })}
          </StateMark>
        </li>
      ))}
    </ul>
  );
}

const areAllLinked = (ports: readonly Port[]) => ports.length > 0 && ports.every(({ isLinked }) => isLinked);

const listMissing = (ports: readonly Port[]) =>
  ports
    .filter(({ isLinked }) => !isLinked)
    .map(({ name }) => name)
    .join(', ');

/** The ports of each stream that travels through two of them. */
function listStreamPairs(sn: string): InterfaceRecord[] {
  const ports = listStreamPorts(sn);
  return ports.flatMap((port) => {
    const { mainInterface, backupInterface } = findStreamPorts(port, ports);
    return backupInterface && mainInterface === port ? [port, backupInterface] : [];
  });
}

/** The test of both optical ports of each stream, by the device itself. */
export const st2110Test = productionTest<readonly Port[]>({
  key: 'st2110',
  titleId: 'production-menu-st2110',
  stepIds: ['production-st2110-step1', 'production-st2110-step2', 'production-st2110-step3'],
  promptId: 'production-st2110-interface-test',
  runningId: 'production-st2110-interface-testing',
  judge: 'operator',
  isOffered: ({ sn }) => listStreamPorts(sn).length > 0,
  cables: 2,
  async run(run) {
    const { sn, need, fail, show } = run;
    const ids = listStreamPairs(sn).map(({ interfaceId }) => interfaceId);
    if (ids.length === 0) fail(formatProductionText({ id: 'production-st2110-no-eligible-interfaces' }));
    const verdict = await runDeviceTest(run, 'st2110');
    const readPorts = async () => {
      const interfaces = await need(getInterfaceListDetail({}, { sn }));
      const ports = interfaces
        .filter(({ interfaceId }) => ids.includes(interfaceId))
        .map((record) => ({ name: describeConnector(sn, record).name, isLinked: isPluggedIn(record) }));
      show(ports);
      return ports;
    };
    const ports = await readUntil(run, readPorts, areAllLinked, LINK_LIMIT_MS);
    if (!areAllLinked(ports)) fail(listMissing(ports));
    if (!hasPassed(verdict)) fail(formatProductionText({ id: 'production-usb-self-check-result-abnormal' }));
  },
  Live: Ports,
});

const toPort = ({ usbIdObj, linkState, machineTestState }: UsbLink, at: number): Port => ({
  name: `${INTERFACE_TYPE_NAME[usbIdObj.type] ?? 'USB'} (${at + 1})`,
  isLinked: linkState === UsbLinkState.link && machineTestState !== MachineTestState.fail,
});

const hasTypeC = (sn: string) =>
  readDeviceBaseInfo(sn)?.usb?.some(({ usbIdObj }) => usbIdObj.type === InterfaceType.TYPE_C) ?? false;

export const usbTest = productionTest<readonly Port[]>({
  key: 'usb',
  titleId: 'production-menu-typec',
  stepIds: ['production-usb-step1'],
  busyId: 'production-usb-testing',
  judge: 'operator',
  isOffered: ({ sn }) => Boolean(readDeviceBaseInfo(sn)?.usb?.length),
  cables: 1,
  async run(run) {
    const { sn, need, tell, fail, show } = run;
    tell(hasTypeC(sn) ? 'production-usb-typec-testing' : 'production-usb-testing');
    const readPorts = async () => {
      const links = await need(getNodeUsb({ nodeId: readDeviceBaseInfo(sn)?.nodeId }, { sn }));
      const ports = links.map(toPort);
      show(ports);
      return ports;
    };
    const ports = await readUntil(run, readPorts, areAllLinked, LINK_LIMIT_MS);
    const isNormal = areAllLinked(ports);
    const id = isNormal ? 'production-usb-self-check-result-normal' : 'production-usb-self-check-result-abnormal';
    if (!isNormal) fail(`${formatProductionText({ id })} ${listMissing(ports)}`);
    tell(id);
  },
  Live: Ports,
});

export const hasLinkPorts = ({ sn }: { sn: string }) => Boolean(readDeviceBaseInfo(sn)?.linkIOStatus?.length);

/** The test in which the device sends a signal through its LINK ports, and says whether it comes back. */
export const linkTest = productionTest<never>({
  key: 'link',
  titleId: 'production-menu-link',
  stepIds: ['production-link-step1'],
  busyId: 'production-link-testing',
  judge: 'operator',
  isOffered: hasLinkPorts,
  cables: 1,
  async run(run) {
    run.tell('production-link-testing-status');
    const isNormal = hasPassed(await runDeviceTest(run, 'link'));
    const id = isNormal ? 'production-link-self-check-result-normal' : 'production-link-self-check-result-abnormal';
    if (!isNormal) run.fail(formatProductionText({ id }));
    run.tell(id);
  },
});
