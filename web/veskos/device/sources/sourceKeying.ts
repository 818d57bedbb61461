// Keying makes parts of a source transparent. A keyed source cannot be used on a layer with cut and fill.
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import type { SourceReference } from '../../foundation/types/layer';
import type { SourceBackupSetting } from '../../foundation/types/sourceBackup';
import type { ShownSource } from './layerSource';

interface KeyableInput {
  interfaceId: number;
  crops?: readonly { cropId: number }[] | null;
  cutout?: { enable: OnOff };
}

/** Whether a source is keyed, a crop together with its input. `interfaces` are those of the source's device. */
export function isSourceCutoutEnabled(
  { sourceId, sourceType }: SourceReference,
  interfaces: readonly KeyableInput[],
): boolean {
  const carriesSource = ({ interfaceId, crops }: KeyableInput) =>
    sourceType === LayerSourceType.crop
      ? crops?.some(({ cropId }) => cropId === sourceId)
      : sourceType === LayerSourceType.input && interfaceId === sourceId;
  return interfaces.findLast(carriesSource)?.cutout?.enable === OnOff.on;
}

/**
 * Whether the source of a layer is keyed, or the source that may take its place: its backup or, without one, the
 * layer's primary source.
 */
export function layerSourceMatches(
  { general, primary }: ShownSource,
  interfaces: readonly KeyableInput[],
  backupData: { sourceBackup?: Pick<SourceBackupSetting, 'backup'> } | undefined,
): boolean {
  const pair = backupData?.sourceBackup?.backup?.find(
    ({ primarySourceId, primarySourceType }) =>
      primarySourceId === general.sourceId && primarySourceType === general.sourceType,
  );
  const standIn = pair ? { sourceId: pair.backupSourceId, sourceType: pair.backupSourceType } : primary;
  return [general, standIn].some((source) => source && isSourceCutoutEnabled(source, interfaces));
}
