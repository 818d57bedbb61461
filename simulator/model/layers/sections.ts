import type { LayerRecord } from '../../../web/veskos/foundation/types/layer';
import type { LayerPresetRecord } from '../../../web/veskos/foundation/types/layerPreset';
import type { LayerTemplate } from '../../../web/veskos/foundation/types/layerTemplate';
import type { OsdFont, OsdTemplate } from '../../../web/veskos/foundation/types/osd';
import type { InterfaceSections } from '../interfaces/sections';
import type { NodeSections } from '../nodes/sections';
import type { PictureSections } from '../pictures/sections';
import type { ScreenSections } from '../screens/sections';
import type { SystemSections } from '../system/sections';

export interface LayerSections {
  layerList: LayerRecord[];
  selectedLayerIds: number[];
  /** The largest number of layers on each card, in each region of a screen. See `cardResources.ts`. */
  maxLayersPerScreen: number;
  layerPresetList: LayerPresetRecord[];
  /** The templates of both modules: layer layouts and multiviewer layouts. */
  mvrTemplateList: LayerTemplate[];
  osdTemplateList: OsdTemplate[];
  osdFontList: OsdFont[];
}

/** The parts of a device that say what a layer can show and lie on. */
export type SourceHost = InterfaceSections &
  PictureSections &
  ScreenSections &
  SystemSections &
  Pick<LayerSections, 'osdTemplateList'>;

/** All that the rules for layers need to know of a device, so that the seeds can use them too. */
export type LayerHost = SourceHost & LayerSections & Pick<NodeSections, 'baseInfo'>;
