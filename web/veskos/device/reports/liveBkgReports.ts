import * as v from 'valibot';
import { id, listOf, recordOf } from '../../api/contract/fields';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { reportLogger } from '../../foundation/logging/logger';
import { sanitizeForLog } from '../../foundation/logging/sanitizeForLog';
import { DeviceStoreKey as Key } from '../../foundation/stores/deviceStoreKey';
import type { PageReport } from '../../foundation/types/pageReport';
import type { LiveBkgItem } from '../../foundation/types/source';
import { deviceManager } from '../core/DeviceManager';
import { changeEach, dropWhere, putItems, replaceAll } from './listChanges';
import { mergeReported } from './mergeReported';
import { type BodySchema, readBody, wholeRecord } from './readReport';
import type { ServiceReportHandlers } from './reportBus';

type Items = readonly LiveBkgItem[];

/** An id that devices send either as a number or as a text. */
const anyId = v.pipe(v.union([id, v.pipe(v.string(), v.digits())]), v.transform(Number));

const ITEMS = v.array(
  v.pipe(
    wholeRecord<LiveBkgItem>({ id: anyId, name: v.string(), sourceList: v.array(recordOf()) }),
    v.transform((item) => ({ ...item, id: Number(item.id) })),
  ),
);

/** Makes a handler that changes the list of a device. `subject` names the report in the log. */
const changesList =
  <Body>(subject: string, schema: BodySchema<Body>, change: (old: Items, body: Body) => Items) =>
  (report: PageReport): void => {
    const [header, reported] = [report.protocolHeader, report.protocolData].map((part) =>
      JSON.stringify(sanitizeForLog(part)),
    );
    reportLogger.info(`${subject}上报数据：<Header: ${header}><Body: ${reported}>`);
    const body = readBody(schema, report);
    if (body === undefined) {
      const space = subject.startsWith('LiveBKG') ? ' ' : '';
      reportLogger.error(`处理${space}${subject}上报报错<Body: ${reported}>`);
      return;
    }
    const sn = report.protocolHeader?.sn;
    if (!sn) return;
    // On a new connection, the live backgrounds are reported before the devices are listed. So the device may not be
    // registered yet.
    deviceManager.registerDevice(sn);
    deviceManager.changeDeviceSection(sn, Key.liveBkgSourceList, (old = []) => change(old, body));
  };

const has = (items: Items, wanted: LiveBkgItem) => items.some((item) => item.id === wanted.id);

/**
 * Handlers for reports about live backgrounds. A new connection begins with these, before it is known which devices
 * belong to the open project, so they are kept for every device.
 */
export const liveBkgReportHandlers: ServiceReportHandlers = {
  [Tag.liveBkgListTag]: changesList('LiveBKG 列表', v.nullish(ITEMS, []), (old, items) => replaceAll(old, 'id', items)),
  [Tag.liveBkgCreateTag]: changesList('创建 LiveBKG 源', ITEMS, (old, items) =>
    putItems(
      old,
      'id',
      items.filter((item) => !has(old, item)),
    ),
  ),
  [Tag.liveBkgEditTag]: changesList('编辑 LiveBKG 源', ITEMS, (old, items) =>
    putItems(
      old,
      'id',
      items.filter((item) => has(old, item)),
    ),
  ),
  [Tag.liveBkgDeleteTag]: changesList(
    '删除 LiveBKG 源',
    v.array(v.union([anyId, v.object({ id: anyId })])),
    (old, gone) => dropWhere(old, (item) => gone.some((one) => (typeof one === 'number' ? one : one.id) === item.id)),
  ),
  [Tag.liveBkgRenameTag]: changesList(
    '更新 LiveBKG 源名称',
    listOf({ id: anyId, general: v.object({ name: v.string() }) }),
    (old, entries) =>
      changeEach(old, (item) =>
        mergeReported(item, { name: entries.findLast((entry) => entry.id === item.id)?.general.name }),
      ),
  ),
};
