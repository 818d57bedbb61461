import { putLayersAspectRatio } from '../../api/endpoints/layers';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { LayerAspectRatio } from '../../foundation/enums/layer';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import { tagSequence } from '../../foundation/ids/tagSequence';
import { logger } from '../../foundation/logging/logger';
import { readDeviceLayerList } from '../../foundation/stores/readDeviceSections';
import { repeatLayerChange } from '../../layers/actions/editRequests';
import { refTo } from '../../layers/actions/layerRefs';

/** A fixed ratio that was meant in physical units does not hold in pixels. The windows stay as they are. */
export async function resetLayerAspectRatios(guid: string, sn: string): Promise<void> {
  const body = readDeviceLayerList(sn)
    .filter(
      ({ layerIdObj: { screenGuid, type }, enable }) => screenGuid === guid && enable && type !== LayerTypeBit.echo,
    )
    .filter(({ aspectRatio: { aspectRatio, locked } }) => aspectRatio !== LayerAspectRatio.Custom || locked)
    .map(({ layerId }) => ({ layerId, aspectRatio: LayerAspectRatio.Custom, locked: OnOff.off }));
  if (body.length === 0) return;
  const refs = body.map(({ layerId }) => refTo({ sn, layerId }));
  const findNewest = () => tagSequence.current(DeviceReportTag.layerAspectRatioTag);
  const newest = findNewest();
  // The pictures stay as they are, so nothing bars this on air. A ratio that is set meanwhile must not be lost.
  const failure = await repeatLayerChange(
    refs,
    () => putLayersAspectRatio(body, { sn }),
    () => undefined,
    { isStillMeant: () => findNewest() === newest },
  );
  if (failure) logger.warn('[screens] the aspect ratios were not reset', { guid, sn, failure });
}
