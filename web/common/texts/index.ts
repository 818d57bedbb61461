import common from './common.json';
import desk from './desk.json';
import deviceStates from './deviceStates.json';
import devices from './devices.json';
import inputs from './inputs.json';
import ledScreens from './ledScreens.json';
import schedules from './schedules.json';
import screens from './screens.json';
import smallDevice from './smallDevice.json';

/**
 * The texts that the console and the small device's page have alike, one table a topic. By id: English, simplified
 * Chinese, traditional Chinese, Korean.
 */
export const COMMON_TEXTS = { common, desk, devices, inputs, ledScreens, schedules, screens };

/** What the small device's page says beyond its tables, in the words of the console. */
export const COMMON_FEATURE_TEXTS = { smallDevice, deviceStates };
