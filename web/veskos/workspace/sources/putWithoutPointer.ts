import type { LibrarySource } from '../../inputs/sources/librarySource';
import { putSourceOnPreview } from '../../layers/drop/putSourceOnPreview';
import { putSourceOnLiveBkg } from '../../layers/liveBkg/dropOnLiveBkg';
import { isEditingLiveBkg } from '../../layers/liveBkg/liveBkgEditStore';
import { activeScreenGuidAtom } from '../../layers/multiviewer/editedMultiviewer';
import { putSourceOnMultiviewer } from '../../layers/multiviewer/putSourceOnMultiviewer';
import { isOsdSource } from '../../layers/osd/dropOsd';
import { putOsdOnProgramme } from '../../layers/osd/putOsdOnProgramme';

/** What the Enter key does with a source: it goes where a drop in the open editor would put it. */
export function putWithoutPointer(source: LibrarySource): void {
  if (isEditingLiveBkg()) putSourceOnLiveBkg(source);
  else if (activeScreenGuidAtom.get()) void putSourceOnMultiviewer(source);
  else void (isOsdSource(source) ? putOsdOnProgramme(source) : putSourceOnPreview(source));
}
