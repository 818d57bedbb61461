// A picture that lies over a screen, such as the logo of the event.

import type { OsdChange } from '../../api/contract/layers/attributes';
import { putLayersOsdComponent } from '../../api/endpoints/layers';
import { isVirtualDevice } from '../../device/project/projectMembers';
import { VIRTUAL_DEVICE_HOST } from '../../foundation/config/requestConstants';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import type { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType, PictureType } from '../../foundation/enums/source';
import { readDeviceBaseInfo, readDevicePictureList } from '../../foundation/stores/readDeviceSections';
import type { EditorLayer } from '../editorTypes';
import { useEditorStore } from '../layerEditorStore';
import { layerSetting } from './layerSetting';

export const isPictureOsdLayer = ({ layerIdObj, source }: EditorLayer) =>
  layerIdObj.type === LayerTypeBit.osd && source.general.sourceType === LayerSourceType.pictureOSD;

/** Switches a whole OSD layer. */
export const osdSwitchSetting = layerSetting('enable', {
  pace: 'end',
  send: (entries, _seq, device) =>
    putLayersOsdComponent(
      entries.map(({ layerId, enable }) => ({ layerId, changedValue: { enable } })),
      device,
    ),
});

export interface OsdLayerChange {
  changedValue: OsdChange & { enable?: OnOff };
  layerId: number;
  sn: string;
}

/** Changes an OSD layer as a whole. */
export function changeOsdLayer({ changedValue: { enable }, layerId, sn }: OsdLayerChange) {
  const layers = useEditorStore.getState().layerList.filter((layer) => layer.sn === sn && layer.layerId === layerId);
  return osdSwitchSetting.set(layers, (current) => enable ?? current);
}

/** The address of the small picture that stands for an OSD layer. Nothing when its device no longer has the picture. */
export function findOsdPictureUrl({ sn, osd }: EditorLayer): string | undefined {
  const pictureId = osd?.osdInfo.picture?.pictureId;
  const picture = readDevicePictureList(sn).find(
    (one) => one.pictureObj.type === PictureType.OSD && one.pictureId === pictureId,
  );
  const device = readDeviceBaseInfo(sn);
  if (!picture || !device) return undefined;
  const host = isVirtualDevice(sn) ? VIRTUAL_DEVICE_HOST : device.ip;
  return `${device.protocol}://${host}:${device.port}${picture.path[1].url}`;
}
