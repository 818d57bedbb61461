// The settings of layers in a preview. Boxes, fields and faders all change a thing by the same setting, so that none
// overtakes another.
import { toast } from '../../../../kit/toast/toast';
import { isSuccess } from '../../../../veskos/api/client/serviceReply';
import type { Body } from '../../../../veskos/api/contract/index';
import { addCutCompanionWindows } from '../../../../veskos/device/layerRules/cutCompanions';
import { parseResourceAssessReply } from '../../../../veskos/device/resources/resourceVerdict';
import { OnOff } from '../../../../veskos/foundation/enums/screen';
import { LayerResourceState } from '../../../../veskos/foundation/enums/source';
import { getLayerResourceMessageKey } from '../../../../veskos/foundation/tables/resourceMessages';
import type { DeviceRecord } from '../../../../veskos/foundation/types/device';
import { request } from '../../../client/request';
import { describeRefusal } from '../../../messages/describeRefusal';
import { formatMessage } from '../../../messages/lookup';
import { type LayerEntry, layerSetting } from './layerSetting';
import { findLookObstacle, findMoveObstacle } from './obstacles';
import { useSwitcherStore } from './switcherStore';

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

/** Makes the body of a request. A cut layer gives its fill layer a shape, and so moves along with it. */
function toWindowEntries({ sn }: DeviceRecord, entries: readonly LayerEntry<'window'>[]) {
  const { layers } = useSwitcherStore.getState();
  return addCutCompanionWindows(
    entries.map((entry) => ({ ...entry, sn })),
    layers.map((layer) => ({ ...layer, sn })),
  );
}

/** The place and size of a layer. Whoever changes the size asks `findResizeObstacle` before. */
export const windowSetting = layerSetting('window', {
  check: (device, entries) =>
    fitsDevice('PUT system/auxiliary/assess/layers-window', device, toWindowEntries(device, entries)),
  send: (device, entries, headers) =>
    request('PUT layers/window', { device, headers, body: toWindowEntries(device, entries) }),
  findObstacle: findMoveObstacle,
});

export const borderSetting = layerSetting('border', {
  send: (device, body, headers) => request('PUT layers/border', { device, headers, body }),
  findObstacle: findLookObstacle,
});

/** Reads the window in physical units, which a ratio in these units needs. */
function readVirtualWindow(id: number) {
  const { layers, screens } = useSwitcherStore.getState();
  const layer = layers.find(({ layerId }) => layerId === id);
  const screen = screens.find(({ guid }) => guid === layer?.layerIdObj.screenGuid);
  return layer && screen?.physicalSize.enable ? { virtualWindow: { enable: OnOff.on, ...layer.window } } : {};
}

/** The shape of a layer, and whether that is locked. */
export const aspectSetting = layerSetting('aspectRatio', {
  send: (device, entries, headers) =>
    request('PUT layers/aspect-ratio', {
      device,
      headers,
      body: entries.map(({ layerId, aspectRatio }) => ({ layerId, ...aspectRatio, ...readVirtualWindow(layerId) })),
    }),
});
