import { RegionFlag } from '../../../web/veskos/foundation/enums/deviceData';
import { PresetLoadType, SceneDisplayType, SwitchEffectType } from '../../../web/veskos/foundation/enums/presets';
import { ScreenType } from '../../../web/veskos/foundation/enums/screen';
import { LayerSourceType } from '../../../web/veskos/foundation/enums/source';
import type { DeviceScreenInfo } from '../../../web/veskos/foundation/types/screen';
import { addBackgroundLayers, addLayer } from '../layers/addLayer';
import { isStacked, listLayers } from '../layers/findLayers';
import { overlaps } from '../layers/layerWindows';
import type { LayerHost } from '../layers/sections';
import type { NodeSections } from '../nodes/sections';
import { isBesideShow } from '../nodes/seed';
import type { PresetSections } from './sections';
import { showPreset, updateCurrentRegions } from './shownPresets';
import { storePreset } from './storePreset';

/** A layer at its place, in pixels of the whole screen. */
type Box = [name: string, inputId: number, x: number, y: number, width: number, height: number];

interface Look {
  name: string;
  fadeMs: number;
  /** The region that shows this look at the start. Its layers are taken as they are, without boxes. */
  shownIn?: RegionFlag.PGM | RegionFlag.PVW;
  /** The layers, back to front, on the shared screen and on the wing. A screen without boxes is left out. */
  main: Box[];
  wing?: Box[];
  /** The first serial of a relative preset's layers, above those of the other looks. */
  overlayFrom?: number;
}

const LOOKS: Look[] = [
  { name: 'Opening', fadeMs: 1000, shownIn: RegionFlag.PGM, main: [], wing: [] },
  { name: 'Keynote', fadeMs: 500, shownIn: RegionFlag.PVW, main: [] },
  {
    name: 'Panel talk',
    fadeMs: 500,
    main: [
      ['Backdrop', 7, 0, 0, 3840, 1080],
      ['Host', 1, 64, 292, 880, 495],
      ['Guest', 2, 1008, 292, 880, 495],
      ['Wide shot', 4, 1952, 292, 880, 495],
      ['Remote guest', 10, 2896, 292, 880, 495],
    ],
  },
  {
    name: 'Slides and speaker',
    fadeMs: 500,
    main: [
      ['Slides', 3, 1024, 36, 1792, 1008],
      ['Speaker left', 1, 96, 306, 832, 468],
      ['Speaker right', 1, 2912, 306, 832, 468],
    ],
    wing: [['Slides', 3, 0, 0, 1920, 1080]],
  },
  { name: 'Film', fadeMs: 2000, main: [['Film', 5, 0, 0, 3840, 1080]], wing: [['Ambience', 7, 0, 0, 1920, 1080]] },
  {
    name: 'Name captions',
    fadeMs: 300,
    overlayFrom: 9,
    main: [
      ['Caption left', 6, 160, 840, 1600, 180],
      ['Caption right', 6, 2080, 840, 1600, 180],
    ],
  },
];

/** Makes the presets of the show, on devices that have a main screen and a wing. */
export function seedPresets(device: NodeSections & LayerHost): PresetSections {
  const presets: PresetSections = { presetList: [], savedPresetCount: 0, shownPresets: [] };
  const [main, wing] = device.screenList.filter(({ type }) => type === ScreenType.normal);
  if (!main || !wing || isBesideShow(device.baseInfo.sn)) return presets;

  for (const [index, look] of LOOKS.entries()) {
    const region = look.shownIn ?? RegionFlag.PVW;
    const screens = look.wing ? [main, wing] : [main];
    const stage = look.shownIn ? device : { ...device, layerList: [] };
    if (!look.shownIn) {
      arrange(stage, main, look.main, look.overlayFrom);
      arrange(stage, wing, look.wing ?? []);
    }
    const { guid } = storePreset(presets, stage, {
      serial: index + 1,
      name: look.name,
      type: SceneDisplayType.controlledScreens,
      loadType: look.overlayFrom ? PresetLoadType.relative : PresetLoadType.absolute,
      sourceRegion: region,
      switchEffect: { type: SwitchEffectType.FADE, time: look.fadeMs },
      screens: screens.map((screen) => ({ guid: screen.guid, layers: listStack(stage, screen) })),
    });
    if (look.shownIn) for (const { screenId } of screens) showPreset(presets, screenId, region, guid);
  }
  updateCurrentRegions(presets);
  return presets;
}

/** The layers of a device: the boxes on its outputs, under the same serials as on the others. */
function arrange(stage: LayerHost, screen: DeviceScreenInfo, boxes: Box[], firstSerial = 1): void {
  for (const [index, [name, sourceId, x, y, width, height]] of boxes.entries()) {
    const window = { x, y, width, height };
    if (!overlaps(window, screen.mosaic.window)) continue;
    const layer = addLayer(stage, screen, RegionFlag.PVW, {
      name,
      window,
      source: { sourceId, sourceType: LayerSourceType.input },
    });
    layer.serial = firstSerial + index;
    layer.zorder += firstSerial - 1;
  }
  addBackgroundLayers(stage, screen);
}

const listStack = (stage: LayerHost, { screenId }: DeviceScreenInfo) =>
  listLayers(stage, screenId, RegionFlag.PVW)
    .filter(isStacked)
    .map(({ serial, layerIdObj }) => ({ serial, type: layerIdObj.type }));
