import { putLayersScaleMode } from '../../api/endpoints/layers';
import { isScaleModeSupported } from '../../device/capabilities/placementFeatures';
import type { LayerScaleMode } from '../../foundation/enums/layer';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import { EDIT_TIMEOUT_MS } from '../actions/editRequests';
import { layerField } from '../attributes/layerField';
import type { EditorLayer } from '../editorTypes';

const setScale = layerField('scale', {
  send(sn, edits) {
    const body = edits.map(({ id, value: { mode } }) => ({ layerId: id, mode }));
    const seq = tagSequence.next(DeviceReportTag.layerScaleModeTag);
    return putLayersScaleMode(body, seq, { sn, timeoutMs: EDIT_TIMEOUT_MS });
  },
});

export const supportsScaleMode = ({ sn, layerIdObj }: EditorLayer, mode: LayerScaleMode) =>
  isScaleModeSupported(readDeviceXml(sn), layerIdObj.type, mode);

/** Sets the scale mode of those layers that support it. By a scale mode the device places a layer itself. */
export const setLayersScaleMode = (layers: readonly EditorLayer[], mode: LayerScaleMode) =>
  setScale(
    layers.filter((layer) => supportsScaleMode(layer, mode)),
    () => ({ mode }),
  );
