import { describeRefusal } from '../../../api/changes/tellRefusal';
import { isSuccess } from '../../../api/client/serviceReply';
import { postNodeLinkioTest } from '../../../api/endpoints/productionTests';
import { getSfpModuleKind } from '../../../device/cards/sfpModuleKind';
import { SfpModuleKind } from '../../../foundation/enums/cards';
import type { MessageId } from '../../../foundation/messages/lookup';
import { readDeviceBaseInfo } from '../../../foundation/stores/readDeviceSections';
import { productionTest } from '../runner/productionTest';
import { formatProductionText } from '../runner/productionText';
import { followDevice } from './followDevice';
import { hasLinkPorts } from './portTests';
import { clearScreens } from './quickConfig';

/** The status of a LINK port whose cable leads to a working one. */
const LINKED = 1;

/** How the ports are cabled, one step after the other. */
const getWirings = (sn: string): readonly MessageId[] =>
  getSfpModuleKind(sn) === SfpModuleKind.pluggableQSFP
    ? ['production-link-io-start-qsfp']
    : ['production-link-io-start-cxp1', 'production-link-io-start-cxp2'];

/**
 * The test of the LINK ports with pictures. The device lays out the layers of this test itself. They show what comes in
 * through the ports.
 */
export const linkIoTest = productionTest<never>({
  key: 'linkIo',
  titleId: 'production-menu-linkio',
  stepIds: [],
  startId: 'production-link-io-start',
  passId: 'production-link-io-test-pass',
  failId: 'production-link-io-test-fail',
  buttonId: 'production-one-click-config',
  promptId: 'production-complete-enter-test',
  judge: 'operator',
  waitsForOperator: true,
  isOffered: hasLinkPorts,
  cables: 4,
  async run(run) {
    const { sn, log, note, tell, fail, until, untilNext } = run;
    log('production-link-config-start');
    tell('production-link-io-configuring');
    await clearScreens(run);
    const reply = await postNodeLinkioTest({ sn });
    if (!isSuccess(reply)) {
      note(describeRefusal(reply));
      fail(formatProductionText({ id: 'production-link-config-error' }));
    }
    log('production-link-config-complete');
    const wirings = getWirings(sn);
    for (const [at, wiring] of wirings.entries()) {
      tell(wiring);
      if (at < wirings.length - 1) await untilNext();
    }
    // What the operator judges comes in through these cables.
    const isLinked = () => readDeviceBaseInfo(sn)?.linkIOStatus?.includes(LINKED) === true;
    await until(followDevice(sn), isLinked);
  },
});
