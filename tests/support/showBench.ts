import { isStacked, listLayers } from '../../simulator/model/layers/findLayers';
import type { RegionFlag } from '../../web/veskos/foundation/enums/deviceData';
import { DeviceReportTag } from '../../web/veskos/foundation/enums/reportTags';
import { startModel } from './modelBench';

export const A = 'SIM30006A';
export const B = 'SIM30006B';
export const MAIN = 'SIM30006A-1';
export const LEFT_WING = 'SIM30006A-2';

type Reports = ReturnType<ReturnType<typeof startModel>['advance']>;

const STATUS_COMPANIONS = [DeviceReportTag.deviceBaseInfoTag, DeviceReportTag.blockStateInfoTag];

/** The names of one device's reports in their order, each with its `status` where it has one. */
export const storyOf = (reports: Reports, sn = A) =>
  reports
    .filter(({ tag, header }) => header.sn === sn && !STATUS_COMPANIONS.includes(tag))
    .map(({ tag, body }) => [DeviceReportTag[tag], (body as { status?: number }).status].join(' ').trim());

export const bodyOf = (reports: Reports, tag: DeviceReportTag, sn = A) =>
  reports.find((report) => report.tag === tag && report.header.sn === sn)?.body;

/** Starts the model, with the questions that tests of the seeded show ask of it. */
export function startShow() {
  const model = startModel();
  const layers = (region: RegionFlag, sn = A, screenId = 1) =>
    listLayers(model.device(sn), screenId, region).filter(isStacked);
  return {
    ...model,
    layers,
    look: (region: RegionFlag, sn = A, screenId = 1) => layers(region, sn, screenId).map(({ general }) => general.name),
    /** The regions in which presets are shown, by the names of these presets. */
    regions: (sn = A) =>
      Object.fromEntries(
        model
          .device(sn)
          .presetList.filter(({ currentRegion }) => currentRegion)
          .map(({ name, currentRegion }) => [name, currentRegion]),
      ),
    screens: (projectId = 'PRJ1') => model.send('GET vexhub/screen/normal-screen', { query: { projectId } }).data.list,
  };
}
