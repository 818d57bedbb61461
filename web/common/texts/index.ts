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
 * The texts that the console and the small device's page have alike, in a table for each topic. Each id has its text in
 * English, simplified Chinese, traditional Chinese and Korean.
 */
export const COMMON_TEXTS = { common, desk, devices, inputs, ledScreens, schedules, screens };

/** Texts that only the small device's page has, in the words of the console. */
export const COMMON_FEATURE_TEXTS = { smallDevice, deviceStates };
