import * as v from 'valibot';
import { readBody } from '../../device/reports/readReport';
import { DataChangeCommandTag } from '../../foundation/enums/messages';
import type { PageReport } from '../../foundation/types/pageReport';

const KEY = v.object({ command: v.number() });

/** Whether a desk says by this report of a key that it has started. It has forgotten then what its controls are bound to. */
export const isDeskStart = (report: PageReport): boolean =>
  readBody(KEY, report)?.command === Number(DataChangeCommandTag.miniConsoleReady);
