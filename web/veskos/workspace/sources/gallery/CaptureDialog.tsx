import { useState } from 'react';
import { SelectWithSuffix } from '../../../../kit/controls/smallControls';
import { ActionDialog } from '../../../api/changes/ActionDialog';
import { useDeviceObstacle } from '../../../device/settings/useDeviceObstacle';
import { LayerSourceType, PictureType } from '../../../foundation/enums/source';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../../foundation/stores/useDeviceSection';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { TextField } from '../../../foundation/ui/TextField';
import { useInputSourceStore } from '../../../inputs/sources/inputSourceStore';
import { capturePicture, checkCapturePicture, proposeCaptureName } from '../../../layers/gallery/capturePicture';
import { useGalleryImportStore } from '../../../layers/gallery/galleryImportStore';
import { PICTURE_NAME_MAX_BYTES } from '../../../layers/gallery/uploadPicture';
import { useGalleryBusyTip } from './useGalleryBusyTip';

interface CaptureDialogProps {
  sn: string;
  kind?: PictureType;
  /** The screen whose programme is captured. Without it the operator chooses one of the device's inputs. */
  screen?: { screenId: number; name: string };
  onClose(): void;
}

/** Puts a still picture of an input or a programme into the gallery of its device. */
export function CaptureDialog({ sn, kind = PictureType.BKG, screen, onClose }: CaptureDialogProps) {
  const formatMessage = useFormatMessage();
  // What stands in the way is read from the gallery, which the device may still be loading when the dialog opens.
  useGalleryBusyTip(sn);
  const deviceObstacleId = useDeviceObstacle(sn, 'upkeep');
  useGalleryImportStore(({ galleryImportList }) => galleryImportList[sn]);
  useDeviceSection(sn, DeviceStoreKey.pictureList);
  const [entered, setName] = useState<string>();
  const name = entered ?? proposeCaptureName(sn);
  const inputs = useInputSourceStore(({ inputInterfaceList }) => inputInterfaceList[sn]?.sources ?? NO_SOURCES).filter(
    ({ sourceType, isShared }) => sourceType === LayerSourceType.input && !isShared,
  );
  const [chosenId, setChosenId] = useState(() => inputs.find(({ signal }) => signal?.tone === 'good')?.sourceId);
  const wantedId = chosenId ?? inputs[0]?.sourceId;
  // The card of the chosen input may have been pulled. No other input takes its place unasked.
  const interfaceId = inputs.find(({ sourceId }) => sourceId === wantedId)?.sourceId;
  const source = screen ? { sn, screenId: screen.screenId } : interfaceId !== undefined && { sn, interfaceId };
  const sourceObstacle = source
    ? checkCapturePicture(source, kind)
    : formatMessage({ id: inputs.length > 0 ? 'please-select' : 'input-source-empty' });
  const obstacle = deviceObstacleId ? formatMessage({ id: deviceObstacleId }) : sourceObstacle;
  const lack = name.trim() ? undefined : formatMessage({ id: 'gallery-name-missing' });
  const inputLabel = formatMessage({ id: 'layer-source-tab-input' });

  return (
    <ActionDialog
      titleId="capture"
      okId="capture"
      obstacle={obstacle ?? lack}
      act={async () => (source ? capturePicture(source, name.trim(), kind) : undefined)}
      onClose={onClose}
    >
      {(submit) => (
        <>
          {screen ? (
            <strong>{`${screen.name} PGM`}</strong>
          ) : (
            <div className="field">
              <label htmlFor="capture-input">{inputLabel}</label>
              <SelectWithSuffix
                id="capture-input"
                value={interfaceId}
                options={inputs.map(({ sourceId, alias, name: input }) => ({
                  value: sourceId,
                  label: [alias, input].filter(Boolean).join(' · '),
                }))}
                onChange={setChosenId}
              />
            </div>
          )}
          <TextField
            id="capture-name"
            label={formatMessage({ id: 'gallery-name' })}
            maxBytes={PICTURE_NAME_MAX_BYTES}
            takesFocus
            value={name}
            flaw={lack}
            onChange={setName}
            onEnter={submit}
          />
          {obstacle && <p role="alert">{obstacle}</p>}
        </>
      )}
    </ActionDialog>
  );
}

const NO_SOURCES = [] as const;
