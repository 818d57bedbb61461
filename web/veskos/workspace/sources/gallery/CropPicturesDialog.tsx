/*
 * Shows a batch of pictures in a dialog where the operator cuts a part out of each or scales it as
 * a whole. The host takes the batch from the gallery store, the dialog copies its records into
 * local state, and edits pass from the editor through one callback into that copy. On confirmation
 * the batch goes to importCroppedPictures with the edited records in place of the first ones. Each
 * drawing also checks the edited batch for obstacles, which is why the dialog follows the stores
 * of the gallery.
 */
import { Alert } from 'antd';
import { useState } from 'react';
import type { Rectangle, Size } from '../../../../common/geometry/shapes';
import { KitInputNumber } from '../../../../kit/controls/numberInput';
import { PanelRadio } from '../../../../kit/controls/smallControls';
import { ActionDialog } from '../../../api/changes/ActionDialog';
import { PICTURE_SOURCE_TYPES } from '../../../device/sources/pictureTabs';
import { RegionFlag } from '../../../foundation/enums/deviceData';
import { CropEditMode } from '../../../foundation/enums/source';
import type { MessageId } from '../../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { readDeviceLiveBkgSourceList } from '../../../foundation/stores/readDeviceSections';
import { useDeviceSection } from '../../../foundation/stores/useDeviceSection';
import { useDeviceValue } from '../../../foundation/stores/useDeviceValue';
import { CropFrame } from '../../../foundation/ui/cropFrame/CropFrame';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { formatSize } from '../../../foundation/utils/formatTiming';
import { isSourceShownIn } from '../../../inputs/sources/sourceUse';
import { findCropObstacle, importCroppedPictures } from '../../../layers/gallery/chooseImport';
import type { CropRecord } from '../../../layers/gallery/cropRecords';
import { useGalleryImportStore } from '../../../layers/gallery/galleryImportStore';
import { type CropBatch, closeCropDialog, useGalleryStore } from '../../../layers/gallery/galleryStore';
import { getPictureLimits } from '../../../layers/gallery/pictureLimits';
import { LogoFileItem } from './LogoFileItem';
import { useGalleryBusyTip } from './useGalleryBusyTip';

/**
 * The radio marks its tab by operateType and writes the clicked one back there, so the order here
 * has to agree with the values of CropEditMode.
 */
const MODES = ['crop-radio-crop', 'crop-radio-zoom'] as const satisfies MessageId[];

/** Shows the pictures that have to be cropped or scaled before a device takes them. */
export function CropDialogHost() {
  const batch = useGalleryStore(({ galleryImgFileList }) => galleryImgFileList);
  // The key is the preview of the first picture, so another batch mounts a new dialog. Without it,
  // the state below would keep the records of the batch before.
  return batch && <CropPicturesDialog key={batch.imgFileList[0]?.preview} batch={batch} />;
}

function CropPicturesDialog({ batch }: { batch: CropBatch }) {
  const formatMessage = useFormatMessage();
  const [records, setRecords] = useState(batch.imgFileList);
  // Record 0 is open at first. If no record has the chosen id, the list stands alone without an
  // editor.
  const [chosenId, setChosenId] = useState(0);
  const chosen = records.find(({ id }) => id === chosenId);
  // The store's batch stays as it was; this copy with the edited records is what gets checked and
  // imported.
  const cropped = { ...batch, imgFileList: records };
  const change = (changed: CropRecord) => setRecords(records.map((one) => (one.id === changed.id ? changed : one)));
  useGalleryFollowed(batch);
  // Worked out on each drawing from the edited records, so the message goes as soon as an edit
  // removes its cause.
  const obstacle = findCropObstacle(cropped);

  return (
    <ActionDialog
      titleId="crop-picture"
      widthPx={760}
      obstacle={obstacle}
      act={async () => importCroppedPictures(cropped)}
      onClose={closeCropDialog}
    >
      <BatchNotice {...batch} />
      <div className="crop-pictures">
        <ul aria-label={formatMessage({ id: 'upload-file' })}>
          {records.map((record) => (
            <li key={record.id}>
              <LogoFileItem
                item={{ file: record.file, base64: record.preview, checked: record.id === chosenId }}
                onClick={() => setChosenId(record.id)}
              >
                <SizeChange record={record} />
              </LogoFileItem>
            </li>
          ))}
        </ul>
        {chosen && <CropEditor record={chosen} batch={batch} onChange={change} />}
      </div>
      {obstacle && <p role="alert">{obstacle}</p>}
    </ActionDialog>
  );
}

