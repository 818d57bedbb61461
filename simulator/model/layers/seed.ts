/*
 * Fills the layer part of a device when it is first set up: the layers of its show, the layout
 * templates, text templates, fonts and presets. The show is looked up by serial number and screen
 * id, and its layers go through the same adding functions as other layers. The work is done on a
 * host made of the device and the new sections, which share their lists, so layers added to the
 * host end up in the result.
 */
import { EditTargetKind, RegionFlag } from '../../../web/veskos/foundation/enums/deviceData';
import { LayerKeyFrameSpeed, LayerTemplateType, OsdType } from '../../../web/veskos/foundation/enums/layer';
import { OnOff, ScreenType } from '../../../web/veskos/foundation/enums/screen';
import { LayerSourceType } from '../../../web/veskos/foundation/enums/source';
import type { LayerKeyFrame, SourceReference } from '../../../web/veskos/foundation/types/layer';
import type { GridCell, LayerTemplate } from '../../../web/veskos/foundation/types/layerTemplate';
import type { Files } from '../machine';
import type { NodeSections } from '../nodes/sections';
import { isExtraDevice } from '../nodes/seed';
import { seedFonts } from '../pictures/fonts';
import { hasGallery } from '../pictures/gallery';
import { addBackgroundLayers, addLayer, addOsdLayer } from './addLayer';
import { showInOsd } from './changeSource';
import { isOsdLayer } from './findLayers';
import { seedOsdTemplates } from './osdTemplates';
import type { LayerHost, LayerSections, SourceHost } from './sections';
import { seedLayerPresets } from './seedLayerPresets';

/** A layer of the first show. Its place is counted from the corner of the device's share of the screen. */
type SeededLayer = [
  region: RegionFlag,
  name: string,
  source: SourceReference,
  x: number,
  y: number,
  width: number,
  height: number,
];

const { PGM, PVW } = RegionFlag;
/**
 * Given to each seeded device, and read by getScreenResources as the total for a card.
 */
const MAX_LAYERS_PER_SCREEN = 16;

const input = (sourceId: number) => ({ sourceId, sourceType: LayerSourceType.input });

/** The first show, by serial number and screen id, back to front. "Speaker" lies on both devices of "Main". */
const SHOW: Record<string, SeededLayer[]> = {
  'SIM30006A 1': [
    [PGM, 'Backdrop left', input(5), 0, 0, 1920, 1080],
    [PGM, 'Slides left', input(3), 80, 80, 1120, 630],
    [PGM, 'Audience', input(2), 80, 750, 448, 252],
    [PGM, 'Remote guest', input(10), 568, 750, 448, 252],
    [PGM, 'Speaker', input(1), 1280, 180, 1280, 720],
    [PVW, 'Keynote', input(3), 160, 90, 1600, 900],
    [PVW, 'Presenter', input(1), 1240, 680, 480, 270],
  ],
  'SIM30006B 1': [
    [PGM, 'Backdrop right', input(5), 0, 0, 1920, 1080],
    [PGM, 'Slides right', input(3), 720, 80, 1120, 630],
    [PGM, 'Interpreter', input(2), 1392, 750, 448, 252],
    [PGM, 'Speaker', input(1), -640, 180, 1280, 720],
    [PVW, 'Panel', input(2), 160, 90, 1600, 900],
  ],
  'SIM30006A 2': [[PGM, 'Close-up', input(1), 0, 0, 1920, 1080]],
  'SIM30006B 2': [[PGM, 'Close-up', input(1), 0, 0, 1920, 1080]],
  'SIM30006A 3': [[PGM, 'Slides', input(3), 0, 0, 1920, 1080]],
  'SIM30006A 4': [
    [PGM, 'Preview', { sourceId: 1, sourceType: LayerSourceType.PVW }, 0, 0, 960, 540],
    [PGM, 'Programme', { sourceId: 1, sourceType: LayerSourceType.PGM }, 960, 0, 960, 540],
    ...[0, 1, 2, 3].map(
      (place): SeededLayer => [PGM, `Window ${place + 1}`, input(place + 1), place * 480, 540, 480, 270],
    ),
  ],
  'SIM25116A 1': [
    [PGM, 'Backdrop', input(1), 0, 0, 1920, 1080],
    [PGM, 'Speaker', input(2), 1200, 80, 640, 360],
    [PGM, 'Lower third', { sourceId: 4, sourceType: LayerSourceType.pictureOSD }, 240, 800, 1440, 240],
  ],
  'SIM30006M 1': [[PGM, 'Overview', input(1), 0, 0, 3840, 2160]],
  'SIM30006M 3': [1006, 1007, 1008].map(
    (sourceId, place): SeededLayer => [
      PVW,
      `Camera ${place + 1}`,
      { sourceId, sourceType: LayerSourceType.IPC },
      ...([place * 1280, 180, 1280, 720] as const),
    ],
  ),
  'SIM28942M 1': [[PGM, 'Rehearsal', input(1), 0, 0, 1920, 1080]],
  'SIM28942M 2': [[PGM, 'Score', input(3), 0, 0, 1920, 1080]],
  'SIM29974M 1': [[PGM, 'Cameras', input(1), 0, 0, 1920, 1080]],
  'SIM25116B 1': [[PGM, 'Welcome', input(1), 0, 0, 1920, 1080]],
};

/**
 * The layers that travel to air, by name: each from the window of the programme's layer with the same number. Times are
 * thousandths of the effect.
 */
