import { definePanelController } from '../../../veskos/foundation/panels/panelController';
import { useController } from '../../../veskos/foundation/panels/useController';
import type { LayerBorderValue } from './layerBorder';

/** Lets the owner of a border panel drive it from outside. */
export const LayerBorderController = definePanelController<{
  /** Lays these over the shown border. */
  setBorder(values: Partial<LayerBorderValue>): void;
  getBorder(): LayerBorderValue;
  /** Shows the newest initial values. */
  resetBorder(): void;
  /** Shows a black inner border without a width. */
  clearBorder(): void;
}>('setBorder', 'getBorder', 'resetBorder', 'clearBorder');

export type LayerBorderController = InstanceType<typeof LayerBorderController>;

export const useLayerBorderController = (given?: LayerBorderController): LayerBorderController =>
  useController(LayerBorderController, given);
