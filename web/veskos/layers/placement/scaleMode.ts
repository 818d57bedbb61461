/*
 * Changes the scale modes of layers through one shared setting, which has the change assessed and
 * sends it to the device. Both ways to make an edit end in that setting, but only the one with a
 * single mode for all first drops the layers that don't support it. A caller that picks a mode per
 * layer must check the support itself. Nothing is sent until the returned edit is run.
 */
import { putLayersScaleMode } from '../../api/endpoints/layers';
import { putSystemAuxiliaryAssessLayersScaleMode } from '../../api/endpoints/system';
import { isScaleModeSupported } from '../../device/capabilities/placementFeatures';
import type { LayerScaleMode } from '../../foundation/enums/layer';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import { EDIT_TIMEOUT_MS } from '../actions/editRequests';
import { checksResources } from '../assess/checkChangedLayers';
import { type LayerEntry, layerSetting } from '../attributes/layerSetting';
import type { EditorLayer } from '../editorTypes';

/**
 * The entries carry no serial number into the body, so one request can hold the layers of one
 * device only.
 */
const toBody = (entries: readonly LayerEntry<'scale'>[]) =>
  entries.map(({ layerId, scale: { mode } }) => ({ layerId, mode }));

const scaleSetting = layerSetting('scale', {
  tag: DeviceReportTag.layerScaleModeTag,
  check: checksResources('scale', {
    logContext: 'layer-scale',
    // The assessment gets the same body as the request that makes the change, so both speak of the
    // same layers and modes.
    askService: (entries, { sn }) =>
      putSystemAuxiliaryAssessLayersScaleMode(toBody(entries), { sn, timeoutMs: EDIT_TIMEOUT_MS }),
  }),
  send: (entries, device) => putLayersScaleMode(toBody(entries), { ...device, timeoutMs: EDIT_TIMEOUT_MS }),
});

/**
 * The answer depends on the device and the type of the layer, not on its window or present mode.
 */
export const supportsScaleMode = ({ sn, layerIdObj }: EditorLayer, mode: LayerScaleMode) =>
  isScaleModeSupported(readDeviceXml(sn), layerIdObj.type, mode);

/** Makes the edit that gives each layer of one device a mode of its own. */
export const changeScaleModes = (layers: readonly EditorLayer[], modeOf: (layer: EditorLayer) => LayerScaleMode) =>
  scaleSetting.toEdit(layers, (_scale, layer) => ({ mode: modeOf(layer) }));

/** Makes the edit that gives this mode to those layers of one device that support it. */
export const setLayersScaleMode = (layers: readonly EditorLayer[], mode: LayerScaleMode) =>
  changeScaleModes(
    layers.filter((layer) => supportsScaleMode(layer, mode)),
    () => mode,
  );
