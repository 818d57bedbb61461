// A layer is fixed when the operator cannot move or resize it at all, whatever its screen is doing. The canvas, the keys,
// the attribute panel and the toolbar all ask here, so that none of them allows what another forbids.
import { isBackgroundLayer, isLogoLayer } from '../../device/layerRules/layerLookup';
import { DeviceWorkMode, ScreenControlMode } from '../../foundation/enums/device';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { OnOff, ScreenType } from '../../foundation/enums/screen';
import type { MessageId } from '../../foundation/messages/lookup';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import type { EditorLayer } from '../editorTypes';
import { isTextOsdLayer } from '../panelInfo';
import { findEditorScreen } from './findEditorScreen';

/** The work mode of a screen's devices, or the way in which an LED screen is driven, can fix all its layers. */
export function findFixedMode(screen: ScreenRecord | undefined): MessageId | undefined {
  const isFixed =
    screen?.deviceList.some(({ workMode }) => workMode === DeviceWorkMode.ByPass) ||
    (screen?.type === ScreenType.LED && screen.ledScreenBaseInfo?.mode === ScreenControlMode.INDEPENDENT_CTRL);
  return isFixed ? 'layer-tool-fixed-mode' : undefined;
}

/** Most devices stretch their backgrounds over the whole screen. */
function isBackgroundMovable({ sn }: EditorLayer): boolean {
  const window = readDeviceXml(sn)?.layer(LayerTypeBit.bkg)?.child('Window');
  return Boolean(window?.supports()) && window?.number('Editable') !== OnOff.off;
}

export const findFixedPlace = (layer: EditorLayer): MessageId | undefined =>
  findFixedMode(findEditorScreen(layer.layerIdObj.screenGuid)) ??
  ((isBackgroundLayer(layer) && !isBackgroundMovable(layer)) || isTextOsdLayer(layer)
    ? 'layer-tool-fixed-kind'
    : undefined);

/** A logo can be moved, but has the size of its picture. */
export const findFixedSize = (layer: EditorLayer): MessageId | undefined =>
  findFixedPlace(layer) ?? (isLogoLayer(layer) ? 'layer-tool-fixed-kind' : undefined);
