import { useRef, useState } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { FoldingSection } from '../../../kit/form/SettingSection';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import type { MessageId } from '../../foundation/messages/lookup';
import { FileInput } from '../../foundation/ui/FileInput';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { useFileDrop } from '../../foundation/ui/useFileDrop';
import {
  EDID_EXTENSIONS,
  exportEdidToDownload,
  exportEdidWithDialog,
  importEdidFromFiles,
  importEdidWithDialog,
} from './edidFiles';

interface EdidFileSectionProps {
  record: DeviceInterface;
  /** Why nothing can be changed now. */
  obstacle: MessageId | undefined;
}

/** Saves the EDID of an input, or takes one from a file that is chosen or dropped here. */
export function EdidFileSection({ record, obstacle }: EdidFileSectionProps) {
  const formatMessage = useFormatMessage();
  const picker = useRef<HTMLInputElement>(null);
  const [isBusy, setBusy] = useState(false);
  const hasShell = window.desktopBridge !== undefined;
  const reason = obstacle && formatMessage({ id: obstacle });

  async function run(work: Promise<void>): Promise<void> {
    setBusy(true);
    await work.finally(() => setBusy(false));
  }

  const { place, isOver } = useFileDrop<HTMLDivElement>((files) => {
    if (!obstacle && !isBusy) void run(importEdidFromFiles(record, files));
  });

  return (
    <FoldingSection titleId="edid-import-or-export">
      <div ref={place} className="edid-drop" data-over={isOver && !obstacle}>
        <p>{formatMessage({ id: 'edid-drop-here' })}</p>
        <KitButton
          data-edid="import"
          disabled={isBusy || Boolean(obstacle)}
          title={reason}
          onClick={() => (hasShell ? void run(importEdidWithDialog(record)) : picker.current?.click())}
        >
          {formatMessage({ id: 'device-attribute-edid-import' })}
        </KitButton>
        <FileInput
          ref={picker}
          extensions={EDID_EXTENSIONS}
          onChoose={(files) => void run(importEdidFromFiles(record, files))}
        />
      </div>
      <KitButton
        data-edid="export"
        disabled={isBusy}
        onClick={() => void run(hasShell ? exportEdidWithDialog(record) : exportEdidToDownload(record))}
      >
        {formatMessage({ id: 'device-attribute-edid-export' })}
      </KitButton>
    </FoldingSection>
  );
}
