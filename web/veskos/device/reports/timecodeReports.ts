/*
 * Lays timecode reports over the stored values, so fields that a report leaves out keep their old
 * value. Settings go through `keptTimecode`, which weighs them against its readings, while the
 * running time is written straight to its state.
 */
import * as v from 'valibot';
import { id, recordOf } from '../../api/contract/fields';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { timecodeLiveState } from '../../foundation/stores/timecodeAtoms';
import type { TimecodeRecord } from '../../foundation/types/consoleSettings';
import { withBody } from './readReport';
import type { ServiceReportHandlers } from './reportBus';
import { keptTimecode } from './serviceData';

/**
 * A report may bring the time alone.
 */
const LIVE = v.object({ time: v.string(), sourceStatus: v.optional(id) });

/** Handlers for what the service reports of the console's timecode. */
export const timecodeReportHandlers: ServiceReportHandlers = {
  [Tag.timecodeSettingTag]: withBody(recordOf<Partial<TimecodeRecord>>(), (record) =>
    keptTimecode.change((old) => ({ ...old, ...record })),
  ),
  [Tag.timecodeTag]: withBody(LIVE, (live) => timecodeLiveState.set({ ...timecodeLiveState.get(), ...live })),
};
