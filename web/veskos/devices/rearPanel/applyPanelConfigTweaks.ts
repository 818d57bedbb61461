import { DeviceWorkMode, ModelId } from '../../foundation/enums/device';
import { OnOff } from '../../foundation/enums/screen';
import type { DeviceRecord } from '../../foundation/types/device';
import type { PanelElement, PanelLayout } from './layout/panelLayout';

const MAIN_CARD = '1-25115';
const OUT_OF_USE = ['100-25115-4', '100-25115-2000:2000-2001'];

/**
 * Whether the device is of the model that gives two places of its main card to the cabinets when its capacity is
 * switched up.
 */
export const isTweakedYorv1 = (device: DeviceRecord | undefined): boolean =>
  device?.modelId === ModelId.Yorv1 &&
  device.mode?.workMode !== DeviceWorkMode.controller &&
  device.senderCapacityInfo?.capacity === OnOff.on;

interface Drawn {
  panelConfig: PanelLayout;
  isYorv1WithSwitchAndLargeLoadParam: boolean;
}

/** Gives the layout as it is drawn. Some connectors cannot be chosen on a device that is set up in a certain way. */
export function applyPanelConfigTweaks({ panelConfig, isYorv1WithSwitchAndLargeLoadParam }: Drawn): PanelLayout {
  if (!isYorv1WithSwitchAndLargeLoadParam) return panelConfig;
  const tweak = (element: PanelElement): PanelElement => (OUT_OF_USE.includes(element.id) ? lock(element) : element);
  return {
    ...panelConfig,
    elements: panelConfig.elements.map((slot) => {
      const { customElement } = slot;
      if (!customElement || ![slot.id, customElement.id].includes(MAIN_CARD)) return slot;
      return { ...slot, customElement: { ...customElement, elements: customElement.elements.map(tweak) } };
    }),
  };
}

/** Gives a connector that cannot be chosen, or a group of such. */
function lock(element: PanelElement): PanelElement {
  const { customElement } = element;
  return {
    ...element,
    supportSelect: false,
    supportPopover: false,
    customElement: customElement && { ...customElement, elements: customElement.elements.map(lock) },
  };
}
