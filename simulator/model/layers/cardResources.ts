import type { LayerSections } from './sections';

/**
 * What an output card carries in each region of a screen, besides its layers. The feature descriptions say the same.
 */
export const CARD_RESOURCES = { units: 28, mainLayers: 6, cutLayers: 4 };

const LAYER_LIMIT = /(<LayerCount LayerType="2" Count=")\d+/g;

/** Puts the layer limit that the device has now into the description of a card. */
export const withLayerLimit = (document: string, { maxLayersPerScreen }: Pick<LayerSections, 'maxLayersPerScreen'>) =>
  document.replace(/<LayerTypeCounts>.*?<\/LayerTypeCounts>/gs, (counts) =>
    counts.replace(LAYER_LIMIT, `$1${maxLayersPerScreen}`),
  );
