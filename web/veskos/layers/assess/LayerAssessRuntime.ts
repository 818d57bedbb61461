import { deviceManager } from '../../device/core/DeviceManager';
import { VpuBorrowMode } from '../../foundation/enums/cards';
import { OnOff } from '../../foundation/enums/screen';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { AssessRequest } from './assessResult';
import type { AssessableOutput, AssessableScreen } from './caches/screenCache';
import { assessScene, runLayerAssess, type Scene } from './context/askPlugin';
import type { KeyframeAssessRequest } from './keyFrames/keyframeCandidates';
import { type KeyframeAssessOutcome, runKeyframeAssess } from './keyFrames/runKeyframeAssess';
import { getOutputInterfaceId } from './keyFrames/travellingLayers';

/**
 * The one way to the assessment plug-ins of the devices. They answer without a request, so a drag can ask at
 * every step. Before anything else test the `code` of an answer: with any code but 0 ask the device service, because
 * the plug-in is missing, still loading or failing, and its `state` then reads "pass" all the same.
 *
 * - A change of layers: `assessLayer` with the changed layers as they would be. It judges them among the others. New
 *   layers have no id, and neither have copies: with the id of its original, a copy would be judged as a move. Edits ask
 *   by way of `assessChange`, which knows when to ask the device service instead.
 * - The preset of a load: `syncSceneLayerCache`.
 * - A take, or a load to the programme with key frames: `assessKeyframe` for each device.
 * - The start and the end of a device's plug-in: `followAssessPlugins` sees to both.
 * - The figures of the cards: `readSlotResource`, beside this class.
 */
export class LayerAssessRuntime {
  private static instance?: LayerAssessRuntime;

  static getInstance(): LayerAssessRuntime {
    LayerAssessRuntime.instance ??= new LayerAssessRuntime();
    return LayerAssessRuntime.instance;
  }

  assessLayer = (request: AssessRequest) => runLayerAssess(request);
  syncSceneLayerCache = (scene: Scene) => assessScene(scene);

  /** Finds the layers that travel from their place on air during a switch. A card that borrows resources lets none. */
  assessKeyframe(request: KeyframeAssessRequest): Promise<KeyframeAssessOutcome> {
    const { sn } = request;
    const relations = deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.vpu)?.relations ?? [];
    const interfaces = deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.interfaceList) ?? [];
    const vpuSlots = new Set(relations.filter(({ mode }) => mode === VpuBorrowMode.borrowIn).map((one) => one.slotId));
    const slots = new Map(interfaces.map(({ interfaceId, interfaceIdObj }) => [interfaceId, interfaceIdObj.slotId]));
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
}
