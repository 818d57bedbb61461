import type { Rectangle, Size } from '../../../common/geometry/shapes';
import { FieldRow } from '../../../kit/form/FieldRow';
import type { Field } from '../../../kit/form/section';
import type { Draft, DraftSection, useDraft } from '../../../kit/form/useDraft';
import { useSection } from '../../../kit/form/useSection';
import { getSizeOrDefault } from '../../device/geometry/sourceLayerSize';
import type { MessageId } from '../../foundation/messages/lookup';
import { CROP_MIN_SIZE } from '../../foundation/tables/canvasLimits';
import { toPlaceStyle } from '../../foundation/ui/toPlaceStyle';
import { SourcePicture } from '../../inputs/live/SourcePicture';
import type { LibrarySource } from '../../inputs/sources/librarySource';

/** A part of an input that is to become a source of its own. */
export interface NewCrop {
  name: string;
  /** The area in pixels of the input. */
  area: Rectangle;
  input: Size;
}

export function toNewCrop(source: LibrarySource): NewCrop {
  const input = getSizeOrDefault(source);
  return { name: '', area: { x: 0, y: 0, ...input }, input };
}

type CropField = Field<Draft<NewCrop>, NewCrop, MessageId>;

const toCorner = (axis: 'x' | 'y', side: keyof Size, labelId: MessageId): CropField => ({
  kind: 'number',
  path: `area.${axis}`,
  labelId,
  unit: { suffix: 'px' },
  range: ({ input }) => ({ min: 0, max: input[side] - CROP_MIN_SIZE }),
  // When the corner moves, the crop gets smaller rather than leave the input.
  complete: (crop) => ({
    ...crop,
    area: { ...crop.area, [side]: Math.min(crop.area[side], crop.input[side] - crop.area[axis]) },
  }),
});

const toSide = (axis: 'x' | 'y', side: keyof Size, labelId: MessageId): CropField => ({
  kind: 'number',
  path: `area.${side}`,
  labelId,
  unit: { suffix: 'px' },
  range: ({ input, area }) => ({ min: CROP_MIN_SIZE, max: input[side] - area[axis] }),
});

const CROP_AREA: DraftSection<NewCrop, MessageId> = {
  titleId: 'source-library-crop-new',
  fields: [
    toCorner('x', 'width', 'edit-layer-source-crop-x'),
    toCorner('y', 'height', 'edit-layer-source-crop-y'),
    toSide('x', 'width', 'edit-layer-source-crop-w'),
    toSide('y', 'height', 'edit-layer-source-crop-h'),
  ],
};

interface CropFieldsProps {
  source: LibrarySource;
  draft: ReturnType<typeof useDraft<NewCrop>>;
}

/** The area in numbers, and marked on the input's picture. */
export function CropFields({ source, draft }: CropFieldsProps) {
  const { rows } = useSection(draft.toSection(CROP_AREA), draft.things);
  const { area, input } = draft.value;
  return (
    <div className="crop-fields narrow-fields">
      <div className="whole" style={{ aspectRatio: input.width / input.height }}>
        <SourcePicture {...source} />
        <span style={toPlaceStyle(area, input)} />
      </div>
      {rows.map((row) => (
        <FieldRow key={row.state.unique} {...row} />
      ))}
    </div>
  );
}
