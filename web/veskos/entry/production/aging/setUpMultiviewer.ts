/*
 * Sets up the multiviewer so that it shows the program and the preview of one screen side by side.
 * It finds the multiviewer screen, clears its layers, sets its output timing and then creates a
 * window for each region. The work runs inside findFault, so a failure comes back as a text to
 * log, and the set-up that called it goes on. Within that work, each request passes through one
 * helper that tells success from refusal.
 */
import { readAnswer } from '../../../api/changes/confirmChange';
import { openReply } from '../../../api/changes/openReply';
import { describeRefusal } from '../../../api/changes/tellRefusal';
import { type AnyReply, isSuccess } from '../../../api/client/serviceReply';
import { postLayersClear, putLayersCreate } from '../../../api/endpoints/layers';
import { LayerTypeBit, RegionFlag } from '../../../foundation/enums/deviceData';
import { ScreenType } from '../../../foundation/enums/screen';
import { LayerSourceType } from '../../../foundation/enums/source';
import type { MessageId } from '../../../foundation/messages/lookup';
import { readDeviceScreenList } from '../../../foundation/stores/readDeviceSections';
import type { DeviceScreenInfo } from '../../../foundation/types/screen';
import { setScreenThumbTiming4K, THUMB_TIMING_4K } from '../device/interfaceTools';
import { findFault } from '../runner/findFault';
import type { TestRun } from '../runner/productionTest';
import { formatProductionText } from '../runner/productionText';
import { toSource } from './setUpLayers';

/** Shows both regions of a screen on the multiviewer. It is set up as far as that goes, and never stops the rest. */
export async function setUpMultiviewer(run: TestRun<never>, shown: DeviceScreenInfo | undefined): Promise<void> {
  run.log('production-mvr-config-start');
  let layersCreated = 0;
  const error = await findFault(run, async (part) => {
    // The count is carried out through the outer variable, because findFault gives back the fault
    // and not the result of the work.
    layersCreated = await setUp(part, shown);
  });
  if (error) {
    run.log('production-log12');
    run.log('production-mvr-config-failed-continue', { error });
    return;
  }
  run.log('production-mvr-config-success', { layersCreated });
  run.log('production-mvr-config-complete', { layersCreated });
}

async function setUp(run: TestRun<never>, shown: DeviceScreenInfo | undefined): Promise<number> {
  const { sn, log } = run;
  // Ends this part only. The text reaches setUpMultiviewer as the error that it logs.
  const giveUp = (id: MessageId) => run.fail(formatProductionText({ id }));
  /** Whether the device has done it. Nothing more is sent once the run has ended. */
  async function isDone(answer: Promise<AnyReply>, onRefusal: (message: string) => void): Promise<boolean> {
    // A refusal is passed to the caller's log and answered with false, so the caller decides
    // whether to give up or to go on.
    const reply = openReply(await answer);
    if (isSuccess(reply)) await run.need(reply);
    else onRefusal(describeRefusal(reply));
    return isSuccess(reply);
  }

  const multiviewer = readDeviceScreenList(sn).find(({ type }) => type === ScreenType.MVR);
  if (!multiviewer) return giveUp('production-mvr-screen-not-found');
  const { screenId, guid, general } = multiviewer;
  log('production-mvr-screen-found', { screenName: general.name });

  log('production-mvr-clear-layers-start');
  // Comes before the new windows are created, so that layers of an earlier set-up do not remain
  // beside them.
  const clearing = postLayersClear([{ screenGuid: guid, sceneType: RegionFlag.PGM }]);
  if (!(await isDone(clearing, (message) => log('production-mvr-clear-layers-error', { message })))) {
    giveUp('production-mvr-clear-failed');
  }
  log('production-mvr-clear-layers-success');

  log('production-mvr-set-resolution-start');
  // The promise is kept because it is awaited twice, once for success and once for its data. The
  // second await sends nothing new.
  const timing = setScreenThumbTiming4K(screenId, { sn });
  const isTaken = await isDone(timing, (message) => log('production-mvr-set-resolution-error', { message }));
  // The answer lists the outputs that have kept theirs.
  if (!isTaken || (await readAnswer(timing))?.length) giveUp('production-mvr-resolution-failed');
  log('production-mvr-set-resolution-success');

  // Each window takes half the width and half the height. A timing of 3840 by 2160 would give two
  // windows of 1920 by 1080, at x 0 and x 1920, both at the top.
  const [width, height] = [THUMB_TIMING_4K.width / 2, THUMB_TIMING_4K.height / 2];
  const windows = [
    { sceneType: 'PGM', sourceType: LayerSourceType.PGM, x: 0 },
    { sceneType: 'PVW', sourceType: LayerSourceType.PVW, x: width },
  ] as const;
  let created = 0;
  // Without a screen to show there are no windows to create, so the count stays 0 and the step
  // gives up below.
  for (const { sceneType, sourceType, x } of shown ? windows : []) {
    const entry = {
      sn,
      layerIdObj: { type: LayerTypeBit.mvr, sceneType: RegionFlag.PGM, attachScreenId: screenId },
      general: { name: '' },
      source: toSource({ sourceId: shown?.screenId ?? 0, sourceType }),
      window: { x, y: 0, width, height },
      keyPosition: null,
    };
    const isMade = await isDone(putLayersCreate([entry], { sn }), (message) => {
      log('production-mvr-layer-created-error', { sceneType, message });
      log('production-mvr-create-layers-error', { message });
    });
    // A refused window does not keep the other from being tried.
    if (!isMade) continue;
    created++;
    log('production-mvr-layer-created-success', { sceneType });
  }
  // One window is enough to count as a success; only two refusals, or no screen to show, end in
  // failure.
  if (created === 0) giveUp('production-mvr-no-layers-created');
  log('production-mvr-create-layers-complete', { created });
  return created;
}
