import { useState } from 'react';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { KitIcon } from '../../../../kit/controls/iconFont';
import { StateMark } from '../../../../kit/controls/smallControls';
import { toast } from '../../../../kit/toast/toast';
import { ActionDialog } from '../../../api/changes/ActionDialog';
import { chooseFiles } from '../../../api/files/chooseFiles';
import { useServiceReading } from '../../../device/hooks/useServiceReading';
import { keptDocuments } from '../../../device/reports/serviceData';
import { OnOff } from '../../../foundation/enums/screen';
import { fileListState } from '../../../foundation/stores/consoleAtoms';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import type { SmartFile } from '../../../foundation/types/consoleSettings';
import { IconButton } from '../../../foundation/ui/IconButton';
import { InfoDialog } from '../../../foundation/ui/InfoDialog';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { useTicks } from '../../../foundation/ui/useTicks';
import { ReadingFailure } from '../../settingsPage/ReadingFailure';
import { DOCUMENT_EXTENSIONS, fileTypeIcon } from './fileTypeIcon';
import { deleteDocument, importDocuments } from './importDocuments';
import { toggleDocument } from './toggleDocument';

/** The list of the documents that the smart screen can show. Opening one there takes the place of the slide show. */
export function SmartFileList() {
  const formatMessage = useFormatMessage();
  const { fileList, isImporting } = useAtomValue(fileListState);
  const { isRead, failure, readAgain } = useServiceReading(keptDocuments.read);
  /** The document whose change is under way, or -1. */
  const [currentId, setCurrentId] = useState(-1);
  const [doomedIds, askToDelete] = useTicks(fileList.map(({ id }) => id));
  const doomed = fileList.find(({ id }) => doomedIds?.includes(id));

  async function update(file: SmartFile): Promise<void> {
    setCurrentId(file.id);
    const isDone = await toggleDocument(file);
    setCurrentId((current) => (current === file.id ? -1 : current));
    if (isDone) toast.success(formatMessage({ id: 'wisdow.update.file.success' }));
    else toast.error(formatMessage({ id: 'wisdow.update.file.error' }));
  }

  if (failure && !isRead) return <ReadingFailure failure={failure} onRetry={readAgain} />;
  return (
    <section className="smart-files" aria-label={formatMessage({ id: 'dorazi-static-file' })}>
      <header>
        <h2>{formatMessage({ id: 'dorazi-static-file' })}</h2>
        <span className="spring" />
        <KitButton
          icon={<KitIcon type="icon-all_interface_usb_grey" />}
          data-command="import-documents"
          loading={isImporting}
          onClick={() =>
            void chooseFiles(
              { titleId: 'dorazi-static-file', snList: [], extensions: DOCUMENT_EXTENSIONS, isMultiple: true },
              importDocuments,
            )
          }
        >
          {formatMessage({ id: 'import-txt' })}
        </KitButton>
      </header>
      {isRead && fileList.length === 0 && <p className="no-rows">{formatMessage({ id: 'dorazi-no-documents' })}</p>}
      <ul>
        {fileList.map((file) => {
          const isOpen = file.openStatus === OnOff.on;
          return (
            <li key={file.id} className="list-row" data-document={file.id}>
              <KitIcon type={fileTypeIcon(/\.[^.]*$/.exec(file.name)?.[0] ?? '')} />
              <span className="ellipsis" title={file.name}>
                {file.name}
              </span>
              {isOpen && <StateMark tone="active">{formatMessage({ id: 'dorazi-document-shown' })}</StateMark>}
              <KitButton size="small" loading={currentId === file.id} onClick={() => void update(file)}>
                {formatMessage({ id: isOpen ? 'dorazi-document-close' : 'dorazi-document-open' })}
              </KitButton>
              <IconButton
                icon="icons-trash"
                size="small"
                label={formatMessage({ id: 'common-delete' })}
                onClick={() => askToDelete([file.id])}
              />
            </li>
          );
        })}
      </ul>
      {doomed?.openStatus === OnOff.on ? (
        <InfoDialog titleId="dorazi-static-file" onClose={() => askToDelete(undefined)}>
          {formatMessage({ id: 'dorazi-del-file-opened-warn' })}
        </InfoDialog>
      ) : (
        doomed && (
          <ActionDialog
            titleId="dorazi-static-file"
            okId="common-action-yes"
            cancelId="common-action-no"
            isDangerous
            act={() => deleteDocument(doomed.id)}
            onClose={() => askToDelete(undefined)}
          >
            <p>{formatMessage({ id: 'dorazi-del-file-msg' })}</p>
            <p>{doomed.name}</p>
          </ActionDialog>
        )
      )}
    </section>
  );
}
