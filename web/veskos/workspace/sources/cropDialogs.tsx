import { useState } from 'react';
import { ActionDialog } from '../../api/changes/ActionDialog';
import { getSizeOrDefault } from '../../device/geometry/sourceLayerSize';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceValue } from '../../foundation/stores/useDeviceValue';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { NAME_MAX_BYTES, TextField } from '../../foundation/ui/TextField';
import {
  createCropSource,
  deleteCropSource,
  findCropNameFlaw,
  toCropRatios,
  updateCropSource,
} from '../../inputs/sources/cropSources';
import type { LibrarySource } from '../../inputs/sources/librarySource';
import { isSourceShownIn } from '../../inputs/sources/sourceUse';
import { CropFields } from './CropFields';
import { useNameCheck } from './useNameCheck';

interface CropDialogProps {
  source: LibrarySource;
  onClose(): void;
}

function CropNameField(props: ReturnType<typeof useNameCheck>['field'] & { onEnter(): void }) {
  const label = useFormatMessage()({ id: 'crop-source-name' });
  return <TextField id="crop-name" label={label} maxBytes={NAME_MAX_BYTES} takesFocus {...props} />;
}

export function CreateCropDialog({ source, onClose }: CropDialogProps) {
  const size = getSizeOrDefault(source);
  const [area, setArea] = useState({ x: 0, y: 0, ...size });
  const { obstacle, save, field } = useNameCheck('', (name) => findCropNameFlaw(name, source));
  const act = () => save((name) => createCropSource(source, name, toCropRatios(area, size)));
  return (
    <ActionDialog titleId="source-library-crop-new" obstacle={obstacle} act={act} onClose={onClose}>
      {(submit) => (
        <>
          <CropNameField {...field} onEnter={submit} />
          <CropFields source={source} size={size} area={area} onChange={setArea} />
        </>
      )}
    </ActionDialog>
  );
}

export function RenameCropDialog({ source, onClose }: CropDialogProps) {
  const { obstacle, save, field } = useNameCheck(source.name, (name) => findCropNameFlaw(name, source));
  const act = () => save((name) => updateCropSource(source, name));
  return (
    <ActionDialog titleId="source-library-crop-rename" obstacle={obstacle} act={act} onClose={onClose}>
      {(submit) => <CropNameField {...field} onEnter={submit} />}
    </ActionDialog>
  );
}

export function DeleteCropDialog({ source, onClose }: CropDialogProps) {
  const formatMessage = useFormatMessage();
  const isOnAir = useDeviceValue(source.sn, DeviceStoreKey.layerList, (layers) =>
    isSourceShownIn(RegionFlag.PGM, source, layers),
  );
  const obstacle = isOnAir ? formatMessage({ id: 'source-library-crop-on-air' }) : undefined;
  return (
    <ActionDialog
      titleId="source-library-crop-delete"
      okId="common-delete"
      isDangerous
      obstacle={obstacle}
      act={() => deleteCropSource(source)}
      onClose={onClose}
    >
      <strong>{source.name}</strong>
      <p>{obstacle ?? formatMessage({ id: 'source-crop-delete' })}</p>
    </ActionDialog>
  );
}
