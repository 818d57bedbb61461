import { expect, test } from 'vitest';
import { DeviceReportTag } from '../../web/veskos/foundation/enums/reportTags';
import { openCanvasPage } from '../support/canvasPage';
import { type Press, timePresses } from './timePresses';

const DESK_TAGS: readonly number[] = [DeviceReportTag.deskKeyTag, DeviceReportTag.tBarPositionTag];

test('presses at the desk', async () => {
  const { simulator, untilSwitchable } = await openCanvasPage();
  const { desk, sockets } = simulator;
  desk.connect();
  await expect.poll(() => desk.readLitKeys('screens'), { timeout: 30_000 }).toHaveProperty('Main');

  let leftAtMs = 0;
  const { broadcast } = sockets;
  sockets.broadcast = (report) => {
    if (DESK_TAGS.includes(report.tag)) leftAtMs ||= performance.timeOrigin + performance.now();
    broadcast.call(sockets, report);
  };
  const use = (act: () => void, end?: Press['end']): Press => ({
    async begin() {
      leftAtMs = 0;
      act();
    },
    readTime: async () => leftAtMs,
    end,
  });
  const key = (label: string) => use(() => desk.press('functions', label));
  const presses = {
    FREEZE: key('FREEZE'),
    CUT: key('CUT'),
    TAKE: key('TAKE'),
    MATCH: key('MATCH PGM'),
    'a preset': use(() => desk.press('presets', 1)),
    'the T-bar': use(
      () => desk.moveTbar(30),
      async () => desk.moveTbar(0),
    ),
  };
  await timePresses('desk key', simulator, presses, untilSwitchable);
});
