import { isStacked, listLayers } from '../../simulator/model/layers/findLayers';
import type { SimulatedService } from '../../simulator/SimulatedService';
import type { Rectangle } from '../../web/common/geometry/shapes';
import { LayerTypeBit, RegionFlag } from '../../web/veskos/foundation/enums/deviceData';
import { LayerSourceType } from '../../web/veskos/foundation/enums/source';
import type { OtherConsole } from '../support/otherConsole';
import { rect } from '../support/rect';

/** A source of a single link. A card carries only a few layers with a 4K source. */
export const SINGLE_LINK_INPUT = 4;

/** The places of sixteen layers, in the preview and in the programme, which makes 32 layers a screen. */
export const WINDOWS = Array.from({ length: 16 }, (_, at) =>
  rect(40 + (at % 4) * 440, 30 + Math.floor(at / 4) * 240, 512, 288),
);

interface Show {
  service: SimulatedService;
  send: OtherConsole['send'];
}

/** Gives both regions of a screen these layers on one of its devices, and removes those that were there. */
export function fillScreen({ service, send }: Show, sn: string, screenId: number, windows: Rectangle[]): void {
  const device = service.state.devices[sn];
  const old = device ? listLayers(device, screenId).filter(isStacked) : [];
  send(
    sn,
    'DELETE layers',
    old.map(({ layerId }) => ({ layerId })),
  );
  const general = { sourceId: SINGLE_LINK_INPUT, sourceType: LayerSourceType.input };
  for (const sceneType of [RegionFlag.PVW, RegionFlag.PGM]) {
    const layerIdObj = { type: LayerTypeBit.normal, sceneType, attachScreenId: screenId };
    send(
      sn,
      'PUT layers/create',
      windows.map((window) => ({ layerIdObj, window, source: { general } })),
    );
  }
}
