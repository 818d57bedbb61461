// How the editor finds the knobs, the faders and the T-bar of a configuration.

import { TBAR_CONTROL_INDEX } from '../../device/levers/sliders';
import { ControlKind, KnobPushRodIndex } from '../../foundation/enums/desk';
import type { CustomBind, CustomConfig } from '../../foundation/types/deskConfig';
import type { DeskLever, KeyButton } from '../../foundation/types/deskKeys';

export const isTBarControl = (kind: ControlKind | undefined, control: DeskLever | KeyButton | undefined): boolean =>
  kind === ControlKind.pushRod && control?.index === TBAR_CONTROL_INDEX;

/** Gives the number by which the operator knows a knob or fader. */
export const controlNumber = (midiIndex: number, kind: ControlKind): number =>
  kind === ControlKind.knob ? midiIndex + 1 : midiIndex - KnobPushRodIndex.pushRod1 + 1;

export const customBindsOfType = (kind: ControlKind, config: Pick<CustomConfig, 'customBinds'> | undefined) =>
  (config?.customBinds ?? []).filter(({ midiType }) => midiType === kind);

export const findCustomBind = (
  midiIndex: number,
  kind: ControlKind,
  config: Pick<CustomConfig, 'customBinds'> | undefined,
): CustomBind | undefined => customBindsOfType(kind, config).find((bind) => bind.midiIndex === midiIndex);
