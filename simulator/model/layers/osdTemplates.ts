/*
 * Provides the starting list of text templates and turns a template into the OSD content of a
 * layer. Template positions count from the corner of a screen, and the corner is added only when a
 * template is used. The components come from the same builders that serve single texts.
 */
import type { Rectangle } from '../../../web/common/geometry/shapes';
import { OsdType } from '../../../web/veskos/foundation/enums/layer';
import { OnOff } from '../../../web/veskos/foundation/enums/screen';
import type { LayerRecord } from '../../../web/veskos/foundation/types/layer';
import type { LayerOsd, OsdComponent, OsdTemplate } from '../../../web/veskos/foundation/types/osd';
import { getScreen } from '../screens/lookups';
import { snapshot } from '../transact';
import { makeOsdComponent, OSD_CONTENTS } from './osdComponents';
import type { LayerHost } from './sections';

const { text, ticker, clock, weather } = OSD_CONTENTS;
const at = (x: number, y: number, width: number, height: number): Rectangle => ({ x, y, width, height });

/** The type size at which the date and the time fit beside each other. */
const SMALL = { fontSize: 48, lineSpace: 58 };

/**
 * The id and name are written twice, on the template and in its preset.
 */
const toTemplate = (id: number, name: string, components: OsdComponent[]): OsdTemplate => ({
  id,
  name,
  isUsed: OnOff.off,
  preset: {
    osdType: OsdType.TEXT,
    osdInfo: { text: { components } },
    preset: { id, isUsed: OnOff.off, name },
  },
});

/**
 * Builds new objects on each call. Component ids start again at 1 in each template and must differ
 * within it, because changeOsd finds a component by its id.
 */
export const seedOsdTemplates = (): OsdTemplate[] => [
  toTemplate(1, 'Headline', [makeOsdComponent(1, text('Welcome'), at(160, 80, 1600, 100))]),
  toTemplate(2, 'Clock', [makeOsdComponent(1, { ...clock(), ...SMALL }, at(1020, 40, 860, 80))]),
  toTemplate(3, 'Breaking news', [makeOsdComponent(1, ticker('Doors open at seven. '), at(0, 960, 1920, 100))]),
  toTemplate(4, 'Event board', [
    makeOsdComponent(1, text('Main stage\nTonight at eight'), at(60, 60, 800, 180)),
    makeOsdComponent(2, { ...clock(), ...SMALL }, at(1020, 60, 860, 80)),
    makeOsdComponent(3, { ...weather(), ...SMALL }, at(1020, 160, 860, 80)),
    makeOsdComponent(4, ticker('Please switch off your telephones. '), at(0, 960, 1920, 100)),
  ]),
];

/** Makes the text of a template for the screen of a layer, or a single text for source 0. */
export function makeTextOsd(device: LayerHost, layer: LayerRecord, templateId: number): LayerOsd {
  const template = device.osdTemplateList.find(({ id }) => id === templateId);
  // The layer's window already counts in screen coordinates, so this text is not shifted like
  // those of a template.
  const components = [makeOsdComponent(1, text('Text'), layer.window)];
  if (!template) return { osdType: OsdType.TEXT, osdInfo: { text: { components } } };
  // The shift below must not reach the stored template, or a second use would add the corner
  // twice. On a screen whose window starts at x = 1920, the headline at 160 lands at 2080, while
  // the template keeps 160.
  const osd = snapshot(template.preset);
  const { x, y } = getScreen(device, layer.layerIdObj.attachScreenId).mosaic.window;
  for (const { position } of osd.osdInfo.text?.components ?? []) {
    position.x += x;
    position.y += y;
  }
  // Marks the preset as used in the layer's content only; the entry in the template list is left
  // as it is.
  return { ...osd, preset: { id: template.id, isUsed: OnOff.on, name: template.name } };
}
