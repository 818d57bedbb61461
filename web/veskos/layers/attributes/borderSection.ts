import type { KitIconName } from '../../../kit/controls/iconFont';
import type { Option } from '../../../kit/form/section';
import { putLayersBorder } from '../../api/endpoints/layers';
import { describeLayer, section } from '../../device/settings/section';
import { listBorderTypes } from '../../foundation/enums/borderTypes';
import { LayerBorderType } from '../../foundation/enums/layer';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import type { MessageId } from '../../foundation/messages/lookup';
import { readDeviceBaseInfo } from '../../foundation/stores/readDeviceSections';
import type { LayerBorder } from '../../foundation/types/layer';
import { LayerBorderAttrKey } from '../../sync/binding/attributeKeys';
import { checksResources, isSwitchedOn } from '../assess/checkChangedLayers';
import type { EditorLayer } from '../editorTypes';
import { findFixedMode } from '../lookups/fixedLayers';
import { findScreenOfLayer } from '../placement/placeLayers';
import { layerSetting } from './layerSetting';
import { physicalLength } from './physicalLength';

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
const WHITE = { R: 255, G: 255, B: 255 };

/** The width of a new border where the description gives none, in pixels. */
const FIRST_WIDTH = 4;

const listOptions = ({ sn }: EditorLayer): Option<MessageId>[] =>
  listBorderTypes(readDeviceBaseInfo(sn)?.modelId).map((value) => {
    const [labelId, icon] = LOOKS[value];
    return { value, labelId, icon };
  });

/**
 * Whether a knob changes the border of a layer. It only moves borders that are there, while the mouse gives one to
 * every selected layer.
 */
const moves = ({ enable }: LayerBorder) => Boolean(enable);

const describeBorder = (layer: EditorLayer) => describeLayer(layer, 'Borders.Border');

/** Gives a layer that has had no border so far that of the description. One without any width would not be seen. */
function beginBorder(border: LayerBorder, layer: EditorLayer): LayerBorder {
  const { size, color, type } = border;
  if (size.hWidth || size.vWidth) return border;
  const read = (name: string) => describeBorder(layer)?.number(`Size.${name}.Value`) || FIRST_WIDTH;
  const isColoured = Boolean(color.R || color.G || color.B);
  const types = listBorderTypes(readDeviceBaseInfo(layer.sn)?.modelId);
  return {
    ...border,
    type: types.includes(type) ? type : (types[0] ?? type),
    color: isColoured ? color : WHITE,
    size: { hWidth: read('HWidth'), vWidth: read('VWidth') },
  };
}

/** The section for the line around layers. */
export const borderSection = section({
  titleId: 'layer-attr-border',
  setting: layerSetting('border', {
    send: putLayersBorder,
    check: checksResources('border', { logContext: 'layer-border', isCostly: isSwitchedOn }),
    tag: DeviceReportTag.layerBorderTag,
    findObstacle: (layer) => findFixedMode(findScreenOfLayer(layer)),
  }),
  feature: describeBorder,
  switchPath: 'enable',
  completeSwitch: beginBorder,
  fields: [
    { kind: 'buttons', path: 'type', labelId: 'device-attribute-type', options: listOptions },
    {
      kind: 'slider',
      path: 'size.hWidth',
      labelId: 'edit-layer-attr-layer-width',
      feature: 'Size.HWidth',
      range: (_, { window }) => ({ max: Math.floor(window.width / 2) }),
      unit: physicalLength('width'),
      knob: { unique: LayerBorderAttrKey.borerWidth, moves },
    },
    {
      kind: 'slider',
      path: 'size.vWidth',
      labelId: 'edit-layer-attr-layer-height',
      feature: 'Size.VWidth',
      range: (_, { window }) => ({ max: Math.floor(window.height / 2) }),
      unit: physicalLength('height'),
      knob: { unique: LayerBorderAttrKey.borerHeight, moves },
    },
    {
      kind: 'colour',
      path: 'color',
      labelId: 'layer-attr-color-select',
      standIn: ({ type }) => (type === LayerBorderType.SOFT ? SOFT_GREY : undefined),
      findObstacle: ({ type }) => (type === LayerBorderType.SOFT ? 'border-soft-color' : undefined),
    },
  ],
});
