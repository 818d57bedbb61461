import { useEffect, useMemo, useState } from 'react';
import { useDeviceStoresByKey } from '../../device/hooks/useDeviceStoresByKey';
import { coversWindow, listDrawnLayers } from '../../device/layerRules/drawnLayers';
import { getScreenLayers } from '../../device/layerRules/layerLookup';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { LayerSourceType } from '../../foundation/enums/source';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { LedScreenShare } from '../../foundation/types/topology';
import { toCssColour } from '../../foundation/utils/cssColours';
import { createPalette } from '../canvas/drawing/createPalette';
import { watchSourcePictures } from '../canvas/drawing/watchSourcePictures';
import type { WallPicture } from './diagram/WallView';

/** The opacity of the pictures. The cabinets still have to be seen under them. */
const ALPHA = 0.55;

/** The layers that are on air on these screens, with their pictures. Texts are left out, and so cover nothing. */
export function useLayerPictures(shares: readonly Pick<LedScreenShare, 'guid' | 'sn'>[]): readonly WallPicture[] {
  const snList = useMemo(() => [...new Set(shares.map(({ sn }) => sn))], [shares]);
  const [sections] = useDeviceStoresByKey(snList, DeviceStoreKey.layerList);
  const [palette, setPalette] = useState(createPalette);
  useEffect(() => watchSourcePictures(() => setPalette((old) => ({ ...old }))), []);
  return useMemo(
    () =>
      shares.flatMap(({ guid, sn }) =>
        listDrawnLayers(getScreenLayers(guid, sections.find((one) => one.sn === sn)?.data, [RegionFlag.PGM]))
          .filter(coversWindow)
          .map(({ window, source }): WallPicture => {
            const { colorInfo, general } = source;
            if (general.sourceType === LayerSourceType.solidColorBKG && colorInfo) {
              return { rect: window, colour: toCssColour(colorInfo), alpha: ALPHA };
            }
            const { picture, part } = palette.findSourcePicture(sn, general);
            return { rect: window, colour: '#FFFFFF', alpha: ALPHA, picture, part };
          }),
      ),
    [shares, sections, palette],
  );
}
