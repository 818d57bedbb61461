/*
 * Counts, for each region of a screen, how many layers use each output card. The windows are read
 * afresh at each call, so the counts follow the current state and nothing is stored.
 */
import { ScreenType } from '../../../web/veskos/foundation/enums/screen';
import type { ScreenResources } from '../../../web/veskos/foundation/types/layer';
import type { DeviceScreenInfo, MosaicOutput } from '../../../web/veskos/foundation/types/screen';
import { MAIN_SLOT } from '../nodes/deviceModels';
import { isStacked, listLayers, listRegions } from './findLayers';
import { listCoveredOutputs } from './layerWindows';
import type { LayerHost } from './sections';

/** A layer takes one place on every output card that it lies on. The main card drives all of an LED screen. */
export function getScreenResources(device: LayerHost, screen: DeviceScreenInfo): ScreenResources {
  // Several outputs on one card give the same slot more than once, which the set and `includes`
  // below even out.
  const listSlots = (outputs: MosaicOutput[]) =>
    screen.screenIdObj.type === ScreenType.LED
      ? [MAIN_SLOT]
      : device.interfaceList
          .filter(({ interfaceId }) => outputs.some((output) => output.interfaceId === interfaceId))
          .map(({ interfaceIdObj }) => interfaceIdObj.slotId);

  const resources = listRegions(screen).map((sceneType) => {
    const slotsByLayer = listLayers(device, screen.screenId, sceneType)
      .filter(isStacked)
      .map(({ window }) => listSlots(listCoveredOutputs(screen, window)));
    const subcards = [...new Set(listSlots(screen.mosaic.outputs))].map((slotId) => {
      // A layer across slots 1 and 2 counts once on each: with a second layer on slot 2 alone, the
      // counts are 1 and 2.
      const usedCount = slotsByLayer.filter((slots) => slots.includes(slotId)).length;
      return { slotId, totalCount: device.maxLayersPerScreen, usedCount, mainUsedCount: usedCount };
    });
    return { sceneType, subcards };
  });
  return { screenGuid: screen.guid, screenId: screen.screenId, resources };
}
