import { isLinked } from '../../device/connectors/inputGroups';
import { withOriginSignal } from '../../device/connectors/withOriginSignal';
import { findSourceName } from '../../device/sources/sourceName';
import { LayerSourceType } from '../../foundation/enums/source';
import { readDeviceSnapshot } from '../../foundation/stores/readDeviceSections';
import type { EditorLayer } from '../editorTypes';
import { findLayerInput } from './layerPicture';

/**
 * Gives the name of a layer's source. An input that another device shares has it from there. A device may also leave
 * the name out of its layers, and then it is looked up.
 */
export function getSourceLabel({ sn, source }: EditorLayer): string {
  if (!source?.general) return '';
  const { sourceType } = source.general;
  const sourceName = source.general.sourceName || findSourceName(readDeviceSnapshot(sn), source.general) || '';
  const input = sourceType === LayerSourceType.input ? findLayerInput({ sn, source }) : undefined;
  if (input && isLinked(input)) return withOriginSignal(input).general.name || sourceName;
  if (sourceType === LayerSourceType.empty) return 'N/A';
  return sourceType === LayerSourceType.PGM ? `${sourceName}-PGM` : sourceName;
}
