import common from './common.json';
import desk from './desk.json';
import devices from './devices.json';
import inputs from './inputs.json';
import ipCameras from './ipCameras.json';
import layers from './layers.json';
import ledScreens from './ledScreens.json';
import osd from './osd.json';
import schedules from './schedules.json';
import screens from './screens.json';

/**
 * The texts that the console lacks or words otherwise, in a table for each topic. Each id has its text in English,
 * simplified Chinese, traditional Chinese and Korean.
 */
export const PAGE_TEXTS = { common, desk, devices, inputs, ipCameras, layers, ledScreens, osd, schedules, screens };
