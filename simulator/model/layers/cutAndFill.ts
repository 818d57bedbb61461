import { LayerTypeBit } from '../../../web/veskos/foundation/enums/deviceData';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import type { LayerCutFill, LayerRecord } from '../../../web/veskos/foundation/types/layer';
import { refuse } from '../Refusal';
import { snapshot } from '../transact';
import { findCutLayer, getLayer, getScreenOfLayer, isCutLayer, isStacked } from './findLayers';
import { CUT_NUMBER_OFFSET } from './layerIds';
import { setLayerWindow } from './layerWindows';
import { makeLayer } from './makeLayer';
import type { LayerHost } from './sections';

/**
 * Changes a pair through either of its layers, and gives them as fill and cut. The cut layer is made when the pair is
 * first switched on, and shows nothing yet. It outlasts a switching off, so that its source and place are still there
 * the next time.
 */
export function changeCutFill(device: LayerHost, layer: LayerRecord, change: Partial<LayerCutFill>): LayerRecord[] {
  const fill = isCutLayer(layer) ? getLayer(device, layer.fillId) : layer;
  if (!isStacked(fill)) refuse(`layer ${layer.layerId} cannot be a fill layer`);
  const cut = findCutLayer(device, fill) ?? (change.enable ? addCutLayer(device, fill) : undefined);
  if (!cut) return change.enable === OnOff.off ? [fill] : refuse(`layer ${layer.layerId} has no cut layer`);

  const pair = [fill, cut];
  for (const { cutFill } of pair) Object.assign(cutFill, snapshot(change));
  cut.enable = cut.cutFill.enable;
  setLayerWindow(device, fill, fill.window);
  return pair;
}

function addCutLayer(device: LayerHost, fill: LayerRecord): LayerRecord {
  const { id, sceneType } = fill.layerIdObj;
  const cut = makeLayer(getScreenOfLayer(device, fill), sceneType, CUT_NUMBER_OFFSET + id, LayerTypeBit.cut);
  Object.assign(cut, {
    serial: fill.serial,
    zorder: fill.zorder,
    fillId: fill.layerId,
    cutFill: snapshot(fill.cutFill),
  });
  cut.general.name = `${fill.general.name} cut`;
  fill.cutId = cut.layerId;
  device.layerList.push(cut);
  return cut;
}
