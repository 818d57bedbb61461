// The keys that copy, order and stretch the selected layers. Each device gets only its own layers, because ids repeat
// across devices.
import { getBoundingRect, isRectContained } from '../../../../common/geometry/rectangles';
import type { Rectangle } from '../../../../common/geometry/shapes';
import { isSuccess } from '../../../api/client/serviceReply';
import { isLayerRoamSupported } from '../../../device/capabilities/layerFeatures';
import {
  fitWindowIntoScreen,
  getLayerCoveredOutputsWindow,
  type LayerWindowEntry,
} from '../../../device/geometry/layerWindow';
import { getCanvasRect } from '../../../device/geometry/outputGeometry';
import { addCutCompanionWindows } from '../../../device/layerRules/cutCompanions';
import { buildMirroredLayers } from '../../../device/layerRules/layerCopies';
import { findLayer, hasLogoOrLockedLayer, isBackgroundLayer } from '../../../device/layerRules/layerLookup';
import { groupByDevice } from '../../../device/layerRules/layersByDevice';
import { isEmptyScreen } from '../../../device/screenRules/screenLookup';
import { getShownArea } from '../../../device/screenRules/screenOutputs';
import { LayerCommandCode as Code } from '../../../foundation/enums/commands';
import { AspectLock, LayerAspectRatio, LayerCopyType, type LayerZOrderType } from '../../../foundation/enums/layer';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import type { ScreenRecord } from '../../../foundation/types/screenRecord';
import type { DeskLayer } from '../../modelTypes';
import type { LayerCommand } from './LayerCommand';

type SomeLayers = [DeskLayer, ...DeskLayer[]];

/** Groups the selected layers by device, and finds their screen. A selection never spans two screens. */
function groupSelection(desk: LayerCommand): { screen: ScreenRecord | undefined; groups: SomeLayers[] } {
  const { selectedLayerData } = desk.model.getEditorModel();
  const groups = groupByDevice(selectedLayerData).map(([, layers]) => layers as SomeLayers);
  return { screen: desk.findScreen(selectedLayerData[0]?.layerIdObj.screenGuid), groups };
}

/**
 * Copies the selected layers to mirrored positions, within the part of the screen that their device shows. With a flip
 * their pictures are mirrored too.
 */
export async function layerCopy(desk: LayerCommand, flip: LayerCopyType): Promise<void> {
  const { screen, groups } = groupSelection(desk);
  if (!screen) return;
  const format = desk.formatMessage();
  const name = flip === LayerCopyType.horizontal ? 'mirror' : 'copy';

  await Promise.all(
    groups.map(async (layers) => {
      // Backgrounds are left out, because a region has only one.
      const copied = layers.filter((layer) => !isBackgroundLayer(layer));
      const { x: screenX, width: screenW } = getShownArea(layers[0].sn, screen);
      const body = addCutCompanionWindows(
        buildMirroredLayers({
          selectLayersModel: copied.toSorted((a, b) => a.zorder - b.zorder),
          namePrefix: format({ id: 'create-layer-name-prefix' }),
          picturePrefix: format({ id: 'picture-prefix' }),
          setFlipType: flip,
          screenX,
          screenW,
        }),
        desk.model.getEditorModel().layerList,
      );
      const [first] = layers;
      if (body.length === 0 || !(await desk.isAffordable('layerCopy', { params: body }, first))) return;
      desk.appLogger('info', `[perf][layer-${name}]: ${name} start ${JSON.stringify(body)}`);
      await desk.request('PUT layers/copy', { sn: first.sn, body, subject: first.general.name });
    }),
  );
}

export async function layerZOrder(desk: LayerCommand, para: LayerZOrderType): Promise<void> {
  const start = performance.now();
  const [layer, ...others] = desk.model.getEditorModel().selectedLayerData;
  if (!layer || others.length > 0) return desk.appLogger('info', '无选中图层');
  const { layerId, sn, layerIdObj, general } = layer;
  const screen = desk.findScreen(layerIdObj.screenGuid);
  if (!screen || isEmptyScreen(screen) || hasLogoOrLockedLayer([layer]) || isBackgroundLayer(layer)) return;
  const body = [{ layerId, sn, zorder: { type: 1 as const, para } }];
  const reply = await desk.request('PUT layers/zorder', { sn, body, subject: general.name });
  const durationMs = Math.round(performance.now() - start);
  desk.appLogger('info', `图层z序设置响应结果：${JSON.stringify(reply)},耗时${durationMs}`);
}

