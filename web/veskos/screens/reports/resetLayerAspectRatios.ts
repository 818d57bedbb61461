import { putLayersAspectRatio } from '../../api/endpoints/layers';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { LayerAspectRatio } from '../../foundation/enums/layer';
import { OnOff } from '../../foundation/enums/screen';
import { logger } from '../../foundation/logging/logger';
import { readDeviceLayerList } from '../../foundation/stores/readDeviceSections';
import { repeatLayerChange } from '../../layers/actions/editRequests';
import { refTo } from '../../layers/actions/layerRefs';

/** A fixed ratio that was meant in physical units does not hold in pixels. The windows stay as they are. */
export async function resetLayerAspectRatios(guid: string, sn: string): Promise<void> {
  const listFixed = () =>
    readDeviceLayerList(sn)
      .filter(
        ({ layerIdObj: { screenGuid, type }, enable }) => screenGuid === guid && enable && type !== LayerTypeBit.echo,
      )
      .filter(({ aspectRatio: { aspectRatio, locked } }) => aspectRatio !== LayerAspectRatio.Custom || locked);
  const meant = new Set(listFixed().map(({ aspectRatio }) => aspectRatio));
  // A ratio that is set meanwhile is another record, and must not be lost.
  const listLeft = () =>
    listFixed()
      .filter(({ aspectRatio }) => meant.has(aspectRatio))
      .map(({ layerId }) => ({ layerId, aspectRatio: LayerAspectRatio.Custom, locked: OnOff.off }));
  const refs = listLeft().map(({ layerId }) => refTo({ sn, layerId }));
  if (refs.length === 0) return;
  // The pictures stay as they are, so nothing bars this on air.
  const failure = await repeatLayerChange(
    refs,
    () => putLayersAspectRatio(listLeft(), { sn }),
    () => undefined,
    { isStillMeant: () => listLeft().length > 0 },
  );
  if (failure && listLeft().length > 0)
    logger.warn('[screens] the aspect ratios were not reset', { guid, sn, failure });
}
