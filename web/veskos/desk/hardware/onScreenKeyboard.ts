import {
  KeyboardDisplayMode,
  setKeyboardConfig,
  setKeyboardDisplayMode,
  setKeyboardPosition,
} from '../../api/endpoints/keyboardService';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { CONSOLE_RUNTIMES, isRuntimeIn } from '../../foundation/config/runtimeGroups';
import { logger } from '../../foundation/logging/logger';
import { isHalfScreenSource, splitLayoutStore } from '../../foundation/stores/splitLayout';

/** The size of the keyboard in pixels. All models have the same, and the same main screen. */
const KEYBOARD = { width: 1200, height: 450 };
const SCREEN = { width: 1920, height: 1080 };

/** After this time a failed setting is sent once more, as the keyboard's service may start later than the page. */
const SECOND_TRY_AFTER_MS = 5000;

const CONFIG = {
  Config: {
    DisplayMode: KeyboardDisplayMode.autoDisplay,
    Language: 'us',
    Theme: 'black',
    CanChangeIMELanguage: true,
  },
} as const;

/** Tells the keyboard how to look and when to come. When that fails, it is tried once more. */
async function setConfig(attempt = 1): Promise<void> {
  logger.info(`设置键盘配置${attempt}入参：${JSON.stringify(CONFIG)}`);
  const reply = await setKeyboardConfig(CONFIG);
  logger.info(`设置键盘配置${attempt}响应结果：${JSON.stringify(reply)}`);
  if (reply.ErrorCode !== 0 && attempt === 1) setTimeout(() => void setConfig(2), SECOND_TRY_AFTER_MS);
}

/** Puts the keyboard in the middle of the main screen, or of the half that the console has. */
async function setPosition(isHalf: boolean): Promise<void> {
  const width = isHalf ? SCREEN.width / 2 : SCREEN.width;
  const position = { X: (width - KEYBOARD.width) / 2, Y: (SCREEN.height - KEYBOARD.height) / 2 };
  logger.info(`设置键盘位置入参：${JSON.stringify(position)}`);
  logger.info(`设置键盘位置响应结果：${JSON.stringify(await setKeyboardPosition(position))}`);
}

/** Has the keyboard show itself for a test. */
async function setKeyboardMode(): Promise<void> {
  const reply = await setKeyboardDisplayMode({ IsTestMode: true });
  logger.info(`设置键盘的显示模式响应结果：${JSON.stringify(reply)}`);
}

export const virtualKeyboard = { setConfig: () => setConfig(), setPosition, setKeyboardMode };

/** Sets up the keyboard of a hardware console, and keeps it in its place. Gives the function that ends it. */
export function startVirtualKeyboard(): () => void {
  if (!isRuntimeIn(CONSOLE_RUNTIMES, ConfigManage.getCfg()?.runtime?.toLowerCase())) return () => {};
  const isHalf = () => isHalfScreenSource(splitLayoutStore.getState().source);
  let wasHalf = isHalf();
  void setConfig();
  void setPosition(wasHalf);
  return splitLayoutStore.subscribe(() => {
    if (isHalf() === wasHalf) return;
    wasHalf = isHalf();
    void setPosition(wasHalf);
  });
}
