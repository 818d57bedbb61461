import { deviceManager } from '../../device/core/DeviceManager';
import { VpuBorrowMode } from '../../foundation/enums/cards';
import { OnOff } from '../../foundation/enums/screen';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { LiveBkgItem } from '../../foundation/types/source';
import type { AssessRequest, AssessResult } from './assessResult';
import type { AssessableOutput, AssessableScreen } from './caches/screenCache';
import { AssessDeviceContextService } from './context/AssessDeviceContextService';
import { readCardName, readDeviceSignature, readLedCanvases } from './context/pageProviders';
import type { PluginCacheParamReport, SceneLayerCacheSyncRequest } from './context/sceneLayerCache';
import type { ScreenResourceDisplayRequest } from './context/screenResourceDisplay';
import type { KeyframeAssessRequest } from './keyFrames/keyframeCandidates';
import { type KeyframeAssessOutcome, runKeyframeAssess } from './keyFrames/runKeyframeAssess';
import { getOutputInterfaceId } from './keyFrames/travellingLayers';
import { LayerAssessGuard } from './LayerAssessGuard';
import { AssessPluginRegistry } from './plugin/AssessPluginRegistry';

/**
 * The one way to the assessment plug-ins of the devices. All answers come at once, without a request, so a drag can ask
 * at every step. Before anything else test the `code` of an answer: with any code but 0 ask the device service, because
 * the plug-in is missing, still loading or failing, and its `state` then reads "pass" all the same.
 *
 * - A change of layers: `assessLayer` with the changed layers as they would be. It judges them among the others. New
 *   layers have no id, and neither have copies: with the id of its original, a copy would be judged as a move. Edits ask
 *   by way of `assessChange`, which knows when to ask the device service instead.
 * - The preset of a load: `syncSceneLayerCache`, and `restoreLayerCache` when the load has ended, well or badly.
 * - A take, or a load to the programme with key frames: `assessKeyframe` for each device.
 * - The start of a device's plug-in, and the screens of the editor: `followAssessPlugins` sees to both.
 * - The figures of the cards: `getScreenResourceDisplayData`.
 */
export class LayerAssessRuntime {
  private static instance?: LayerAssessRuntime;

  static getInstance(): LayerAssessRuntime {
    LayerAssessRuntime.instance ??= new LayerAssessRuntime();
    return LayerAssessRuntime.instance;
  }

  readonly runtime = new AssessDeviceContextService(deviceManager, AssessPluginRegistry.getInstance());
  readonly layer = new LayerAssessGuard(this.runtime);

  constructor() {
    this.runtime.setXmlConsumeReader((sn) => deviceManager.getDeviceStoreByKey(sn, DeviceStoreKey.xml));
    this.runtime.setLedScreenDataProvider(readLedCanvases);
    this.runtime.setDeviceContextSignatureProvider(readDeviceSignature);
    this.runtime.setSubcardSilkNameProvider(readCardName);
    this.runtime.setIncludePVWSceneLayersInAssess(true);
  }

  assessLayer(request: AssessRequest): AssessResult {
    return this.layer.assess(request);
  }

  /** Finds the layers that travel from their place on air during a switch. A card that borrows resources lets none. */
  assessKeyframe(request: KeyframeAssessRequest): KeyframeAssessOutcome {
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
    return runKeyframeAssess({
      ...request,
      screenList,
      assessLayer: request.assessLayer ?? ((layers) => this.assessLayer(layers)),
      isScreenVPUEnabled: request.isScreenVPUEnabled ?? isScreenVPUEnabled,
    });
  }

  syncSceneLayerCache = (request: SceneLayerCacheSyncRequest) => this.runtime.syncSceneLayerCache(request);
  restoreLayerCache = (sn: string) => this.runtime.restoreLayerCache(sn);
  syncLiveBkgCache = (sn: string, sources: readonly LiveBkgItem[]) => this.runtime.syncLiveBkgCache(sn, sources);
  syncScreenCache = (sn: string, screens: readonly AssessableScreen[], source?: string) =>
    this.runtime.syncScreenCache(sn, screens, source);
  getPluginCacheParam = (sn: string): PluginCacheParamReport => this.runtime.getPluginCacheParam(sn);
  getScreenResourceDisplayData = (request: ScreenResourceDisplayRequest) =>
    this.runtime.getScreenResourceDisplayData(request);
  getPluginScreenResourceData = (request: ScreenResourceDisplayRequest) =>
    this.runtime.getPluginScreenResourceData(request);

  registerDevice = (sn: string) => this.runtime.registerDevice(sn);
  unregisterDevice = (sn: string) => this.runtime.unregisterDevice(sn);
  clearDevices = () => this.runtime.clearDevices();
  markPluginReady = (sn: string) => this.runtime.markPluginReady(sn);
  markPluginFailed = (sn: string, error: unknown) => this.runtime.markPluginFailed(sn, error);
  initAssessParam = (sn: string) => this.runtime.initAssessParam(sn);
}
