import { useEffect, useMemo, useState } from 'react';
import { useDeviceStoresByKey } from '../../device/hooks/useDeviceStoresByKey';
import { getScreenLayers } from '../../device/layerRules/layerLookup';
import { RegionFlag } from '../../foundation/enums/deviceData';
import { OnOff } from '../../foundation/enums/screen';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { LedScreenShare } from '../../foundation/types/topology';
import { liveStreamsAtom } from '../../inputs/live/livePictures';
import { createPalette } from '../canvas/drawing/createPalette';
import type { WallPicture } from './diagram/WallView';

/** The cabinets still have to be seen under them. */
const ALPHA = 0.55;

/** The layers that are on air on these screens, with their live pictures. */
export function useLayerPictures(shares: readonly Pick<LedScreenShare, 'guid' | 'sn'>[]): readonly WallPicture[] {
  const snList = useMemo(() => [...new Set(shares.map(({ sn }) => sn))], [shares]);
  const [sections] = useDeviceStoresByKey(snList, DeviceStoreKey.layerList);
  const [palette, setPalette] = useState(createPalette);
  useEffect(() => liveStreamsAtom.subscribe(() => setPalette((old) => ({ ...old }))), []);
  return useMemo(
    () =>
      shares.flatMap(({ guid, sn }) =>
        getScreenLayers(guid, sections.find((one) => one.sn === sn)?.data, [RegionFlag.PGM])
          .filter(({ enable }) => enable === OnOff.on)
          .toSorted((a, b) => a.zorder - b.zorder)
          .map(({ window, source }): WallPicture => {
            const { picture, part } = palette.findSourcePicture(sn, source.general);
            return { rect: window, colour: '#FFFFFF', alpha: ALPHA, picture, part };
          }),
      ),
    [shares, sections, palette],
  );
}
