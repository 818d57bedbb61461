/*
 * Answers the test bench of the production: factory, display and link tests, the time code, and
 * the checks of cards and network ports. The tests themselves live in the bench modules, and a
 * body that is no record reaches the first two as an empty one. The network test spans two
 * requests: one keeps its settings, the other recalls them and adds the present link states of the
 * ports.
 */
import { isRecord } from '../../../web/common/isRecord';
import type { PRODUCTION_TEST_ENDPOINTS } from '../../../web/veskos/api/contract/nodes/productionTests';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import { judgeCards, runFactoryTest, runLcdTest } from '../bench/factoryTests';
import { layOutLinkIo } from '../bench/linkIoTest';
import type { Handlers } from '../handler';
import { keep, recall } from '../keptSettings';
import { getCard } from './lookups';

/**
 * 40 ms a frame make 25 frames a second, numbered 0 to 24.
 */
const FRAME_MS = 40;

export const productionTestHandlers: Handlers<typeof PRODUCTION_TEST_ENDPOINTS> = {
  'POST node/factory-test': ({ device, body }) => runFactoryTest(device, isRecord(body) ? body : {}),
  'POST node/lcd-test': ({ device, body }) => runLcdTest(device, isRecord(body) ? body : {}),
  'POST node/linkio-test': (step) => layOutLinkIo(step, step.device),

  // The incoming time code is the time of day. Without a source its last digits stay zero.
  'GET node/ltc'({ machine, device }) {
    if (!device.bench.cables.includes('timecode')) return { time: '00:00:00:00' };
    const now = new Date(machine.now());
    // For example, 80 ms give frame `02` and 999 ms give `24`.
    const frame = String(Math.floor(now.getUTCMilliseconds() / FRAME_MS)).padStart(2, '0');
    // Cuts `hh:mm:ss` out of the ISO text, which is in UTC like the milliseconds above.
    return { time: `${now.toISOString().slice(11, 19)}:${frame}` };
  },

  'GET node/subcard/version-match'({ device, query }) {
    // A card without a version of its own takes that of the device, and therefore matches.
    const { version = device.baseInfo.version } = getCard(device, query);
    return { match: version === device.baseInfo.version ? OnOff.on : OnOff.off };
  },

  'GET node/toolingtest/mode': ({ device }) => ({ ...device.baseInfo.mode }),
  'GET node/toolingtest/capacity-mode': ({ device }) => ({ ...device.baseInfo.senderCapacityInfo }),
  'GET node/toolingtest/net/data': (step) => ({
    ...recall('networkTest', {})(step),
    ports: step.device.netPortList.map(({ netportIndex, linkState }) => ({
      port: netportIndex + 1,
      linkState,
      errorCodeCount: 0,
      sourceDropCount: 0,
    })),
  }),
  'POST node/toolingtest/net/operate'(step) {
    // Kept under the name that `GET node/toolingtest/net/data` recalls. The answer itself is the
    // verdict on the cards.
    keep('networkTest')(step);
    return judgeCards(step.device);
  },
};
