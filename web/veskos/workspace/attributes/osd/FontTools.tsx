import { Plus, Trash2 } from 'lucide-react';
import { useRef, useState } from 'react';
import { KitButton } from '../../../../kit/controls/buttonAndCollapse';
import { SelectWithSuffix } from '../../../../kit/controls/smallControls';
import { ActionDialog } from '../../../api/changes/ActionDialog';
import { describeRefusal } from '../../../api/changes/tellRefusal';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../../foundation/stores/useDeviceSection';
import { FileInput } from '../../../foundation/ui/FileInput';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { addFonts, isFontUsed, removeFont } from '../../../layers/osd/osdFonts';

const FONT_EXTENSIONS = ['ttf', 'otf', 'ttc'];

/** Adds fonts to a device from files, and deletes those that no text is set in. */
export function FontTools({ sn, isDisabled }: { sn: string; isDisabled: boolean }) {
  const formatMessage = useFormatMessage();
  const fonts = useDeviceSection(sn, DeviceStoreKey.osdFontList) ?? [];
  const [doomedId, setDoomedId] = useState<number>();
  const [isAdding, setAdding] = useState(false);
  const input = useRef<HTMLInputElement>(null);

  async function add(files: readonly File[]): Promise<void> {
    setAdding(true);
    await addFonts(sn, files);
    setAdding(false);
  }

  return (
    <div className="font-tools">
      <FileInput ref={input} extensions={FONT_EXTENSIONS} isMultiple onChoose={(files) => void add(files)} />
      <KitButton
        size="small"
        icon={<Plus size={14} />}
        loading={isAdding}
        disabled={isDisabled}
        onClick={() => input.current?.click()}
      >
        {formatMessage({ id: 'osd-font-add' })}
      </KitButton>
      <KitButton
        size="small"
        icon={<Trash2 size={14} />}
        disabled={isDisabled || fonts.length === 0}
        onClick={() => setDoomedId((fonts.find(({ id }) => !isFontUsed(sn, id)) ?? fonts[0])?.id)}
      >
        {formatMessage({ id: 'osd-font-delete' })}
      </KitButton>
      {doomedId !== undefined && (
        <ActionDialog
          titleId="osd-font-delete"
          act={() => removeFont(sn, doomedId)}
          explain={(failure) =>
            isFontUsed(sn, doomedId) ? formatMessage({ id: 'osd-font-in-use' }) : describeRefusal(failure)
          }
          onClose={() => setDoomedId(undefined)}
        >
          <SelectWithSuffix
            aria-label={formatMessage({ id: 'osd-font' })}
            value={doomedId}
            options={fonts.map(({ id, name }) => ({ value: id, label: name }))}
            onChange={(id) => setDoomedId(Number(id))}
          />
        </ActionDialog>
      )}
    </div>
  );
}
