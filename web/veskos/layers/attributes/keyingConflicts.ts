// The rules that keep keying and cut layers apart: a layer is either keyed or shaped, never both. Keying counts that of
// the layer, of its source and of the source that stands in for that one.
import { isSameSource } from '../../device/sources/layerSource';
import { isSourceCutoutEnabled } from '../../device/sources/sourceKeying';
import { OnOff } from '../../foundation/enums/screen';
import { getSourceBackup, readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { SourceReference } from '../../foundation/types/layer';
import type { EditorLayer } from '../editorTypes';
import { findLayerInput } from '../lookups/layerPicture';

/** Lists the sources that can take each other's place on a layer. */
function listStandIns(sn: string, source: SourceReference): SourceReference[] {
  const sourceBackup = getSourceBackup(sn);
  if (sourceBackup?.enable !== OnOff.on) return [];
  return sourceBackup.backup.flatMap((pair) => {
    const primary = { sourceId: pair.primarySourceId, sourceType: pair.primarySourceType };
    const backup = { sourceId: pair.backupSourceId, sourceType: pair.backupSourceType };
    return isSameSource(primary, source) || isSameSource(backup, source) ? [primary, backup] : [];
  });
}

/** Lists the source of a layer and those that may take its place. */
const listPossibleSources = ({ sn, source: { general } }: EditorLayer): SourceReference[] => [
  general,
  ...listStandIns(sn, general),
];

export const isKeyed = (layer: EditorLayer) =>
  layer.cutout.enable === OnOff.on ||
  listPossibleSources(layer).some((source) => isSourceCutoutEnabled(source, readDeviceInterfaceList(layer.sn)));

/** Lists the inputs that a layer shows or may show, once a backup has taken over. */
export const listPossibleInputs = (layer: EditorLayer): InterfaceRecord[] =>
  listPossibleSources(layer).flatMap((general) => findLayerInput({ sn: layer.sn, source: { general } }) ?? []);

/** Whether a layer is part of a shaped pair. Both layers of a pair have that switched on. */
export const isShaped = ({ cutFill }: EditorLayer) => cutFill.enable === OnOff.on;
