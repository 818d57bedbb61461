/*
 * Decides which optional menus the toolbar leaves out, from the model, the work mode, the
 * description of the device and the type of the screen. Each menu has its own condition, and true
 * means hidden.
 */
import { getAudioSwitchSupport } from '../../device/capabilities/audioSwitch';
import { isControllerDisplayDevice } from '../../device/capabilities/controllerDisplay';
import type { Description } from '../../device/utils/xml/readers';
import { DeviceWorkMode, type ModelId } from '../../foundation/enums/device';
import { ScreenType } from '../../foundation/enums/screen';
import {
  CONTROL_DEVICE_MODELS,
  type ModelList,
  SWITCHER_MODELS,
  VIDEO_SPLICER_MODELS,
} from '../../foundation/tables/modelLists';

export type OptionalMenu = 'resetView' | 'mirror' | 'copy' | 'brightness' | 'nits' | 'cmd' | 'screenAudioSetting';

interface ToolbarDevice {
  modelId: ModelId | undefined;
  workMode: DeviceWorkMode | undefined;
  description: Description;
}

const { controller2in1, ByPass, splicerAndCtrl, splicer } = DeviceWorkMode;
/**
 * These modes take away mirror and nits together with copy.
 */
const MODES_WITHOUT_COPY = [controller2in1, ByPass, splicerAndCtrl];
/**
 * Counts only for the models in SWITCHER_MODELS. Other models keep the brightness in these modes
 * unless another condition hides it.
 */
const SWITCHER_MODES_WITHOUT_BRIGHTNESS = [DeviceWorkMode.switch, splicerAndCtrl, splicer];

/** What the device of the activated screen does not offer. */
export function getHiddenToolbarMenus({ modelId, workMode, description }: ToolbarDevice, type: ScreenType | undefined) {
  // An unknown model is in no list. That hides resetView, which needs a match, but does not by
  // itself hide mirror or brightness.
  const isOneOf = (models: ModelList) => modelId !== undefined && models.includes(modelId);
  // An unknown mode likewise matches nothing, so these lists hide nothing because of it.
  const worksIn = (modes: DeviceWorkMode[]) => workMode !== undefined && modes.includes(workMode);
  const hasNoCopy = worksIn(MODES_WITHOUT_COPY) || isControllerDisplayDevice({ mode: { workMode } });
  // An undefined type hides both brightness and screenAudioSetting. A model in
  // VIDEO_SPLICER_MODELS keeps its brightness for LED screens alone, and cmd needs a support
  // number of exactly 1, so a missing description hides it.
  const hidden: Record<OptionalMenu, boolean> = {
    resetView: !isOneOf(SWITCHER_MODELS),
    copy: hasNoCopy,
    mirror: hasNoCopy || isOneOf(CONTROL_DEVICE_MODELS),
    brightness:
      type === undefined ||
      (isOneOf(SWITCHER_MODELS) && worksIn(SWITCHER_MODES_WITHOUT_BRIGHTNESS)) ||
      (isOneOf(VIDEO_SPLICER_MODELS) && type !== ScreenType.LED),
    // The field for nits in the panel of the brightness.
    nits: hasNoCopy,
    cmd: description?.feature()?.number('Features.CentralManager.Support') !== 1,
    screenAudioSetting:
      type === undefined || !getAudioSwitchSupport({ consume: description, xmlType: 'screen', type }).isSupport,
  };
  return hidden;
}
