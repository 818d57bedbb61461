import { DeviceType, DeviceWorkMode } from '../../foundation/enums/device';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { OnOff } from '../../foundation/enums/screen';
import { readDeviceBaseInfo, readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { EditorLayer } from '../editorTypes';

/** The elements of a description that stand for one section of the attributes each. */
const SECTION_ELEMENTS = {
  isSupportBorder: 'Borders',
  isSupportMask: 'Mask',
  isSupportShadow: 'Shadow',
  isSupportEffect: 'ImageQuality',
  isSupportCutAndFill: 'CutFill',
  isSupportCrop: 'Crop',
  isSupportCutout: 'CutoutGeneral',
  isSupportKeyFrame: 'KeyFrame',
  isSupportFlip: 'FlipType',
  isSupportName: 'General',
  isSupportThreeD: 'ThreeD',
} as const;

type SectionFlag = keyof typeof SECTION_ELEMENTS;

/** What the selected layers can have, as far as their devices say so. */
export interface LayerFeatureSupport extends Readonly<Record<SectionFlag, boolean>> {
  layerSerialNumberFeature: { support: boolean; editable: boolean };
  isSupportOsdImgOpacity: boolean;
}

const FLAGS = Object.keys(SECTION_ELEMENTS) as SectionFlag[];
const LIVE_SOURCE_FLAGS: readonly SectionFlag[] = ['isSupportCrop', 'isSupportThreeD'];

const describe = ({ sn, layerIdObj }: EditorLayer) => readDeviceXml(sn)?.layer(layerIdObj.type);
const readLayerFeatures = (sn: string) => readDeviceXml(sn)?.feature()?.child('Features.Layer');

function isSupported(flag: SectionFlag, layers: readonly EditorLayer[]): boolean {
  const element = SECTION_ELEMENTS[flag];
  const path = flag === 'isSupportName' ? 'General.Name' : element;
  return layers.every((layer) => {
    const multiple = layers.length > 1 ? readLayerFeatures(layer.sn)?.child('LayerMultiSelect') : undefined;
    const isForSeveral = !multiple?.number('Support') || Boolean(multiple.child(element)?.number('Support'));
    const isByPass = readDeviceBaseInfo(layer.sn)?.mode?.workMode === DeviceWorkMode.ByPass;
    return (
      Boolean(describe(layer)?.child(path)?.number('Support')) &&
      isForSeveral &&
      !(isByPass && LIVE_SOURCE_FLAGS.includes(flag))
    );
  });
}

/** Whether a layer can have a border. Some kinds of sources cannot. */
export const allowsBorder = (layer: EditorLayer, sourceType = layer.source.general.sourceType) =>
  describe(layer)
    ?.list('Borders.Border')
    .find((border) => border.number('Type') === sourceType)
    ?.number('Enable.Support') !== OnOff.off;

/**
 * Says whether layers have a number, and whether the operator can change it. A device may have numbers of two kinds.
 * Only the kind that is shown counts, as a change of the other would not be seen.
 */
function readNumbering(sn: string) {
  const feature = readLayerFeatures(sn);
  const shown = ['LayerId', 'Serial'].find((name) => feature?.number(`${name}.Support`));
  return { support: shown !== undefined, editable: Boolean(shown && feature?.number(`${shown}.Editable`)) };
}

/** Says which sections the selected layers have. A section is there when all of them support it. */
export function getLayerAttrSupport(layers: readonly EditorLayer[]): LayerFeatureSupport {
  const [first] = layers;
  const flags = Object.fromEntries(FLAGS.map((flag) => [flag, Boolean(first) && isSupported(flag, layers)]));
  // A switcher shows its pictures as they are, whatever its description says of their opacity.
  const isSwitcher = first && readDeviceBaseInfo(first.sn)?.type === DeviceType.switch;
  const osd = first && !isSwitcher ? readDeviceXml(first.sn)?.layer(LayerTypeBit.osd) : undefined;
  return {
    ...(flags as Record<SectionFlag, boolean>),
    isSupportBorder: Boolean(flags.isSupportBorder) && layers.every((layer) => allowsBorder(layer)),
    layerSerialNumberFeature: first ? readNumbering(first.sn) : { support: false, editable: false },
    isSupportOsdImgOpacity: Boolean(osd?.number('OSD.Picture.PictureComponent.Opacity.Support')),
  };
}
