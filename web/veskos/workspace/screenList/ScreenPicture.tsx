import { useRef } from 'react';
import { getScreenLayers } from '../../device/layerRules/layerLookup';
import { isOnAll } from '../../device/screenRules/commonState';
import { RegionFlag } from '../../foundation/enums/deviceData';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useInView } from '../../foundation/ui/useInView';
import { SceneThumbnail } from '../../layers/SceneThumbnail';
import { usePicturedLayers } from '../../layers/screenLayers';

interface ScreenPictureProps {
  screen: ScreenRecord;
  region?: RegionFlag;
}

/**
 * A small picture of what a screen has on air, or in preview. It follows the layers only while it is in view: a large
 * project has more screens than a list can show.
 */
export function ScreenPicture({ screen, region = RegionFlag.PGM }: ScreenPictureProps) {
  const { guid, mosaic, physicalSize } = screen;
  const picture = useRef<HTMLSpanElement>(null);
  const isInView = useInView(picture);
  const layers = getScreenLayers(guid, usePicturedLayers(guid, isInView), [region]);
  const isBlack = region === RegionFlag.PGM && isOnAll(screen, ({ ftb }) => ftb.enable);
  return (
    <span className="picture" ref={picture}>
      <SceneThumbnail screen={mosaic.window} physicalSize={physicalSize} layers={isBlack ? [] : layers} />
    </span>
  );
}
