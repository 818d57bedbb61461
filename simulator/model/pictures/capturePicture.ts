/*
 * Turns what an interface or a screen shows into a new picture of the device. Either one becomes a
 * view, which is a size with a motif that gives the colour at a point. The capture then starts a
 * transfer, and the callback handed to it paints the motif, encodes it as PNG and keeps the file.
 */
import type { Size } from '../../../web/common/geometry/shapes';
import type { Body } from '../../../web/veskos/api/contract/index';
import { RegionFlag } from '../../../web/veskos/foundation/enums/deviceData';
import { getInterface } from '../interfaces/lookups';
import { isStacked, listLayers } from '../layers/findLayers';
import { refuse } from '../Refusal';
import { getScreen } from '../screens/lookups';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import { encodePng } from './imaging/codecs';
import { sourceMotif } from './imaging/motifs';
import { BLACK, type Motif, paintSmall } from './imaging/raster';
import { CAPTURE, startTransfer } from './transfers';

/**
 * The coordinates of a motif are fractions of its width and height, from 0 up to but not including
 * 1, so a source can fill a window of any size.
 */
type View = Size & { motif: Motif };

export function capturePicture(step: Step, device: DeviceState, asked: Body<'POST picture/capture'>): void {
  const { width, height, motif } =
    'screenId' in asked ? viewScreen(device, asked.screenId) : viewInterface(device, asked.interfaceId);
  const pictureId = device.lastPictureId + 1;
  const general = { name: asked.name ?? `Capture-${pictureId}`, width, height };
  // The view is complete before the transfer starts. Whenever the callback runs, it paints the
  // windows and sources as they were at the request.
  startTransfer(step, device, CAPTURE, { pictureId, pictureObj: { type: asked.type }, general }, () =>
    step.machine.files.keep(encodePng(paintSmall(general, motif)), 'png'),
  );
}

function viewInterface(device: DeviceState, interfaceId: number): View {
  const { width, height } = getInterface(device, interfaceId).actualThumbTiming;
  return width > 0 ? { width, height, motif: sourceMotif(interfaceId) } : refuse('the interface has no signal');
}

/** The programme of a screen, with its layers as plain windows without effects. */
function viewScreen(device: DeviceState, screenId: number): View {
  const screen = getScreen(device, screenId).mosaic.window;
  const frontToBack = listLayers(device, screenId, RegionFlag.PGM)
    .filter((layer) => isStacked(layer) && layer.enable)
    .sort((a, b) => b.zorder - a.zorder)
    .map(({ window, source }) => ({ ...window, motif: sourceMotif(source.general.sourceId) }));
  const { x: left, y: top, width, height } = screen;

  const motif: Motif = (x, y) => {
    // The layers are sorted by falling zorder, so the first one that covers the point hides those
    // below it.
    for (const layer of frontToBack) {
      // Maps a point of the screen into the layer. On a screen at 0 that is 1920 wide, x = 0.75 is
      // pixel 1440, which lies at 0.5 of a layer that starts at 960 and is 960 wide. Where two
      // layers touch, the shared edge belongs to the one that starts there.
      const across = (left + x * width - layer.x) / layer.width;
      const down = (top + y * height - layer.y) / layer.height;
      if (across >= 0 && across < 1 && down >= 0 && down < 1) return layer.motif(across, down);
    }
    return BLACK;
  };
  return { width, height, motif };
}