const KEY_FRAMES: Partial<Record<string, Pick<LayerKeyFrame, 'speedType' | 'startTime' | 'animationTime'>>> = {
  Presenter: { speedType: LayerKeyFrameSpeed.eased, startTime: 200, animationTime: 800 },
  Panel: { speedType: LayerKeyFrameSpeed.linear, startTime: 0, animationTime: 1000 },
};

/**
 * Rows and columns count from 0, and one span serves both directions, so these cells are always
 * square in grid units.
 */
const cell = (row: number, column: number, span = 1): GridCell => ({ row, column, rowSpan: span, columnSpan: span });

/**
 * An even grid is described by its rows and columns alone, so `cells` stays empty. Margins and gap
 * start at 0, which lets the windows touch.
 */
function grid(moduleType: EditTargetKind, templateId: number, row: number, column: number): LayerTemplate {
  return {
    templateId,
    templateIdObj: { type: LayerTemplateType.DEFAULT, moduleType },
    layout: [{ type: LayerTemplateType.ALL, row, column }],
    cells: [],
    combinationData: [],
    margin: { left: 0, top: 0, right: 0, bottom: 0 },
    cellGap: 0,
    radius: 0,
  };
}

/**
 * The same five ids are used for each module, so a template is told apart by id and moduleType
 * together. The fifth lays a cell of 2 by 2 in the top left corner of a 3 by 3 grid and five
 * single cells around it: 4 + 5 = 9 places, all filled.
 */
const seedTemplates = (moduleType: EditTargetKind): LayerTemplate[] => [
  grid(moduleType, 1, 1, 1),
  grid(moduleType, 2, 1, 2),
  grid(moduleType, 3, 2, 2),
  grid(moduleType, 4, 3, 3),
  {
    ...grid(moduleType, 5, 3, 3),
    templateIdObj: { type: LayerTemplateType.CUSTOMER, moduleType },
    cells: [cell(0, 0, 2), cell(0, 2), cell(1, 2), cell(2, 0), cell(2, 1), cell(2, 2)],
  },
];

/** Adds the layer for texts, which every device that can show them has. It is off until somebody needs it. */
function addIdleOsd(device: LayerHost): void {
  const screen = device.screenList.find(({ screenIdObj }) => screenIdObj.type === ScreenType.normal);
  // Skips a device that already has an OSD layer, such as one whose show has a picture OSD.
  if (!screen || !hasGallery(device) || device.layerList.some(isOsdLayer)) return;
  const source = { sourceId: 0, sourceType: LayerSourceType.textOSD };
  const layer = addOsdLayer(device, screen, PGM, { source, window: screen.mosaic.window });
  // An empty component list, not a missing one, so that changeOsd has a text to put components
  // into.
  layer.osd = { osdType: OsdType.TEXT, osdInfo: { text: { components: [] } } };
  layer.enable = OnOff.off;
}

/**
 * The device comes without its text templates, because they are made here and joined to it in
 * `host`.
 */
export function seedLayers(device: Omit<NodeSections & SourceHost, 'osdTemplateList'>, files: Files): LayerSections {
  const sections: LayerSections = {
    layerList: [],
    selectedLayerIds: [],
    maxLayersPerScreen: MAX_LAYERS_PER_SCREEN,
    layerPresetList: [],
    mvrTemplateList: [...seedTemplates(EditTargetKind.LAYER), ...seedTemplates(EditTargetKind.MVR)],
    osdFontList: seedFonts(files),
    osdTemplateList: seedOsdTemplates(),
  };
  // The spread copies only the references: `host.layerList` and `sections.layerList` are one
  // array. Layers must be pushed into it, since a new list assigned to `host` would not reach the
  // returned sections.
  const host = { ...device, ...sections };
  // An extra device shows what the first one shows.
  const sn = isExtraDevice(device.baseInfo.sn) ? 'SIM30006A' : device.baseInfo.sn;
  for (const screen of device.screenList) {
    // The first output marks the corner of this device's share, and a screen without outputs uses
    // its whole window. If two shares start at x = 0 and x = 1920, "Speaker" lies at 0 + 1280 on
    // the first and 1920 - 640 = 1280 on the second, so both halves meet.
    const corner = screen.mosaic.outputs[0]?.pos ?? screen.mosaic.window;
    // A screen without an entry in the show gets no layers in this loop, but still reaches
    // addBackgroundLayers.
    for (const [region, name, source, x, y, width, height] of SHOW[`${sn} ${screen.screenId}`] ?? []) {
      const window = { x: corner.x + x, y: corner.y + y, width, height };
      const isOsd = source.sourceType === LayerSourceType.pictureOSD;
      const layer = (isOsd ? addOsdLayer : addLayer)(host, screen, region, { name, source, window });
      if (isOsd) showInOsd(host, layer, source);
      // The name alone is not enough: a layer in the programme gets no key frame even when its
      // name is in the table.
      const travel = region === PVW && KEY_FRAMES[name];
      if (travel) layer.keyFrame = { enable: OnOff.on, ...travel };
    }
    addBackgroundLayers(host, screen);
  }
  // Has to follow the loop, because it looks for an OSD layer among those already added.
  addIdleOsd(host);
  // The presets are made last, since they are given the first layer of the finished list, which is
  // undefined when no layer was added.
  return { ...sections, layerPresetList: seedLayerPresets(sn, sections.layerList[0]) };
}
