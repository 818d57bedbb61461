// What can be changed of layers in a preview. Boxes, fields and faders all change a thing by the same setting, so that none
// overtakes another.
import { toast } from '../../../../kit/toast/toast';
import { isSuccess } from '../../../../veskos/api/client/serviceReply';
import type { Body } from '../../../../veskos/api/contract/index';
import { parseResourceAssessReply } from '../../../../veskos/device/resources/resourceVerdict';
import { LayerResourceState } from '../../../../veskos/foundation/enums/source';
import { getLayerResourceMessageKey } from '../../../../veskos/foundation/tables/resourceMessages';
import type { DeviceRecord } from '../../../../veskos/foundation/types/device';
import { request } from '../../../client/request';
import { describeRefusal } from '../../../messages/describeRefusal';
import { formatMessage } from '../../../messages/lookup';
import { layerSetting } from './layerSetting';
import { findLookObstacle, findMoveObstacle } from './obstacles';

type Assessment = `PUT system/auxiliary/assess/layers-${'window' | 'source'}`;

/** Asks the device whether it has the resources for layers at other places, or with other sources. */
export async function fitsDevice<Name extends Assessment>(
  name: Name,
  device: DeviceRecord,
  body: Body<Name>,
): Promise<boolean> {
  const reply = await request(name, { device, body });
  const { resourceStatus } = parseResourceAssessReply(reply);
  if (resourceStatus === LayerResourceState.notOver) return true;
  toast.error(
    isSuccess(reply) ? formatMessage({ id: getLayerResourceMessageKey(resourceStatus) }) : describeRefusal(reply),
  );
  return false;
}

/** Where a layer is. Whoever also changes its size asks `findResizeObstacle` before. */
export const windowSetting = layerSetting('window', {
  check: (device, body) => fitsDevice('PUT system/auxiliary/assess/layers-window', device, body),
  send: (device, body) => request('PUT layers/window', { device, body }),
  findObstacle: findMoveObstacle,
});

export const borderSetting = layerSetting('border', {
  send: (device, body) => request('PUT layers/border', { device, body }),
  findObstacle: findLookObstacle,
});

/** The shape of a layer, and whether it is locked. */
export const aspectSetting = layerSetting('aspectRatio', {
  send: (device, entries) =>
    request('PUT layers/aspect-ratio', {
      device,
      body: entries.map(({ layerId, aspectRatio }) => ({ layerId, ...aspectRatio })),
    }),
});
