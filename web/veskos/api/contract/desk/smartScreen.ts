/*
 * Describes the requests for a smart screen's still pictures, its documents and its timecode. Each
 * key joins the method and the path, and each entry pairs a schema for what is sent with default
 * values for the reply, where one is read. The timecode is read as one record, while its state,
 * source, time, range, rate and memory are each written by a request of their own.
 */
import * as v from 'valibot';
import {
  FileListOperation,
  SlideEffect,
  TimecodePlayState,
  TimecodeRate,
  TimecodeSourceKind,
} from '../../../foundation/enums/consoleSettings';
import type { SmartFile, StaticPicture, TimecodeRecord } from '../../../foundation/types/consoleSettings';
import { type EndpointTable, returns } from '../endpoint';
import { between, filledText, id, listOf, onOff } from '../fields';
import { DOCUMENT, PICTURE, TIMECODE } from '../records/smartScreenShapes';
import { ofConsole } from './addressees';

/**
 * Hours, minutes, seconds and frames, two digits each, from 00:00:00:00 to 23:59:59:29. The frame
 * part ends at 29 whatever `fps` is set, so 10:00:00:30 fails, and so does 1:00:00:00 for its
 * single digit.
 */
const time = v.pipe(v.string(), v.regex(/^([01]\d|2[0-3]):[0-5]\d:[0-5]\d:[0-2]\d$/));
/**
 * Either eight hex digits in upper or lower case, or empty text. A shorter value such as "12ab"
 * fails.
 */
const userBit = v.pipe(v.string(), v.regex(/^([0-9a-f]{8})?$/i));
/**
 * `order` borrows the check of `id`, since it too is a whole number from 0 up. An empty list
 * passes.
 */
const pictureOrder = listOf({ id, order: id });

/**
 * The loose object inside `v.partial` lets settings through that are not named here, and any named
 * one may be left out. `switchSpeed` has only bounds, so 2.5 passes and 0 fails.
 */
export const SMART_SCREEN_ENDPOINTS = {
  'GET vexhub/video-station/smartscreen/staticpicture': ofConsole({ reply: returns<StaticPicture[]>([PICTURE]) }),
  /** Sends pictures. The form has one part named "file" for each, and there may be none. */
  'POST vexhub/video-station/smartscreen/staticpicture': ofConsole({ form: {} }),
  'PUT vexhub/video-station/smartscreen/staticpicture': ofConsole({
    body: v.object({
      startId: v.optional(id),
      pollingSetting: v.optional(
        v.partial(v.looseObject({ switchEffect: v.enum(SlideEffect), switchSpeed: between(1, 3600) })),
      ),
      pictureList: v.optional(pictureOrder),
    }),
    isInferred: true,
  }),
  'PUT vexhub/video-station/smartscreen/staticpicture/order': ofConsole({ body: pictureOrder, isInferred: true }),
  'DELETE vexhub/video-station/smartscreen/staticpicture': ofConsole({
    body: v.object({ ids: v.array(id) }),
  }),

  'GET vexhub/video-station/file/smart-file-list': ofConsole({ reply: returns<SmartFile[]>([DOCUMENT]) }),
  'POST vexhub/video-station/file/smart-file-add': ofConsole({
    body: listOf({ name: filledText, path: filledText }),
    isInferred: true,
  }),
  'PUT vexhub/video-station/file/smart-file-update': ofConsole({
    body: v.object({ id, openStatus: onOff }),
    isInferred: true,
  }),
  'DELETE vexhub/video-station/file/smart-file-del': ofConsole({
    body: listOf({ id }),
    isInferred: true,
  }),
  'PUT vexhub/video-station/system/fileChange': ofConsole({
    body: v.object({ path: filledText, operationType: v.enum(FileListOperation) }),
    isInferred: true,
  }),

  'GET vexhub/video-station/smartscreen/timecode': ofConsole({ reply: returns<TimecodeRecord>(TIMECODE) }),
  'PUT vexhub/video-station/smartscreen/timecode/capture': ofConsole({}),
  'PUT vexhub/video-station/smartscreen/timecode/playstate': ofConsole({
    body: v.object({ state: v.enum(TimecodePlayState) }),
  }),
  'PUT vexhub/video-station/smartscreen/timecode/source': ofConsole({
    body: v.object({ selectedSource: v.enum(TimecodeSourceKind) }),
  }),
  'PUT vexhub/video-station/smartscreen/timecode/time': ofConsole({ body: v.object({ time }) }),
  'PUT vexhub/video-station/smartscreen/timecode/start-endTime': ofConsole({
    body: v.object({ startTime: time, endTime: time }),
  }),
  'PUT vexhub/video-station/smartscreen/timecode/fps': ofConsole({ body: v.object({ fps: v.enum(TimecodeRate) }) }),
  'PUT vexhub/video-station/smartscreen/timecode/memory': ofConsole({
    body: v.object({ userBit, isFrameDisplay: onOff, isKeepOutput: onOff }),
  }),
} satisfies EndpointTable;