/**
 * Draws the view again when the gallery of the device has changed. Others may fill it, or use it, while the operator
 * crops.
 */
function useGalleryFollowed({ sn }: CropBatch): void {
  // The results of these calls are dropped on purpose: each is there to draw the dialog again, so
  // that findCropObstacle and the limits are worked out from the present state of the device.
  useGalleryBusyTip(sn);
  useGalleryImportStore(({ galleryImportList }) => galleryImportList[sn]);
  useDeviceSection(sn, DeviceStoreKey.pictureList);
  useDeviceSection(sn, DeviceStoreKey.pictureCapacity);
  useDeviceSection(sn, DeviceStoreKey.osdPictureCapacity);
}

/** Says why pictures are cropped, or what changes on air when one that the device has already is replaced. */
function BatchNotice({ sn, pictureType, imgFileList: [first] }: CropBatch) {
  const formatMessage = useFormatMessage();
  // A record with a pictureId replaces a picture of the device; one without it is a new import.
  // The first record speaks for the whole batch.
  const replacedId = first?.pictureId;
  const isOnAir = useDeviceValue(sn, DeviceStoreKey.layerList, (layers) => {
    // The -1 merely fills the field when nothing is replaced: the check for undefined in the next
    // line then gives false before the source is looked at.
    const source = { sourceId: replacedId ?? -1, sourceType: PICTURE_SOURCE_TYPES[pictureType] };
    return replacedId !== undefined && isSourceShownIn(RegionFlag.PGM, source, layers, readDeviceLiveBkgSourceList(sn));
  });
  if (isOnAir) return <Alert type="warning" showIcon title={formatMessage({ id: 'gallery-crop-on-air' })} />;
  // A replaced picture that is not on air gets no notice, as false draws nothing.
  return replacedId === undefined && <p>{formatMessage({ id: 'gallery-crop-tip' })}</p>;
}

/**
 * The crop area is a rectangle, but its width and height are all that is needed of it as a size.
 */
const getResult = ({ operateType, cropCrop, scaleCrop }: CropRecord): Size =>
  operateType === CropEditMode.crop ? cropCrop : scaleCrop;

function SizeChange({ record: { size, ...record } }: { record: CropRecord }) {
  const { width, height } = getResult({ size, ...record });
  // One differing side is enough: a picture of 1920 by 1080 that is cropped to 1920 by 800 shows
  // both sizes, an untouched one just its own.
  const isChanged = width !== size.width || height !== size.height;
  return (
    <span className="quiet">
      {formatSize(size)}
      {isChanged && ` → ${formatSize({ width, height })}`}
    </span>
  );
}

interface CropEditorProps {
  record: CropRecord;
  batch: CropBatch;
  /**
   * Takes a whole record with its id unchanged, since the dialog finds the one to replace by that
   * id.
   */
  onChange(record: CropRecord): void;
}

