import type { SignalDescription } from '../../device/connectors/describeSignal';
import type { SourceBackupRole } from '../../device/sources/backupPairRules';
import type { SourceItem } from '../../device/sources/sourceItems';
import type { SourceReference } from '../../foundation/types/layer';

/** A source as the library shows it. */
export interface LibrarySource extends SourceItem {
  /** The label of its connector, such as "IN 1-2". */
  alias?: string;
  signal?: SignalDescription;
  /** Whether the source comes from another device. */
  isShared?: boolean;
  /** Which source of a backup pair is shown for this one. */
  roleOnAir?: SourceBackupRole;
}

/** Gives a key that is unique among the sources of one device. */
export const toSourceKey = ({ sourceType, sourceId }: SourceReference) => `${sourceType}-${sourceId}`;

export const matchesSearch = ({ name, alias = '' }: LibrarySource, search: string) =>
  `${alias} ${name}`.toLowerCase().includes(search.trim().toLowerCase());
