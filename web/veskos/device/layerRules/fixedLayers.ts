// A layer is fixed when the operator cannot move or resize it at all, whatever its screen is doing. Every view of
// layers asks here, so that none of them allows what another forbids.
import { DeviceWorkMode, ScreenControlMode } from '../../foundation/enums/device';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { OnOff, ScreenType } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import type { LayerRecord } from '../../foundation/types/layer';
import type { DeviceScreenInfo } from '../../foundation/types/screen';
import { isOnAny, readCommon } from '../screenRules/commonState';
import type { Description } from '../utils/xml/readers';
import { isBackgroundLayer, isLogoLayer } from './layerLookup';

export interface DrivenScreen {
  type: ScreenType;
  deviceList: readonly {
    workMode?: DeviceWorkMode;
    screenInfo: Pick<DeviceScreenInfo, 'screenWorkMode' | 'ledScreenBaseInfo'>;
  }[];
}

type FixedLayer = Pick<LayerRecord, 'layerIdObj' | 'source'>;

/** The id of the message that says why a layer is fixed. */
export type FixedReason = 'layer-tool-fixed-mode' | 'layer-tool-fixed-kind' | undefined;

/** Says why all layers of a screen are fixed, by its devices' work mode or the way an LED screen is driven. */
export function getFixedMode(screen: DrivenScreen | undefined): FixedReason {
  const isFixed =
    screen?.deviceList.some(({ workMode }) => workMode === DeviceWorkMode.ByPass) ||
    (screen?.type === ScreenType.LED &&
      // A device tells the mode twice, and may leave out the base data of a screen in the mode 0.
      isOnAny(
        screen,
        ({ ledScreenBaseInfo, screenWorkMode }) =>
          (ledScreenBaseInfo?.mode ?? screenWorkMode) === ScreenControlMode.INDEPENDENT_CTRL,
      ));
  return isFixed ? 'layer-tool-fixed-mode' : undefined;
}

/** The way in which all devices of an LED screen drive it. */
export const readLedMode = (screen: DrivenScreen) =>
  screen.type === ScreenType.LED ? readCommon(screen, ({ screenWorkMode }) => screenWorkMode) : undefined;

/** Whether backgrounds can be moved. Most devices stretch them over the whole screen. */
function isBackgroundMovable(description: Description): boolean {
  const window = description?.layer(LayerTypeBit.bkg)?.child('Window');
  return Boolean(window?.supports()) && window?.number('Editable') !== OnOff.off;
}

/** Says why a layer cannot be moved. `description` is that of the layer's device. */
export const getFixedPlace = (
  layer: FixedLayer,
  screen: DrivenScreen | undefined,
  description: Description,
): FixedReason =>
  getFixedMode(screen) ??
  ((isBackgroundLayer(layer) && !isBackgroundMovable(description)) ||
  layer.source.general.sourceType === LayerSourceType.textOSD
    ? 'layer-tool-fixed-kind'
    : undefined);

/** Says why a layer cannot be resized. A logo, or a picture over a programme, has the size of its picture. */
export const getFixedSize = (
  layer: FixedLayer,
  screen: DrivenScreen | undefined,
  description: Description,
): FixedReason =>
  getFixedPlace(layer, screen, description) ??
  (isLogoLayer(layer) || layer.source.general.sourceType === LayerSourceType.pictureOSD
    ? 'layer-tool-fixed-kind'
    : undefined);
