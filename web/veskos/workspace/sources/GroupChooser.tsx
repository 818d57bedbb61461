import { FolderPlus } from 'lucide-react';
import { IconButton } from '../../foundation/ui/IconButton';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import type { LibraryGroup } from '../../inputs/sources/sourceGroups';
import { setSourceDialog } from './sourcePanelStore';

interface GroupChooserProps {
  sn: string;
  groups: readonly LibraryGroup[];
  chosen: LibraryGroup | undefined;
  onChoose(groupId: number | undefined): void;
}

/** Narrows a device's tiles to one of the operator's groups. */
export function GroupChooser({ sn, groups, chosen, onChoose }: GroupChooserProps) {
  const formatMessage = useFormatMessage();
  const chip = (label: string, groupId?: number, isDisabled = false) => (
    <button
      key={groupId}
      type="button"
      className="chip"
      aria-pressed={groupId === chosen?.groupId}
      title={label}
      disabled={isDisabled}
      onClick={() => onChoose(groupId)}
    >
      {label}
    </button>
  );
  return (
    <>
      {groups.length > 0 && (
        <div className="chips">
          {chip(formatMessage({ id: 'common-action-All' }))}
          {groups.map(({ path, groupId, disabled }) => chip(path, groupId, disabled))}
        </div>
      )}
      <IconButton
        size="small"
        icon={FolderPlus}
        label={formatMessage({ id: 'source-library-group-new' })}
        onClick={() => setSourceDialog({ kind: 'editGroup', sn })}
      />
      {chosen && (
        <>
          <IconButton
            size="small"
            icon="icon-bianji"
            label={formatMessage({ id: 'source-group-edit' })}
            onClick={() => setSourceDialog({ kind: 'editGroup', sn, group: chosen })}
          />
          <IconButton
            size="small"
            icon="icon-shanchu"
            label={formatMessage({ id: 'source-group-delete' })}
            onClick={() => setSourceDialog({ kind: 'deleteGroup', sn, group: chosen })}
          />
        </>
      )}
    </>
  );
}
