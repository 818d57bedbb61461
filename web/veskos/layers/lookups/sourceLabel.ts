import { LayerSourceType } from '../../foundation/enums/source';
import type { EditorLayer } from '../editorTypes';

export function getSourceLabel({ source }: EditorLayer): string {
  if (!source?.general) return '';
  const { sourceType, sourceName = '' } = source.general;
  if (sourceType === LayerSourceType.empty) return 'N/A';
  return sourceType === LayerSourceType.PGM ? `${sourceName}-PGM` : sourceName;
}
