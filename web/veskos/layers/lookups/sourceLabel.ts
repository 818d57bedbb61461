import { isLinked } from '../../device/connectors/inputGroups';
import { withOriginSignal } from '../../device/connectors/withOriginSignal';
import { isScreenSource, isWholeInput } from '../../device/sources/sourceKinds';
import { findSourceName } from '../../device/sources/sourceName';
import { LayerSourceType } from '../../foundation/enums/source';
import {
  readDeviceInterfaceList,
  readDeviceScreenList,
  readDeviceSnapshot,
} from '../../foundation/stores/readDeviceSections';
import type { SourceReference } from '../../foundation/types/layer';
import type { EditorLayer } from '../editorTypes';
import { findLayerInput } from './layerPicture';

/**
 * Gives the name that an input, a crop or a screen has today. Its layers may still have an old one, as not every device
 * renews it there.
 */
function findNewestName(sn: string, source: SourceReference): string | undefined {
  const { sourceType } = source;
  if (!isWholeInput(sourceType) && !isScreenSource(sourceType) && sourceType !== LayerSourceType.crop) return undefined;
  return findSourceName({ interfaceList: readDeviceInterfaceList(sn), screenList: readDeviceScreenList(sn) }, source);
}

/** Gives the name of a layer's source. A device may leave it out of its layers, and then it is looked up. */
export const getShownSourceName = ({ sn, source: { general } }: Pick<EditorLayer, 'sn' | 'source'>): string =>
  findNewestName(sn, general) || general.sourceName || findSourceName(readDeviceSnapshot(sn), general) || '';

/** Gives what stands for a layer's source on the page. An input that another device shares has its name from there. */
export function getSourceLabel({ sn, source }: EditorLayer): string {
  if (!source?.general) return '';
  const { sourceType } = source.general;
  const sourceName = getShownSourceName({ sn, source });
  const input = sourceType === LayerSourceType.input ? findLayerInput({ sn, source }) : undefined;
  if (input && isLinked(input)) return withOriginSignal(input).general.name || sourceName;
  if (sourceType === LayerSourceType.empty) return 'N/A';
  return sourceType === LayerSourceType.PGM ? `${sourceName}-PGM` : sourceName;
}
