// The picture that lies over a screen, such as the logo of the event.

import { putLayersOsdComponent } from '../../api/endpoints/layers';
import { findPictureUrl } from '../../device/pictures/pictureAddress';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { LayerSourceType } from '../../foundation/enums/source';
import type { EditorLayer } from '../editorTypes';
import { layerSetting, sendEach } from './layerSetting';

export const isPictureOsdLayer = ({ layerIdObj, source }: EditorLayer) =>
  layerIdObj.type === LayerTypeBit.osd && source.general.sourceType === LayerSourceType.pictureOSD;

/** The switch of a whole OSD layer, as a setting. */
export const osdSwitchSetting = layerSetting('enable', {
  pace: 'end',
  send: sendEach(putLayersOsdComponent, ({ layerId, enable }) => ({ layerId, changedValue: { enable } })),
});

/**
 * Finds the address of the small picture that stands for an OSD layer. Gives nothing when its device no longer has the
 * picture.
 */
export const findOsdPictureUrl = ({ sn, osd }: EditorLayer): string | undefined =>
  findPictureUrl(sn, osd?.osdInfo.picture?.pictureId);
