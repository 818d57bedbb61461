/*
 * Binds the requests of the control desk: its knobs and levers, its keys and their configurations,
 * the habits with their key positions, and the pairing of small consoles. Each constant only ties
 * a route to a sender, so the order of calls is up to the caller. Names and routes do not always
 * match word for word, so a request is found most surely by its route.
 */
import { plain, to } from '../client/send';

// Knobs and levers

export const fetchMidiPushDefault = plain('GET vexhub/video-station/midi/push-default');
export const fetchTbarPosition = plain('GET vexhub/video-station/midi/tbar-position');
export const fetchTbarTolerance = plain('GET vexhub/video-station/midi/tbar-tolerance');
export const setBarCalibration = to('PUT vexhub/video-station/bar-calibration');
export const setMidiBarState = to('PUT vexhub/video-station/midi/bar-state');
export const sendBindRequest = to('POST vexhub/video-station/midi/binding');
/**
 * Sends the position of a bar. Reading uses another route, `tbar-position`, so the two do not form
 * a GET and PUT pair on one path.
 */
export const sendBarValue = to('PUT vexhub/video-station/midi/bar-position');

// Keys and their configurations

export const setKeyResponseState = to('PUT vexhub/video-station/key/response-state');
export const putVideoStationKeyAction = to('PUT vexhub/video-station/key/action');

/** Tells the desk of a command that has taken effect without one of its keys. */
export const sendKeyCommand = to('POST vexhub/video-station/key/command');
export const fetchCustomKeyConfigList = to('GET vexhub/video-station/key/custom-config-list');
/**
 * Reading, creating, changing and deleting a configuration share the path `key/custom`, and only
 * the method tells them apart.
 */
export const fetchCustomKeyConfig = to('GET vexhub/video-station/key/custom');
export const getVideoStationKeyActiveCustom = to('GET vexhub/video-station/key/active-custom');
/**
 * The active configuration is read from `active-custom` but set through `active-custom-config`.
 */
export const setActiveCustomKeyConfig = to('PUT vexhub/video-station/key/active-custom-config');
export const setCustomKeyConfigAttr = to('PUT vexhub/video-station/key/custom-config-attr');
export const createCustomKeyConfig = to('POST vexhub/video-station/key/custom');
export const putVideoStationKeyCustom = to('PUT vexhub/video-station/key/custom');
export const deleteCustomKeyConfig = to('DELETE vexhub/video-station/key/custom');
export const exportCustomKeyConfig = to('POST vexhub/video-station/key/custom/export');
export const importCustomKeyConfig = to('PUT vexhub/video-station/key/custom/import');
/**
 * An import as a stream has a route and method of its own, POST instead of the PUT above.
 */
export const postVideoStationKeyCustomImportStream = to('POST vexhub/video-station/key/custom/import-stream');
export const postVideoStationKeyImageImport = to('POST vexhub/video-station/key/image/import');
export const fetchConsoleList = to('GET vexhub/console-list');
/**
 * The routes mix hyphens with capitals, as in `configShare` and `localIP`. They are plain text
 * that must stay as it is.
 */
export const shareCustomKeyConfig = to('POST vexhub/video-station/key/custom/configShare');
export const fetchCustomKeyLocalIp = plain('GET vexhub/video-station/key/custom/localIP');

// Habits and their key positions

export const fetchHabitList = to('GET vexhub/video-station/habit/list');
export const fetchHabit = to('GET vexhub/video-station/habit');
export const fetchHabitPositions = to('GET vexhub/video-station/habit/positions');
export const setActiveHabit = to('PUT vexhub/video-station/habit/active');
export const postVideoStationPositionSingleBinding = to('POST vexhub/video-station/position/singleBinding');
export const postVideoStationPositionMulBinding = to('POST vexhub/video-station/position/mulBinding');
export const postVideoStationPositionAnewBinding = to('POST vexhub/video-station/position/anewBinding');
/**
 * Clearing, emptying and deleting bindings are three separate routes, and only the last uses
 * DELETE.
 */
export const postVideoStationPositionClearBinding = to('POST vexhub/video-station/position/clearBinding');
export const emptyPositionBinding = to('POST vexhub/video-station/position/emptyBinding');
export const deleteVideoStationPositionDeleteBinding = to('DELETE vexhub/video-station/position/deleteBinding');

// Small consoles

export const getVideoStationBinding = plain('GET video-station/binding');
export const getVideoStationClientBinding = plain('GET video-station/client-binding');
export const postVideoStationClientBinding = to('POST video-station/client-binding');
