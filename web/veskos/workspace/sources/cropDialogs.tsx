import { useRef } from 'react';
import { useDraft } from '../../../kit/form/useDraft';
import { ActionDialog } from '../../api/changes/ActionDialog';
import { type Failure, failedReply } from '../../api/client/serviceReply';
import { toCropRatios } from '../../device/geometry/cropSize';
import { RegionFlag } from '../../foundation/enums/deviceData';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceLiveBkgSourceList } from '../../foundation/stores/readDeviceSections';
import { useDeviceValue } from '../../foundation/stores/useDeviceValue';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { NAME_MAX_BYTES, TextField } from '../../foundation/ui/TextField';
import {
  createCropSource,
  deleteCropSource,
  findCropLimit,
  findCropNameFlaw,
  updateCropSource,
} from '../../inputs/sources/cropSources';
import type { LibrarySource } from '../../inputs/sources/librarySource';
import { isSourceShownIn } from '../../inputs/sources/sourceUse';
import { CropFields, toNewCrop } from './CropFields';
import { useNameCheck } from './useNameCheck';

interface CropDialogProps {
  source: LibrarySource;
  onClose(): void;
}

interface CropNameProps {
  value: string;
  flaw: string | undefined;
  onChange(name: string): void;
  onEnter(): void;
}

function CropNameField(props: CropNameProps) {
  const label = useFormatMessage()({ id: 'crop-source-name' });
  return <TextField id="crop-name" label={label} maxBytes={NAME_MAX_BYTES} takesFocus {...props} />;
}

export function CreateCropDialog({ source, onClose }: CropDialogProps) {
  const formatMessage = useFormatMessage();
  const refusal = useRef<Failure>(undefined);
  const draft = useDraft(toNewCrop(source), source.name, {
    review: ({ name }) => ({ error: findCropNameFlaw(name, source) }),
    async apply({ name, area, input }) {
      refusal.current = await createCropSource(source, name.trim(), toCropRatios(area, input));
      return !refusal.current;
    },
    // The stored value changes only with the size of the input, which the area that was typed may not fit.
    keepEdits: (now, { name }) => ({ ...now, name }),
  });
  const flaw = draft.error && formatMessage({ id: draft.error as MessageId });
  const limit = findCropLimit(source);
  const act = async () => ((await draft.apply()) ? undefined : (refusal.current ?? failedReply('the name has a flaw')));
  return (
    <ActionDialog titleId="source-library-crop-new" widthPx={480} obstacle={limit ?? flaw} act={act} onClose={onClose}>
      {(submit) => (
        <>
          <CropNameField
            value={draft.value.name}
            flaw={draft.value.name ? flaw : undefined}
            onChange={(name) => draft.setting.set(draft.things, (old) => ({ ...old, name }))}
            onEnter={submit}
          />
          {limit && <p className="flaw">{limit}</p>}
          <CropFields source={source} draft={draft} />
        </>
      )}
    </ActionDialog>
  );
}

export function RenameCropDialog({ source, onClose }: CropDialogProps) {
  const { obstacle, save, field } = useNameCheck(source.name, (name) => findCropNameFlaw(name, source));
  // Another console may have renamed the crop since. Its name stays when nothing is typed here.
  const act = () => (field.value === source.name ? undefined : save((name) => updateCropSource(source, name)));
  return (
    <ActionDialog titleId="source-library-crop-rename" obstacle={obstacle} act={act} onClose={onClose}>
      {(submit) => <CropNameField {...field} onEnter={submit} />}
    </ActionDialog>
  );
}

export function DeleteCropDialog({ source, onClose }: CropDialogProps) {
  const formatMessage = useFormatMessage();
  const isOnAir = useDeviceValue(source.sn, DeviceStoreKey.layerList, (layers) =>
    isSourceShownIn(RegionFlag.PGM, source, layers, readDeviceLiveBkgSourceList(source.sn)),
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
