import type { KitIconName } from '../../../kit/controls/iconFont';
import type { Option, Unit } from '../../../kit/form/section';
import { putLayersBorder } from '../../api/endpoints/layers';
import { findLayer } from '../../device/layerRules/layerLookup';
import { describeLayer, section } from '../../device/settings/section';
import { listBorderTypes } from '../../foundation/enums/borderTypes';
import { LayerBorderType } from '../../foundation/enums/layer';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import type { MessageId } from '../../foundation/messages/lookup';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import { LayerBorderAttrKey } from '../../sync/binding/attributeKeys';
import { hasAssessPlugin } from '../assess/assessDeviceLayers';
import { assessLayerBorderChange } from '../assess/attributeAssessments';
import { passesVerdict } from '../assess/passesAssessment';
import type { EditorLayer } from '../editorTypes';
import { useEditorStore } from '../layerEditorStore';
import { findFixedMode } from '../lookups/fixedLayers';
import { findScreenOfLayer } from '../placement/placeLayers';
import { type LayerEntry, layerSetting } from './layerSetting';

const LOOKS: Readonly<Record<LayerBorderType, readonly [label: MessageId, icon: KitIconName]>> = {
  [LayerBorderType.HARD_INNER]: ['border-hard-in', 'icon-border-hard-in'],
  [LayerBorderType.HARD_OUT]: ['border-hard-out', 'icon-border-hard-out'],
  [LayerBorderType.HARD_INNER_OUT]: ['border-hard-out', 'icon-border-hard-out'],
  [LayerBorderType.SOFT]: ['border-soft', 'icon-border-soft'],
  [LayerBorderType.HALO]: ['border-halo', 'icon-border-halo'],
  [LayerBorderType.HALO_IN]: ['border-halo-in', 'icon-border-halo-in'],
  [LayerBorderType.HALO_OUT]: ['border-halo-out', 'icon-border-halo-out'],
};

const SOFT_GREY = { R: 50, G: 50, B: 50 };

const listOptions = ({ sn }: EditorLayer): Option<MessageId>[] =>
  listBorderTypes(readDeviceBaseInfo(sn)?.modelId).map((value) => {
    const [labelId, icon] = LOOKS[value];
    return { value, labelId, icon };
  });

/** Widths are shown in the physical units of the screen, if it has them. */
function physicalWidth(side: 'width' | 'height'): Unit<EditorLayer> {
  const scaleOf = (layer: EditorLayer) => {
    const { enable, scale } = findScreenOfLayer(layer)?.physicalSize ?? {};
    return (enable && scale?.[side]) || 1;
  };
  return {
    // Rounded down, so that the greatest width that can be chosen is not beyond what the device allows.
    toShown: (pixels, layer) => Math.floor(Number((pixels * scaleOf(layer)).toFixed(6))),
    toStored: (shown, layer) => Math.round(shown / scaleOf(layer)),
    step: 1,
  };
}

/**
 * Asks whether a device can draw the borders that are switched on. Only its plug-in can say, for the service has no such
 * question. Without a plug-in the device refuses the change itself.
 */
async function checkNewBorders(sn: string, entries: LayerEntry<'border'>[]): Promise<boolean> {
  if (!hasAssessPlugin(sn)) return true;
  const layers = useEditorStore.getState().layerList.filter((layer) => layer.sn === sn);
  const isNew = ({ layerId, border }: LayerEntry<'border'>) =>
    border.enable === OnOff.on && findLayer(layers, { sn, layerId })?.border.enable === OnOff.off;
  const added = entries.filter(isNew);
  const [first] = layers.filter(({ layerId }) => layerId === added[0]?.layerId);
  if (!first) return true;
  const { isFailure, resourceStatus, output } = assessLayerBorderChange(added, layers);
  return isFailure || passesVerdict({ resourceStatus, output }, first);
}

/** The line around layers. */
export const borderSection = section({
  titleId: 'layer-attr-border',
  setting: layerSetting('border', {
    send: putLayersBorder,
    check: checkNewBorders,
    tag: DeviceReportTag.layerBorderTag,
    findObstacle: (layer) => findFixedMode(findScreenOfLayer(layer)),
  }),
  feature: (layer) => describeLayer(layer, 'Borders.Border'),
  switchPath: 'enable',
  fields: [
    { kind: 'buttons', path: 'type', labelId: 'device-attribute-type', options: listOptions },
    {
      ...{ kind: 'slider', path: 'size.hWidth', labelId: 'edit-layer-attr-layer-width', feature: 'Size.HWidth' },
      range: (_, { window }) => ({ max: Math.floor(window.width / 2) }),
      unit: physicalWidth('width'),
      knob: { unique: LayerBorderAttrKey.borerWidth },
    },
    {
      ...{ kind: 'slider', path: 'size.vWidth', labelId: 'edit-layer-attr-layer-height', feature: 'Size.VWidth' },
      range: (_, { window }) => ({ max: Math.floor(window.height / 2) }),
      unit: physicalWidth('height'),
      knob: { unique: LayerBorderAttrKey.borerHeight },
    },
    {
      ...{ kind: 'colour', path: 'color', labelId: 'layer-attr-color-select' },
      standIn: ({ type }) => (type === LayerBorderType.SOFT ? SOFT_GREY : undefined),
      findObstacle: ({ type }) => (type === LayerBorderType.SOFT ? 'border-soft-color' : undefined),
    },
  ],
});
