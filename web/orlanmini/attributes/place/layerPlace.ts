import { definePanelController } from '../../../veskos/foundation/panels/panelController';
import { useController } from '../../../veskos/foundation/panels/useController';
import type { PageMessageId } from '../../messages/lookup';
import type { NumberSettings } from '../FaderKnobAttrItem';

export type PlaceKey = 'x' | 'y' | 'width' | 'height';

/** The fields of the panel, as its form has them. One in which the layers differ has no value. */
export interface LayerPlaceValues {
  position: { x?: number; y?: number };
  size: { width?: number; height?: number };
}

interface PlaceField {
  paramKey: PlaceKey;
  parentField: { name: keyof LayerPlaceValues };
  title: 'X' | 'Y' | PageMessageId;
}

export const PLACE_FIELDS: readonly PlaceField[] = [
  { paramKey: 'x', parentField: { name: 'position' }, title: 'X' },
  { paramKey: 'y', parentField: { name: 'position' }, title: 'Y' },
  { paramKey: 'width', parentField: { name: 'size' }, title: 'edit-layer-attr-layer-width' },
  { paramKey: 'height', parentField: { name: 'size' }, title: 'edit-layer-attr-layer-height' },
];

export interface PlaceAttribute {
  value: number;
  min: number;
  max: number;
  /** Whether the selected layers have different values. */
  mixed?: boolean;
}

export type InitialPlace = Record<PlaceKey, PlaceAttribute>;

/** A form tells only of other values than it has. So it must not have the one that the operator may type for all. */
const toField = ({ value, mixed }: PlaceAttribute) => (mixed ? undefined : value);

export const toPlaceValues = ({ x, y, width, height }: InitialPlace): LayerPlaceValues => ({
  position: { x: toField(x), y: toField(y) },
  size: { width: toField(width), height: toField(height) },
});

/** The limits of a side with a locked ratio, which also depend on the room of the other side. */
export function limitLockedSide(key: PlaceKey, { width, height }: InitialPlace, aspect: number): NumberSettings {
  if (!aspect || (key !== 'width' && key !== 'height')) return {};
  const [own, other, factor] = key === 'width' ? [width, height, aspect] : [height, width, 1 / aspect];
  const min = Math.max(own.min, Math.ceil(other.min * factor));
  const max = Math.min(own.max, Math.floor(other.max * factor));
  return min <= max ? { min, max } : {};
}

/** Lets the owner of a panel for the place of layers drive it from outside. */
export const LayerPlaceController = definePanelController<{
  /** Shows these values, without telling the owner of a change. */
  setPlace(values: LayerPlaceValues): void;
  getPlace(): LayerPlaceValues;
}>('setPlace', 'getPlace');

export type LayerPlaceController = InstanceType<typeof LayerPlaceController>;

export const useLayerPlaceController = (given?: LayerPlaceController): LayerPlaceController =>
  useController(LayerPlaceController, given);
