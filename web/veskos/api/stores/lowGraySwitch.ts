import type { CabinetRecord } from '../../foundation/types/cabinet';

/** The look of the switch for the low-gray correction of the selected cabinets. */
export interface LowGraySwitchState {
  isSupport: boolean;
  isOpen: boolean;
  mixed: boolean;
  disabled: boolean;
  isShowTips: boolean;
}

/** The state while no cabinets are selected. The tip says that cabinets lack their data, so it is not shown then. */
const WITHOUT_CABINETS: Readonly<LowGraySwitchState> = {
  isSupport: false,
  isOpen: false,
  mixed: false,
  disabled: true,
  isShowTips: false,
};

export function getLowGraySwitchState(cabinets: readonly Partial<CabinetRecord>[]): Readonly<LowGraySwitchState> {
  if (cabinets.length === 0) return WITHOUT_CABINETS;
  const params = cabinets.map((cabinet) => cabinet.cabinetCorrectionParam);
  const switches = params.map((param) => Boolean(param?.correctionEffectSwitch?.lowGraySwitchEnable));
  const disabled = !params.some((param) => param?.lowGrayFlag);
  return {
    isSupport: cabinets.some((cabinet) => cabinet.cabinetBaseInfo?.functionTable?.lowGray),
    isOpen: switches.includes(true),
    mixed: new Set(switches).size > 1,
    disabled,
    isShowTips: disabled,
  };
}
