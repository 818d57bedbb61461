// The choices in the panel for the borders of layers.
import type { KitIconName } from '../../kit/controls/iconFont';
import { listBorderTypes } from '../../veskos/foundation/enums/borderTypes';
import type { PageMessageId } from '../messages/lookup';
import { LayerBorderType, type ModelId } from './enums';

export interface BorderStyleOption {
  attr: LayerBorderType;
  title: PageMessageId;
  /** The style class of the button. */
  class: string;
  src: KitIconName;
}

/** The widths of a border, in the order of their rows. */
export const BORDER_SIZE_ATTRS = [
  { attr: 'hWidth', title: 'edit-layer-attr-layer-width' },
  { attr: 'vWidth', title: 'edit-layer-attr-layer-height' },
] as const satisfies readonly { attr: string; title: PageMessageId }[];

const { HARD_OUT, HARD_INNER, SOFT, HALO, HALO_IN, HALO_OUT } = LayerBorderType;

const NORMAL = { class: 'base-normal', src: 'icon-border-hard-out' } as const;

/** A list for each style, so that a panel can join those that its device has. */
export const BORDER_STYLE_OPTIONS = {
  HARD_OUT: [{ attr: HARD_OUT, title: 'border-hard-out', ...NORMAL }],
  HARD_INNER: [{ attr: HARD_INNER, title: 'border-hard-in', ...NORMAL }],
  SOFT: [{ attr: SOFT, title: 'border-soft', class: 'base-border-soft', src: 'icon-border-soft' }],
  HALO: [{ attr: HALO, title: 'border-halo', class: 'base-border-halo', src: 'icon-border-halo' }],
  HALO_IN: [{ attr: HALO_IN, title: 'border-halo-in', class: 'base-border-halo-in', src: 'icon-border-halo-in' }],
  HALO_OUT: [{ attr: HALO_OUT, title: 'border-halo-out', class: 'base-border-halo-out', src: 'icon-border-halo-out' }],
} as const satisfies Record<string, readonly BorderStyleOption[]>;

/** The border styles that a model offers, in the order of their buttons. Most models offer none. */
export function listBorderStyles(modelId: ModelId | undefined): readonly BorderStyleOption[] {
  const options: readonly BorderStyleOption[] = Object.values(BORDER_STYLE_OPTIONS).flat();
  return listBorderTypes(modelId).flatMap((type) => options.filter(({ attr }) => attr === type));
}
