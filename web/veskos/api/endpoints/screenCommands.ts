/*
 * Binds the requests that operate screens, from take, cut and T-bar to freeze, brightness and
 * sound, and passes on the `ScreenAudio` type for their callers.
 */
import { plain, to } from '../client/send';

export type { ScreenAudio } from '../../foundation/types/screen';

export const requestScreenTake = to('POST vexhub/screen/take');
export const postScreenCut = to('POST vexhub/screen/cut');
export const postScreenTbar = to('POST vexhub/screen/tbar');
export const fetchGlobalSwitchEffect = plain('GET screen/global/switch-effect');
export const putGlobalSwitchEffect = to('PUT screen/global/switch-effect');
export const postScreenPgmEdit = to('POST vexhub/screen/pgm-edit');
export const postScreenFtb = to('POST vexhub/screen/ftb');
export const postScreenFreeze = to('POST vexhub/screen/freeze');

/** Reads where T-bars stand. */
export const getScreenTbar = to('GET vexhub/screen/tbar');
export const putScreenSelect = to('PUT screen/select');
export const putScreenGlobalSwap = to('PUT screen/global/swap');
export const putScreenSelectedPreview = to('PUT screen/selected/preview');
/**
 * This request and the next differ in more than the method: the POST also has the `vexhub` prefix.
 * They are separate routes, so one cannot stand in for the other.
 */
export const putScreenResourceLayer = to('PUT screen/resource-layer');
export const postScreenResourceLayer = to('POST vexhub/screen/resource-layer');
export const postScreenBrightness = to('POST vexhub/screen/brightness');
export const postScreenAudio = to('POST vexhub/screen/audio');
