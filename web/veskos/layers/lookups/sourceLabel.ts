import { isLinked } from '../../device/connectors/inputGroups';
import { withOriginSignal } from '../../device/connectors/withOriginSignal';
import { LayerSourceType } from '../../foundation/enums/source';
import type { EditorLayer } from '../editorTypes';
import { findLayerInput } from './layerPicture';

/** An input that another device shares has its name from there. */
export function getSourceLabel({ sn, source }: EditorLayer): string {
  if (!source?.general) return '';
  const { sourceType, sourceName = '' } = source.general;
  const input = sourceType === LayerSourceType.input ? findLayerInput({ sn, source }) : undefined;
  if (input && isLinked(input)) return withOriginSignal(input).general.name || sourceName;
  if (sourceType === LayerSourceType.empty) return 'N/A';
  return sourceType === LayerSourceType.PGM ? `${sourceName}-PGM` : sourceName;
}
