// The icons of connectors, by type and signal, so that every view draws them alike.
import { InterfaceCategory, InterfaceType, OutputSignalState, SignalState } from '../enums/interface';

const nameStates = (states: object) =>
  Object.fromEntries(
    Object.entries(states)
      .filter(([name]) => Number.isNaN(Number(name)))
      .map(([name, value]) => [value, name]),
  );

/** The names of the signal states at the end of the icons' file names. */
export const SIGNAL_STATE_NAMES: Readonly<Record<number, string>> = nameStates(SignalState);
export const OUTPUT_SIGNAL_STATE_NAMES: Readonly<Record<number, string>> = nameStates(OutputSignalState);

/** The states in which a source sends something. */
export const SIGNAL_PRESENT_STATES: readonly SignalState[] = [
  SignalState.haveSignal,
  SignalState.haveSignalCopy,
  SignalState.superLoad,
  SignalState.astableSignal,
  SignalState.astableSignalCopy,
];

type Names = Readonly<Partial<Record<InterfaceType, string>>>;

const named = (name: string, types: (keyof typeof InterfaceType)[]) =>
  types.map((type) => [InterfaceType[type], name] as const);

/** The folder with the icons of each type. Serial ports and the like use those of a similar connector. */
export const INTERFACE_CATEGORY: Names = Object.fromEntries([
  ...named('HDMI', ['AUX_CTL', 'HDMI_2_1', 'HDMI_1_4_DL', 'HDMI_1_3', 'HDMI_1_4', 'HDMI_2_0']),
  ...named('DVI', ['DVI_1_4', 'DVI_1_4_DL', 'DVI_SL', 'DVI_DL', 'DVI_AUX_1_3', 'HDMI_AUX_1_3']),
  ...named('DP', ['DP_1_4', 'DP_1_1_DL', 'DP_1_1_SL', 'DP_1_2', 'RS232', 'RS485', 'DMX']),
  ...named('SDI', ['SDI_3G', 'SDI_6G', 'SDI_12G']),
  ...named('OPT', ['Fiber_10G', 'InterSource', 'Fiber_40G', 'OPT', 'Fiber_25G', 'OPT_Fiber', 'Fiber_100G']),
  ...named('fastEthernet', ['Eth_1G', 'Eth_5G', 'fastEthernet']),
  ...named('web', ['console', 'ETH', 'web']),
  ...named('USB', ['USB2', 'USB']),
  ...named('USB3', ['USB3', 'USB4']),
  ...named('AUDIO', ['audio', 'audio_in', 'audio_out']),
  ...named('Mosaic', ['MosaicSource']),
  ...(['VGA', 'CVBS', 'YpbPr', 'HDBaseT', 'power', 'fan', 'INVALID', 'EXP', 'PORT'] as const).flatMap((type) =>
    named(type, [type]),
  ),
  ...named('SDPIF', ['SDPIF_OUT']),
]);

/** The icon that replaces the picture of an input without a signal. A type that is missing has its folder's name. */
export const INTERFACE_ICON_CLASS: Names = {
  ...INTERFACE_CATEGORY,
  ...Object.fromEntries([
    ...named('icon-all_interface_hdmi_grey', ['HDMI_2_1', 'HDMI_1_3', 'HDMI_1_4', 'HDMI_2_0']),
    ...named('icon-all_interface_dp_grey', ['DP_1_4', 'DP_1_1_DL', 'DP_1_1_SL', 'DP_1_2']),
    ...named('icon-all_interface_sdi_grey', ['SDI_3G', 'SDI_6G', 'SDI_12G']),
    ...named('icon-all_interface_opt_grey', [
      ...(['Fiber_10G', 'InterSource', 'Fiber_40G', 'OPT', 'Fiber_25G', 'OPT_Fiber', 'Fiber_100G'] as const),
    ]),
    ...named('icon-all_interface_usb_grey', ['USB2', 'USB', 'USB3', 'USB4']),
  ]),
};

/** The names of the logical groups of interfaces. The other groups have the names of their members. */
export const INTERFACE_CATEGORY_LABELS: Readonly<Partial<Record<InterfaceCategory, string>>> = {
  [InterfaceCategory.Input]: 'Input',
  [InterfaceCategory.Output]: 'Output',
  [InterfaceCategory.AUX]: 'AUX',
  [InterfaceCategory.dante]: 'DANTE',
  [InterfaceCategory.MVR]: 'MVR',
  [InterfaceCategory.Communication]: 'Communication',
  [InterfaceCategory.Audio]: 'Audio',
  [InterfaceCategory.Genlock]: 'Genlock',
  [InterfaceCategory.GenlockLoop]: 'GenlockLoop',
  [InterfaceCategory.ETHSEND]: 'ETHSEND',
  [InterfaceCategory.FIBERSEND]: 'FIBERSEND',
  [InterfaceCategory.Main]: 'Main',
  [InterfaceCategory.Mix]: 'Mix',
  [InterfaceCategory.OPT]: 'OPT',
  [InterfaceCategory.power]: 'power',
  [InterfaceCategory.SDI]: '12G-SDI',
  [InterfaceCategory.audio]: 'audio',
  [InterfaceCategory.Internal]: 'Internal',
  [InterfaceCategory.SixTeenNetPort]: 'SixTeenNetPort',
  [InterfaceCategory.TwentyNetPort]: 'TwentyNetPort',
};

/** Gives the address of a connector's icon. Not every folder has one for every state. */
export function getInterfaceLineIconUrl(
  type: InterfaceType | undefined,
  state: SignalState = SignalState.noSignal,
): string | undefined {
  const folder = type === undefined ? undefined : INTERFACE_CATEGORY[type];
  const name = SIGNAL_STATE_NAMES[state];
  if (!folder || !name) return undefined;
  return new URL(`assets/svg/interfaces/${folder}/${folder}_line_${name}.svg`, document.baseURI).href;
}
