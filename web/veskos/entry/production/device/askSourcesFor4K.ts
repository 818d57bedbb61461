import { describeRefusal } from '../../../api/changes/tellRefusal';
import { postInterfaceThumbtimingCheck, putInterfacePresetThumbTiming } from '../../../api/endpoints/interfaceTiming';
import { InterfaceType } from '../../../foundation/enums/interface';
import { TimingCheckState } from '../../../foundation/enums/timing';
import type { TestRun } from '../runner/productionTest';
import { formatProductionText } from '../runner/productionText';
import { THUMB_TIMING_4K } from './interfaceTools';
import { listWorkingInputs } from './testedConnectors';

/** The connectors through which a source is told which size is wanted. Other kinds of cable cannot do that. */
const ASKING_TYPES = [InterfaceType.HDMI_2_0, InterfaceType.HDMI_2_1, InterfaceType.DP_1_2, InterfaceType.DP_1_4];

/** Has the sources of a device send 4K, wherever the connector can carry that with the colours that it has. */
export async function askSourcesFor4K({ sn, log, need, change, fail }: TestRun): Promise<void> {
  log('production-set-input-resolution-start');
  const asked = listWorkingInputs(sn).filter(
    ({ type, disabledAttribute }) => ASKING_TYPES.includes(type) && !disabledAttribute,
  );
  const wishes = asked.map(({ interfaceId, colorSpace, colorDepth }) => ({
    interfaceId,
    tagName: 'frame',
    thumbTiming: THUMB_TIMING_4K,
    colorSpace: colorSpace.actual,
    colorDepth: colorDepth.actual,
  }));
  const estimates = wishes.length > 0 ? await need(postInterfaceThumbtimingCheck(wishes, { sn })) : [];
  const body = estimates
    .filter((one) => one.state === TimingCheckState.standard && one.currentBandwidth <= one.maxBandwidth)
    .map(({ interfaceId }) => ({ interfaceId, presetThumbTiming: THUMB_TIMING_4K }));
  const send = () => putInterfacePresetThumbTiming(body, { sn });
  const failure = body.length > 0 ? await change(send) : undefined;
  if (failure) {
    log('production-set-input-resolution-error', { message: describeRefusal(failure) });
    fail(formatProductionText({ id: 'production-set-input-resolution-failed' }));
  }
  log('production-set-input-resolution-success');
}
