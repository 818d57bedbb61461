import { expect } from 'vitest';
import type { Form } from '../../simulator/model/command';
import type { IncidentDetails, IncidentName } from '../../simulator/model/incidents';
import type { SimulatedService } from '../../simulator/SimulatedService';
import type { Body, EndpointName } from '../../web/veskos/api/contract/index';
import { deviceManager } from '../../web/veskos/device/core/DeviceManager';
import { LOADING_STEPS } from '../../web/veskos/device/core/sectionLoaders';
import { DEVICE_REPORT_CHANNEL, deviceReportBus } from '../../web/veskos/device/reports/reportBus';
import { DeviceBusinessState } from '../../web/veskos/foundation/enums/device';
import type { DeviceReportTag } from '../../web/veskos/foundation/enums/reportTags';
import type { DeviceState } from '../../web/veskos/foundation/stores/deviceSections';
import { DeviceStoreKey } from '../../web/veskos/foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo } from '../../web/veskos/foundation/stores/readDeviceSections';
import { type LiveOptions, startLiveConsole } from './liveConsole';
import type { OtherConsole } from './otherConsole';

const UNUSED_TAG = 0xfffffe;

/** The sections that are not compared: the description is no plain data, and the clock runs by itself. */
const NOT_COMPARED = [DeviceStoreKey.xml, DeviceStoreKey.clockInfo];

interface Step {
  name: string;
  run(other: { sn: string; service: SimulatedService; send: OtherConsole['send'] }): void;
}

export const request = <Name extends EndpointName>(name: Name, body: Body<Name>, form?: Form): Step => ({
  name,
  run: ({ sn, send }) => send(sn, name, body, form),
});

export const incident = <Name extends IncidentName>(name: Name, details: IncidentDetails<Name>): Step => ({
  name,
  run: ({ sn, service }) => service.cause(sn, name, details),
});

/** Sends a report to the page, as the socket hands it over. */
export const emitReport = (sn: string, tag: DeviceReportTag, protocolData: unknown, source = 'other', seq = 0) =>
  deviceReportBus.emit(DEVICE_REPORT_CHANNEL, { tag, protocolHeader: { sn, seq, source }, protocolData });

/** Starts the live console, with checks that its handlers make the right thing of reports. */
export async function startLiveReports(options?: LiveOptions) {
  const page = await startLiveConsole(options);
  const { service, device, send } = page;

  /** Waits until all reports have come. They keep their order, so a last one is sent and awaited. */
  async function untilReported(sn: string): Promise<void> {
    await expect.poll(() => device(sn).baseInfo.status).toBe(DeviceBusinessState.businessFree);
    await new Promise<void>((resolve) => {
      const stop = deviceReportBus.on(DEVICE_REPORT_CHANNEL, ({ tag }) => {
        if (tag !== UNUSED_TAG) return;
        stop();
        resolve();
      });
      service.cause(sn, 'report', { tag: UNUSED_TAG, body: {} });
    });
  }

  /** Waits until the device's sections in the page are what a load would give now, and gives them. */
  async function expectTrueStores(sn: string, step = ''): Promise<DeviceState> {
    await untilReported(sn);
    const fresh = await loadWithoutStoring(sn);
    const keys = Object.keys(fresh) as DeviceStoreKey[];
    const readStored = () => Object.fromEntries(keys.map((key) => [key, deviceManager.getDeviceStoreByKey(sn, key)]));
    await expect.poll(readStored, { message: step }).toEqual(fresh);
    return fresh;
  }

  /** Checks the sections after each step. Every step has to change the device, or it would prove nothing. */
  async function expectTrueAfterEach(sn: string, steps: readonly Step[]): Promise<void> {
    let before = await expectTrueStores(sn, 'the first load');
    for (const [at, step] of steps.entries()) {
      const name = `step ${at}: ${step.name}`;
      step.run({ sn, send, service });
      const after = await expectTrueStores(sn, name);
      expect(after, name).not.toEqual(before);
      before = after;
    }
  }

  return { ...page, untilReported, expectTrueStores, expectTrueAfterEach };
}

/** Reads a device as the page would load it, without telling the page. */
export async function loadWithoutStoring(sn: string): Promise<DeviceState> {
  const record = readDeviceBaseInfo(sn);
  if (!record) throw new Error(`The page does not know ${sn}.`);
  const loaders = LOADING_STEPS.flat().filter(
    ({ sections: [key], isOffered, isOnDemand }) =>
      !NOT_COMPARED.includes(key) &&
      isOffered?.(record) !== false &&
      (!isOnDemand || deviceManager.getDeviceStoreByKey(sn, key) !== undefined),
  );
  const results = await Promise.all(loaders.map(({ read }) => read(record)));
  expect(results.filter((result) => 'code' in result)).toEqual([]);
  // The report of a block state says more than the request does.
  const { blockStateInfo: _, ...sections }: DeviceState = Object.assign({}, ...results);
  return sections;
}
