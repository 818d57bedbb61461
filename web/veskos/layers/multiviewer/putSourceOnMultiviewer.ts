import type { SourceItem } from '../../device/sources/sourceItems';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { LayerSourceType } from '../../foundation/enums/source';
import { isInTheWay } from '../actions/isInTheWay';
import { dropSourceOnScreen } from '../drop/dropSource';
import { findEditorScreen } from '../lookups/findEditorScreen';
import { readScreenLayers } from '../screenLayers';
import { findReplaceFlaw, placeMvrWindow } from './dropRules';
import { activeScreenGuidAtom } from './editedMultiviewer';
import { findWindowFlaw } from './windowRules';

/** The step in which free places are looked for, as a share of the screen. */
const STEP_SHARE = 1 / 16;

/**
 * Puts a source on the multiviewer without a pointer, for operators who work by keyboard: into the first empty window
 * that takes it, or else into a new one at the first free place.
 */
export async function putSourceOnMultiviewer(source: SourceItem): Promise<boolean> {
  const screen = findEditorScreen(activeScreenGuidAtom.get());
  if (!screen) return false;
  const { guid, mosaic } = screen;
  const place = { guid, sceneType: RegionFlag.PGM };
  const windows = readScreenLayers(guid);
  const empty = windows.find(
    (layer) => layer.source.general.sourceType === LayerSourceType.empty && !findReplaceFlaw(source, layer),
  );
  if (empty) {
    const { x, y } = empty.window;
    return dropSourceOnScreen(source, { ...place, point: { x, y }, layer: { sn: empty.sn, id: empty.layerId } });
  }

  const others = windows.map(({ window }) => window);
  const { x: left, y: top, width, height } = mosaic.window;
  const steps = Array.from({ length: 1 / STEP_SHARE }, (_, at) => at * STEP_SHARE);
  const points = steps.flatMap((down) =>
    steps.map((across) => ({ x: Math.round(left + across * width), y: Math.round(top + down * height) })),
  );
  const point = points.find((at) => !findWindowFlaw(placeMvrWindow(source, screen, at), mosaic.window, others));
  return point ? dropSourceOnScreen(source, { ...place, point }) : !isInTheWay('mvr-layer-overlap-tips-position');
}
