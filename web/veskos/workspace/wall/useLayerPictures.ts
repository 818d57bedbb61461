/*
 * Joins three live inputs into one list of wall pictures: the layer lists of the devices, the
 * source pictures in the palette, and the echo streams that feed them. A change in the shares, the
 * layer lists or the palette recomputes the list.
 */
import { useEffect, useMemo, useState } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { useDeviceStoresByKey } from '../../device/hooks/useDeviceStoresByKey';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import type { LedScreenShare } from '../../foundation/types/topology';
import { stopAll } from '../../foundation/utils/stopAll';
import { openEchoConnect } from '../../inputs/live/VideoEchoManager';
import { useEditorStore } from '../../layers/layerEditorStore';
import { listEchoedDevices } from '../../layers/lookups/shownSources';
import { createPalette } from '../canvas/drawing/createPalette';
import { watchSourcePictures } from '../canvas/drawing/watchSourcePictures';
import type { WallPicture } from './diagram/WallView';
import { toWallPictures } from './toWallPictures';

/** The pictures of the layers that are on air on these screens. Their streams run for as long as they are shown. */
export function useLayerPictures(shares: readonly LedScreenShare[]): readonly WallPicture[] {
  const snList = useMemo(() => [...new Set(shares.map(({ sn }) => sn))], [shares]);
  const [sections] = useDeviceStoresByKey(snList, DeviceStoreKey.layerList);
  const [palette, setPalette] = useState(createPalette);
  // The copy has a new identity, which is what makes the memo below run again when a source
  // picture changes.
  useEffect(() => watchSourcePictures(() => setPalette((old) => ({ ...old }))), []);
  // The selector builds a new array each time; the shallow comparison keeps the old one while its
  // entries are equal, so the effect below does not reopen the streams.
  const echoed = useEditorStore(useShallow(() => listEchoedDevices(shares.map(({ guid }) => guid))));
  useEffect(() => stopAll(...echoed.map(openEchoConnect)), [echoed]);
  return useMemo(
    () => shares.flatMap((share) => toWallPictures(share, sections.find(({ sn }) => sn === share.sn)?.data, palette)),
    [shares, sections, palette],
  );
}