function CropEditor({ record, batch: { sn, pictureType }, onChange }: CropEditorProps) {
  const formatMessage = useFormatMessage();
  const { size, preview, operateType, cropCrop, scaleCrop } = record;
  // The frame as it was before the current drag, for a cancel to return to. It is undefined while
  // no drag has moved the frame.
  const [beforeDrag, setBeforeDrag] = useState<Rectangle>();
  const { minWidth, minHeight, maxWidth, maxHeight } = getPictureLimits(sn, pictureType);
  // One least length serves both sides: the larger of the two minimums, but no more than the
  // picture itself has. With minimums of 64 and 32, a picture of 50 by 200 gives 50, so a small
  // picture can still be framed.
  const least = Math.min(Math.max(minWidth, minHeight), size.width, size.height);
  const isCrop = operateType === CropEditMode.crop;
  const setCrop = (area: Rectangle) => onChange({ ...record, cropCrop: area });

  /** Moves the frame to this area. A frame that is pulled beyond what the device takes stops there. */
  function moveFrame(area: Rectangle): true {
    // Only the first move of a drag stores the frame; by the second, cropCrop has already moved
    // and would be the wrong place to return to.
    setBeforeDrag(beforeDrag ?? cropCrop);
    const width = Math.min(area.width, maxWidth);
    const height = Math.min(area.height, maxHeight);
    // If the frame becomes too large, only the edge that is held gives way.
    const x = area.x === cropCrop.x ? area.x : area.x + area.width - width;
    // Across, with a maxWidth of 1000: a frame at x 300 that is 800 wide ends at 1100. Its left
    // edge pulled to 0 asks for a width of 1100, which becomes 1000, and x becomes 0 + 1100 - 1000
    // = 100, so the right edge stays at 1100. A move without resizing keeps its position, as
    // nothing is cut off.
    const y = area.y === cropCrop.y ? area.y : area.y + area.height - height;
    setCrop({ x, y, width, height });
    return true;
  }

  // These two are translated labels, not lengths; moveFrame has numbers of its own under the same
  // names.
  const [width, height] = [formatMessage({ id: 'crop-width' }), formatMessage({ id: 'crop-height' })];
  const cropField = (label: string, key: keyof Rectangle, min: number, max: number) => (
    <PixelField
      label={label}
      min={min}
      max={max}
      value={cropCrop[key]}
      onComplete={(value) => setCrop({ ...cropCrop, [key]: value })}
    />
  );
  // The limit of each field depends on its partner, which keeps the frame inside the picture. In a
  // picture 1920 wide, a frame of 800 can go up to X 1120, and from there its width cannot grow
  // beyond 800.
  const cropNumbers = () => (
    <>
      {cropField('X', 'x', 0, size.width - cropCrop.width)}
      {cropField('Y', 'y', 0, size.height - cropCrop.height)}
      {cropField(width, 'width', least, Math.min(size.width - cropCrop.x, maxWidth))}
      {cropField(height, 'height', least, Math.min(size.height - cropCrop.y, maxHeight))}
    </>
  );

  // One side gives the other, since a picture is never distorted.
  const aspect = size.width / size.height;
  // The largest width at which both sides fit the device, and never more than the picture has, so
  // scaling does not enlarge. With limits of 1920 by 800, a picture of 4000 by 2000 has an aspect
  // of 2 and gets min(1920, 1600, 4000) = 1600.
  const most = Math.min(maxWidth, Math.floor(maxHeight * aspect), size.width);
  // Rounds both sides to whole pixels and keeps them at 1 or more: a picture of 1000 by 2 scaled
  // to a width of 100 would have a height of 0.2, which rounds to 0 and is raised to 1.
  const setScale = (sideWidth: number, sideHeight: number) =>
    onChange({
      ...record,
      scaleCrop: { width: Math.max(Math.round(sideWidth), 1), height: Math.max(Math.round(sideHeight), 1) },
    });
  // Either field sets both sides. The height is limited through the width: a most of 1600 at an
  // aspect of 2 allows 800.
  const scaleNumbers = () => (
    <>
      <PixelField
        label={width}
        value={scaleCrop.width}
        min={1}
        max={most}
        onComplete={(sideWidth) => setScale(sideWidth, sideWidth / aspect)}
      />
      <PixelField
        label={height}
        value={scaleCrop.height}
        min={1}
        max={Math.floor(most / aspect)}
        onComplete={(sideHeight) => setScale(sideHeight * aspect, sideHeight)}
      />
    </>
  );

  const picture = <img src={preview} alt="" />;
  // Changing the mode writes operateType alone. The crop area and the scaled size stay in the
  // record, so each mode finds its numbers again.
  return (
    <div className="crop-editor">
      <PanelRadio
        tabArray={MODES}
        clickedIndex={operateType}
        onClick={(mode) => onChange({ ...record, operateType: mode })}
      />
      {isCrop ? (
        <CropFrame
          picture={size}
          frame={cropCrop}
          least={least}
          onMove={moveFrame}
          onEnd={() => setBeforeDrag(undefined)}
          onCancel={() => {
            // A cancel before the first move has nothing to restore. Clearing the value afterwards
            // lets the next drag store its own start.
            if (beforeDrag) setCrop(beforeDrag);
            setBeforeDrag(undefined);
          }}
        >
          {picture}
        </CropFrame>
      ) : (
        <div className="whole">{picture}</div>
      )}
      <div className="numbers">{isCrop ? cropNumbers() : scaleNumbers()}</div>
    </div>
  );
}

/**
 * onComplete hears just of values that differ from the present one, and min is 0 unless given.
 */
interface PixelFieldProps {
  label: string;
  value: number;
  min?: number;
  max: number;
  onComplete(value: number): void;
}

const PixelField = ({ label, min = 0, onComplete, ...field }: PixelFieldProps) => (
  <KitInputNumber
    {...field}
    min={min}
    aria-label={label}
    prefix={label}
    suffix="px"
    style={{ width: '100%' }}
    // A field that was only visited changes nothing: from a rounded height would follow another width.
    onComplete={(next) => next !== field.value && onComplete(next)}
  />
);