export const layerFullOutput = (desk: LayerCommand) => stretchLayers(desk, Code.layerFullOutput, genLayerWindowReq);

export const layerFullscreen = (desk: LayerCommand) => stretchLayers(desk, Code.layerFullscreen, genLayerScreenFullReq);

/** Gives the window that fills all outputs on which the layer lies. */
function genLayerWindowReq({ model }: LayerCommand, layer: DeskLayer, { mosaic }: ScreenRecord): Rectangle | undefined {
  const window = getLayerCoveredOutputsWindow(layer, mosaic.outputs)?.window;
  const description = model.deviceManager.getDeviceStoreByKey(layer.sn, DeviceStoreKey.xml);
  const mayStickOut = isLayerRoamSupported(description, layer.layerIdObj.type);
  return !window || mayStickOut || isRectContained(window, mosaic.window)
    ? window
    : fitWindowIntoScreen(mosaic.window, window);
}

/** Gives the window that fills the screen. An LED screen without a mosaic is as large as its canvases. */
const genLayerScreenFullReq = (_desk: LayerCommand, _layer: DeskLayer, { mosaic, canvasInfoList }: ScreenRecord) =>
  mosaic.window.width > 0 ? mosaic.window : getBoundingRect(canvasInfoList?.map(getCanvasRect));

async function stretchLayers(
  desk: LayerCommand,
  tag: Code.layerFullOutput | Code.layerFullscreen,
  place: (desk: LayerCommand, layer: DeskLayer, screen: ScreenRecord) => Rectangle | undefined,
): Promise<void> {
  const { screen, groups } = groupSelection(desk);
  if (!screen || hasLogoOrLockedLayer(groups.flat())) return;
  const { layerList } = desk.model.getEditorModel();
  const placed = groups.map((layers) => {
    const own = layers.flatMap((layer): LayerWindowEntry[] => {
      const window = place(desk, layer, screen);
      return window ? [{ layerId: layer.layerId, sn: layer.sn, window }] : [];
    });
    return { layers, own };
  });
  const movable = placed.filter(({ own }) => own.length > 0);
  if (groups.length > 0 && movable.length === 0) desk.refuse(desk.formatMessage()({ id: 'layer-tool-off-outputs' }));

  await Promise.all(
    movable.map(async ({ layers, own }) => {
      const entries = addCutCompanionWindows(own, layerList);
      desk.post(tag, { extra: entries });
      if (await reqLayerWindow(desk, own, entries, layers)) return;
      const old = entries.flatMap(({ layerId, sn }) => {
        const window = findLayer(layerList, { layerId, sn })?.window;
        return window ? [{ layerId, sn, window }] : [];
      });
      desk.post(tag, { extra: old });
    }),
  );
}

/** The device moves the cut layers itself, so they are only part of the resource check. */
async function reqLayerWindow(
  desk: LayerCommand,
  body: LayerWindowEntry[],
  withCutLayers: readonly LayerWindowEntry[],
  layers: SomeLayers,
): Promise<boolean> {
  const [{ sn, general }] = layers;
  if (!(await desk.isAffordable('layerWindow', { params: withCutLayers }, layers[0]))) return false;
  const reply = await desk.request('PUT layers/window', { sn, body, subject: general.name });
  if (!isSuccess(reply)) return false;
  const aspects = body.map(({ layerId }) => ({
    layerId,
    sn,
    aspectRatio: LayerAspectRatio.Custom,
    locked: findLayer(layers, { layerId, sn })?.aspectRatio.locked ?? AspectLock.unlock,
  }));
  await desk.request('PUT layers/aspect-ratio', { sn, body: aspects, subject: general.name });
  return true;
}
