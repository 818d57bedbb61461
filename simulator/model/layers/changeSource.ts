/*
 * Gives a layer another source, after checking that the source can be used and does not clash with
 * the layer's cut and fill. The check comes before the first write, so a refused source leaves the
 * layer as it was. OSD layers need a further step, which turns the source into the text or picture
 * they show.
 */
import { LayerTypeBit } from '../../../web/veskos/foundation/enums/deviceData';
import { OsdType } from '../../../web/veskos/foundation/enums/layer';
import { ReplyCode } from '../../../web/veskos/foundation/enums/replyCodes';
import { LayerSourceType } from '../../../web/veskos/foundation/enums/source';
import type { LayerRecord, LayerSource, SourceReference } from '../../../web/veskos/foundation/types/layer';
import { refuse } from '../Refusal';
import type { DeviceState } from '../state';
import { mayBeKeyed } from '../system/keyingConflicts';
import { requireSource, setLayerSource } from './layerSources';
import { makeTextOsd } from './osdTemplates';
import type { LayerHost } from './sections';

export interface AskedSource {
  general: SourceReference;
  colorInfo?: LayerSource['colorInfo'];
}

/** Shows a source that the operator has chosen, or refuses it as a device would. */
export function changeSource(device: DeviceState, layer: LayerRecord, { general, colorInfo }: AskedSource): void {
  requireFittingSource(device, layer, general);
  setLayerSource(device, layer, general);
  if (colorInfo) layer.source.colorInfo = { ...colorInfo };
  if (layer.layerIdObj.type === LayerTypeBit.osd) showInOsd(device, layer, general);
}

export function requireFittingSource(device: DeviceState, layer: LayerRecord, source: SourceReference): void {
  requireSource(device, source);
  // Only a layer with cut and fill on can clash, so the keying of the source does not matter for
  // others.
  if (layer.cutFill.enable && mayBeKeyed(device, source)) {
    refuse('the keying of the source conflicts with cut and fill', ReplyCode.sourceAgainstCutFill);
  }
}

/** Shows a text or a picture in an OSD layer. Both are kept, so that a change between them loses neither. */
export function showInOsd(device: LayerHost, layer: LayerRecord, { sourceId, sourceType }: SourceReference): void {
  const { osdInfo = {}, preset } = layer.osd ?? {};
  if (sourceType === LayerSourceType.pictureOSD) {
    // A source id of 0 stands for no picture. The entry is then cleared, but the OSD still changes
    // to the picture type, and its text stays.
    const picture = sourceId ? { pictureId: sourceId, position: { ...layer.window } } : undefined;
    layer.osd = { osdType: OsdType.PICTURE, osdInfo: { ...osdInfo, picture }, preset };
  } else if (sourceId || !osdInfo.text) {
    // Reached with a text id, or when no text is stored yet. The new text is laid over the kept
    // contents, so a stored picture stays unless the new contents bring one.
    const osd = makeTextOsd(device, layer, sourceId);
    layer.osd = { ...osd, osdInfo: { ...osdInfo, ...osd.osdInfo } };
  } else {
    // Id 0 with a text in store only turns the type back to text, and the earlier text shows
    // again.
    layer.osd = { osdType: OsdType.TEXT, osdInfo, preset };
  }
}
