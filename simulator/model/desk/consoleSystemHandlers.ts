/*
 * Answers the requests about the console itself: its description, files, lights, clock, network,
 * multiviewer and hardware tests. The handlers read and change one shared state, and times are
 * taken from the machine's clock. What does not exist is turned down through `refuse`, which has
 * to break off the handler, since the code after it counts on the check. A change of the network
 * is also reported, with the same data as the reply.
 */
import type { CONSOLE_SYSTEM_ENDPOINTS } from '../../../web/veskos/api/contract/desk/consoleSystem';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import { isReportedTest, readConsoleTest } from '../bench/consoleReadings';
import { listMvrSources } from '../bench/multiviewer';
import { commandConsoleTest } from '../bench/runConsoleTests';
import type { Handlers } from '../handler';
import { refuse } from '../Refusal';
import { applyEthernet } from './consoleNetwork';
import { describeConsole } from './describeConsole';
import { toConsolePath, toDiskPath } from './diskPath';

/**
 * How long the console stays away after a power request, in milliseconds.
 */
export const CONSOLE_RESTART_MS = 10_000;

export const consoleSystemHandlers: Handlers<typeof CONSOLE_SYSTEM_ENDPOINTS> = {
  'GET vexhub/feature-description': ({ state }) => describeConsole(state),
  'GET vexhub/video-station/system/config-file': ({ state }) => describeConsole(state),
  'GET custom': ({ device }) => device.neutral,

  'GET vexhub/video-station/file/list': ({ query, machine }) =>
    machine.disk.list(toDiskPath(query.dirPath)).map(({ path, isFolder, size, modifiedAtMs }) => ({
      filePath: toConsolePath(path),
      isDir: isFolder,
      size,
      updateTime: Math.round(modifiedAtMs),
    })),

  'GET vexhub/video-station/peripheral/light': ({ state }) => state.lights,

  'PUT vexhub/video-station/peripheral/light'({ state, body }) {
    for (const { lightType, index, mode, onOff, brightness, color } of body) {
      // Type and index together identify a light. Neither is among the fields copied below, so a
      // request can change how a light shines but not which light it is.
      const light = state.lights.find((other) => other.lightType === lightType && other.index === index);
      Object.assign(light ?? refuse(`no light ${index} of type ${lightType}`), { mode, onOff, brightness, color });
    }
  },

  'GET vexhub/video-station/system/key-skin': ({ state }) => state.consoleSystem.keySkinId,

  'PUT vexhub/video-station/system/key-skin'({ state, body }) {
    state.consoleSystem.keySkinId = body.id;
  },

  'PUT vexhub/video-station/key-mode'({ state, body }) {
    state.consoleSystem.keyMode = body.mode;
  },

  'GET vexhub/video-station/system/datetime'({ state, machine }) {
    // The clock is stored as its distance from the machine's clock, so it runs on without a timer.
    // Set 5000 ms ahead, it reads 6000 ms past the moment of setting one second later.
    const { offsetMs, timeZone, ntp } = state.consoleSystem.clock;
    return { timestamp: machine.now() + offsetMs, timeZone, ntp };
  },

  'PUT vexhub/video-station/system/datetime'({ state, machine, body }) {
    const { clock } = state.consoleSystem;
    clock.timeZone = body.timeZone ?? clock.timeZone;
    clock.ntp = body.ntp ?? clock.ntp;
    // This looks at the merged setting, so a request without `ntp` follows the stored one. While
    // NTP is on, a timestamp in the request is ignored and the offset falls to 0; with neither,
    // the offset stays as it was.
    if (clock.ntp.enable) clock.offsetMs = 0;
    else if (body.timestamp !== undefined) clock.offsetMs = body.timestamp - machine.now();
  },

  'GET vexhub/video-station/system/ethernet': ({ state }) => ({ ethernet: state.consoleSystem.ethernet }),

  'PUT vexhub/video-station/system/ethernet'({ state, body, report }) {
    // The addresses are checked and completed before anything is stored. If a port asks for a
    // taken address, the old settings stay and no report goes out.
    const ethernet = applyEthernet(state, body.ethernet);
    state.consoleSystem.ethernet = ethernet;
    report(null, DeviceReportTag.consoleNetworkTag, { ethernet });
    return { ethernet };
  },

  'PUT vexhub/video-station/system/service'({ state, body }) {
    state.consoleSystem.services[body.index] = body.action;
  },

  /** This changes nothing, because the computer only plays the console. */
  'PUT vexhub/video-station/system/power'({ state, machine }) {
    // The mode in the body plays no part. A further request during the absence sets the end anew,
    // counted from that moment.
    state.consoleSystem.awayUntilMs = machine.now() + CONSOLE_RESTART_MS;
  },

  'GET vexhub/video-station/system/mvr-active-state': ({ state: { consoleBench } }) => ({
    ...listMvrSources(consoleBench).find(({ isShown }) => isShown === OnOff.on),
  }),
  'GET vexhub/video-station/system/mvr-state-list': ({ state }) => ({ list: listMvrSources(state.consoleBench) }),

  'PUT vexhub/video-station/system/mvr-src-switch'({ state: { consoleBench }, body }) {
    // Checked before storing, so that the shown source is one that the list really contains.
    if (!listMvrSources(consoleBench).some(({ index }) => index === body.index)) refuse(`no picture ${body.index}`);
    consoleBench.shownSource = body.index;
  },

  'PUT vexhub/video-station/agingtest/notify': (step) => commandConsoleTest(step, step.body),

  'GET vexhub/video-station/agingtest/result'(step) {
    const { operationType } = step.query;
    // Two cases end in the same refusal: a test whose results are not reported, and one that has
    // no reading at present. The first check must come first, because it narrows the type that
    // `readConsoleTest` accepts.
    const reading = isReportedTest(operationType) && readConsoleTest(step, operationType);
    return reading || refuse(`test ${operationType} does not run`);
  },
};
