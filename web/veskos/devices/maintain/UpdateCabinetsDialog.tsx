import { useState } from 'react';
import { ActionDialog } from '../../api/changes/ActionDialog';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { type CabinetReport, updateCabinets } from './boxMaintainPresenter';
import { ChosenCabinets } from './ChosenCabinets';
import type { CabinetMaintenanceRow } from './cabinetRows';
import { CabinetUploadFileType } from './checkCabinetUploadFile';
import { FileChoice, findChoiceFlaw } from './FileChoice';

interface UpdateCabinetsDialogProps {
  rows: readonly CabinetMaintenanceRow[];
  onReport(report: CabinetReport): void;
  onClose(): void;
}

const KINDS = [CabinetUploadFileType.zipFileType, CabinetUploadFileType.brfFileType];

/**
 * The dialog that asks for the file of an update, and for the go-ahead. The rows of the table then show how it goes on.
 */
export function UpdateCabinetsDialog({ rows, onReport, onClose }: UpdateCabinetsDialogProps) {
  const formatMessage = useFormatMessage();
  const [file, setFile] = useState<File>();
  const isSound = file && !findChoiceFlaw(file, KINDS);
  // The chosen cabinets may have become busy or gone while the dialog is open.
  const obstacleId = rows.length === 0 ? 'cabinet-refresh-error' : isSound ? undefined : 'maintain-choose-file';
  return (
    <ActionDialog
      titleId="cabinet-upgrade"
      obstacle={obstacleId && formatMessage({ id: obstacleId })}
      act={async () => {
        if (file) void updateCabinets(rows, file).then(onReport);
        return undefined;
      }}
      onClose={onClose}
    >
      <FileChoice kinds={KINDS} hintId="maintain-file-hint" file={file} onChoose={setFile} />
      {isSound && (
        <p>
          {formatMessage({ id: 'cabinet-upgrade-info-start' })}
          <strong>{readVersion(file.name)}</strong>
          {formatMessage({ id: 'cabinet-upgrade-info-end' })}
        </p>
      )}
      <ChosenCabinets cabinets={rows} />
    </ActionDialog>
  );
}

/** Reads the version of a file from its name, as in "Receiver V2.1.zip". */
const readVersion = (name: string) => /V\d+(?:\.\d+)*/i.exec(name)?.[0] ?? name;
