import { InterfaceType } from '../../foundation/enums/interface';

const Type = InterfaceType;

/** The kinds of connectors that an operator knows, whatever version of its standard a connector keeps to. */
export type InterfaceFamily = 'HDMI' | 'DP' | 'SDI' | 'OPT' | 'ETH' | 'OTHER';

const FAMILIES: readonly [InterfaceFamily, readonly InterfaceType[]][] = [
  ['HDMI', [Type.HDMI_1_3, Type.HDMI_1_4, Type.HDMI_2_0, Type.HDMI_1_4_DL, Type.HDMI_AUX_1_3, Type.HDMI_2_1]],
  ['DP', [Type.DP_1_1_SL, Type.DP_1_2, Type.DP_1_1_DL, Type.DP_1_4]],
  ['SDI', [Type.SDI_3G, Type.SDI_12G, Type.SDI_6G]],
  ['OPT', [Type.OPT, Type.Fiber_40G, Type.Fiber_10G, Type.Fiber_25G, Type.Fiber_100G, Type.OPT_Fiber]],
  ['ETH', [Type.ETH, Type.Eth_1G, Type.Eth_5G]],
];

export const getInterfaceFamily = (type: InterfaceType | undefined): InterfaceFamily =>
  FAMILIES.find(([, types]) => type !== undefined && types.includes(type))?.[0] ?? 'OTHER';
