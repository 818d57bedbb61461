import { VpuBorrowMode } from '../../../foundation/enums/cards';
import { OnOff } from '../../../foundation/enums/screen';
import { readDeviceInterfaceList, readDeviceVpu } from '../../../foundation/stores/readDeviceSections';
import type { AssessableOutput, AssessableScreen } from '../caches/screenCache';
import type { KeyframeAssessRequest } from './keyframeCandidates';
import { type KeyframeAssessOutcome, runKeyframeAssess } from './runKeyframeAssess';
import { getOutputInterfaceId } from './travellingLayers';

/** Finds the layers that travel from their place on air during a switch. A card that borrows resources lets none. */
export function assessKeyframe(request: KeyframeAssessRequest): Promise<KeyframeAssessOutcome> {
  const { sn } = request;
  const relations = readDeviceVpu(sn)?.relations ?? [];
  const vpuSlots = new Set(relations.filter(({ mode }) => mode === VpuBorrowMode.borrowIn).map((one) => one.slotId));
  const slots = new Map(
    readDeviceInterfaceList(sn).map(({ interfaceId, interfaceIdObj }) => [interfaceId, interfaceIdObj.slotId]),
  );
  const findSlot = (output: AssessableOutput) =>
    !output.sn || output.sn === sn ? slots.get(getOutputInterfaceId(output) ?? -1) : undefined;
  const isScreenVPUEnabled = ({ mosaic }: AssessableScreen) =>
    (mosaic?.outputs ?? []).some((output) => vpuSlots.has(findSlot(output) ?? -1));
  // A layer takes the resources of a card only once, and only for what its outputs show. Devices do not name the card
  // of an output, and their crop always holds.
  const describeOutput = (output: AssessableOutput) => ({
    slotId: findSlot(output),
    ...output,
    crop: output.crop && { enable: OnOff.on, ...output.crop },
  });
  const screenList = request.screenList.map(({ mosaic, ...screen }) => ({
    ...screen,
    mosaic: { ...mosaic, outputs: mosaic?.outputs?.map(describeOutput) },
  }));
  return runKeyframeAssess({ ...request, screenList, isScreenVPUEnabled });
}
