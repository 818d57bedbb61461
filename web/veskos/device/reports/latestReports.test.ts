/*
 * Sends reports over the real bus and checks which of them are kept, read back and passed on to a
 * follower.
 */
import { expect, onTestFinished, test } from 'vitest';
import { DeviceReportTag as Tag } from '../../foundation/enums/reportTags';
import { followLatestReport, keepLatestReports, readLatestReport } from './latestReports';
import { DEVICE_REPORT_CHANNEL, deviceReportBus } from './reportBus';

test('the last complete report of a tag is kept for each device', () => {
  onTestFinished(keepLatestReports());
  const heard: unknown[] = [];
  onTestFinished(followLatestReport(Tag.timecodeTag, ({ protocolData }) => heard.push(protocolData)));
  const report = (tag: Tag, protocolData: unknown, sn?: string) =>
    deviceReportBus.emit(DEVICE_REPORT_CHANNEL, { tag, protocolData, protocolHeader: { sn } });

  report(Tag.timecodeTag, 1, 'A');
  report(Tag.timecodeTag, 2, 'B');
  // The value 0 is falsy but still a complete report, so it has to replace the 1 of device A.
  report(Tag.timecodeTag, 0, 'A');
  // Without a body, or without a header as in the next report, nothing may be stored or heard.
  report(Tag.timecodeTag, undefined, 'A');
  deviceReportBus.emit(DEVICE_REPORT_CHANNEL, { tag: Tag.timecodeTag, protocolData: 9 });
  report(Tag.layerOpacityTag, 5, 'A');

  const read = (tag: Tag, sn?: string) => readLatestReport(tag, sn)?.protocolData;
  // Without a serial number the read gives 0, the complete report that came last.
  expect([read(Tag.timecodeTag, 'A'), read(Tag.timecodeTag, 'B'), read(Tag.timecodeTag)]).toEqual([0, 2, 0]);
  expect([read(Tag.timecodeTag, 'C'), read(Tag.layerOpacityTag)]).toEqual([undefined, undefined]);
  expect(heard).toEqual([1, 2, 0]);
});
