// The way of a source's picture to the wall, apart from what the layer's own record says of it.

import { resolveThreeDFormat } from '../../device/geometry/sourceLayerSize';
import { findLayer } from '../../device/layerRules/layerLookup';
import { findSourceInterface } from '../../device/sources/findSourceInterface';
import { getChosenSource, isSameSource } from '../../device/sources/layerSource';
import { isWholeInput } from '../../device/sources/sourceKinds';
import { ThreeDSourceFormat } from '../../foundation/enums/colour';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import { getSourceBackup, readDeviceInterfaceList, readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { OnDevice } from '../../foundation/types/deviceKey';
import type { CutoutSettings } from '../../foundation/types/inputPicture';
import type { SourceReference } from '../../foundation/types/layer';
import type { EditorLayer } from '../editorTypes';
import { isUnpairedCutLayer } from './isUnpairedCutLayer';

/** The inputs that get their picture from the device itself or from a drive that is plugged in. */
export const DEVICE_SOURCES = [LayerSourceType.internal, LayerSourceType.UDisk];

/** Finds the input that a layer shows, whole or as a crop. */
export function findLayerInput({ sn, source }: OnDevice<{ source: { general: SourceReference } }>) {
  const { sourceId, sourceType } = source.general;
  const isOfInput = isWholeInput(sourceType) || [LayerSourceType.crop, ...DEVICE_SOURCES].includes(sourceType);
  return isOfInput ? findSourceInterface(sourceId, sourceType, readDeviceInterfaceList(sn)) : undefined;
}

/** Gives the keying of a layer or, where the layer itself is not keyed, that of its input. */
export function getLayerCutout(layer: EditorLayer): CutoutSettings | undefined {
  const isOwn = readDeviceXml(layer.sn)?.layer(layer.layerIdObj.type)?.supports('CutoutGeneral');
  return isOwn && layer.cutout.enable === OnOff.on ? layer.cutout : findLayerInput(layer)?.cutout;
}

/**
 * Finds the layer whose brightness is the opacity of this one, while the pair is switched on and each names the other.
 * `layers` holds at least those of its region.
 */
export function findCutLayer(fill: EditorLayer, layers: readonly EditorLayer[]): EditorLayer | undefined {
  if (!fill.cutId || fill.cutFill?.enable !== OnOff.on) return undefined;
  const cut = findLayer(layers, { sn: fill.sn, layerId: fill.cutId });
  return cut && !isUnpairedCutLayer(cut, new Map([fill, cut].map((layer) => [layer.layerId, layer]))) ? cut : undefined;
}

/** Gives how much of a source is seen. On a 3D screen, each eye gets one half of a source that carries two pictures. */
export function getThreeDSourceScale({ sn, source }: EditorLayer, isScreenThreeD: boolean) {
  const { presetSource, actualSource } = (isScreenThreeD && findLayerInput({ sn, source })?.threeD) || {};
  const format = resolveThreeDFormat(presetSource?.sourceFormat, actualSource?.sourceFormat);
  return {
    width: format === ThreeDSourceFormat.sideBySide ? 0.5 : 1,
    height: format === ThreeDSourceFormat.topBottom ? 0.5 : 1,
  };
}

/** Says whether a backup runs in place of the source that was asked for. */
export function isSourceBackupActive({ sn, source }: EditorLayer): boolean {
  const chosen = getChosenSource<SourceReference>(source);
  return getSourceBackup(sn)?.enable === OnOff.on && !isSameSource(chosen, source.general);
}
