/*
 * Handles the timing, colour and HDR settings of interfaces, along with the checks that forms make
 * before they send a setting. Checks bring a short or full timing into one form and estimate the
 * bandwidth without changing the record here. Changes go through changeInterfaces, which is given
 * the step and a function to apply to a record. HDR requests add a second report with the
 * configuration, after the records have been changed.
 */
import type { Body } from '../../../web/veskos/api/contract/index';
import type { INTERFACE_TIMING_ENDPOINTS } from '../../../web/veskos/api/contract/interfaces/timing';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import {
  EdidTimingStandard,
  InterlaceMode,
  TimingField,
  TimingSelect,
} from '../../../web/veskos/foundation/enums/timing';
import type { InterfaceRecord } from '../../../web/veskos/foundation/types/interface';
import type { Timing } from '../../../web/veskos/foundation/types/timing';
import { requireOnline } from '../deviceStatus';
import { evenWhileBusy, type Handlers } from '../handler';
import { refuse } from '../Refusal';
import { findScreenOfOutput } from '../screens/lookups';
import { setOutputTimings } from '../screens/outputTiming';
import type { DeviceState } from '../state';
import type { Step } from '../transact';
import { withChanges } from '../withChanges';
import { estimateBandwidth } from './bandwidth';
import { type Asked, changeInterfaces, type OfInterface, setField } from './changeInterfaces';
import { chooseTiming } from './chooseTiming';
import { factoryHdr, factoryHdrOverrides } from './factorySettings';
import { getInterface } from './lookups';
import { toWholeGroups } from './physicalGroups';
import { type ColourField, listAllowedDepths, setColour } from './signalColour';
import { toTiming } from './timings';

type TimingCheck = Body<'POST vexhub/interface/timing-check'>[number];
type Check = TimingCheck | Body<'POST vexhub/interface/thumbtiming-check'>[number];

const { interfaceHdrTag, interfaceHdrConfigTag } = DeviceReportTag;

const check = evenWhileBusy(({ device, body }: Asked<Check[]>) => body.map((entry) => estimate(device, entry)));

/**
 * One request can name several devices. An entry without its own sn falls back to the device of
 * the step, and is refused if there is none. The answers are grouped by sn in order of first
 * appearance, and each device must be online.
 */
const checkAcrossDevices = ({ body, device, getDevice }: Step & { body: Check[]; device: DeviceState | undefined }) => {
  const snOf = (entry: Check) => entry.sn || device?.baseInfo.sn || refuse('no device is named');
  return [...new Set(body.map(snOf))].map((sn) => ({
    sn,
    estimateThumbTimingResponse: body
      .filter((entry) => snOf(entry) === sn)
      .map((entry) => estimate(requireOnline(getDevice(sn)), entry)),
  }));
};

/**
 * The field name picks both the part of the body that is read and the setting that is written, so
 * one function serves all five colour requests.
 */
const chooseColour =
  <Field extends ColourField>(field: Field) =>
  (step: Asked<(OfInterface & Record<Field, { preset: number }>)[]>) =>
    changeInterfaces(step, (record, entry) => setColour(record, field, entry[field].preset));

export const timingHandlers: Handlers<typeof INTERFACE_TIMING_ENDPOINTS> = {
  'POST interface/timing-check': check,
  'POST interface/thumbtiming-check': check,
  'POST vexhub/interface/timing-check': checkAcrossDevices,
  'POST vexhub/interface/thumbtiming-check': checkAcrossDevices,

  'POST interface/depth-rectify': evenWhileBusy(({ device, body }) =>
    body.map(({ interfaceId, tagName, value }) => {
      const record = getInterface(device, interfaceId);
      // If the form is about to change the dynamic range, the offered value counts, otherwise the
      // one in use. On SDI_12G, an offered HDR10 leaves 10 bit as both minimum and maximum.
      const dynamicRange = tagName === TimingField.dynamicRange ? value : record.colorDynamicRange.actual;
      const depths = listAllowedDepths(record, dynamicRange);
      return { tagValueEnum: depths, tagValueMin: Math.min(...depths), tagValueMax: Math.max(...depths) };
    }),
  ),

  'POST interface/thumbtiming-2-timing': evenWhileBusy(({ body }) =>
    body.map(({ interfaceId, thumbTiming }) => ({ interfaceId, timing: toTiming(thumbTiming) })),
  ),

  'PUT interface/preset-timing'(step) {
    const { device, body } = step;
    // Outputs that belong to a screen are split from the other interfaces, because their timings
    // are set together through setOutputTimings.
    const [used, free] = [true, false].map((isUsed) =>
      body.filter(({ interfaceId }) => (findScreenOfOutput(device, interfaceId) !== undefined) === isUsed),
    );
    // The pairs become a Map, so if an interface is named twice, its last timing counts.
    const timings = used?.map(({ interfaceId, presetTiming }) => [interfaceId, complete(presetTiming)] as const);
    setOutputTimings(step, device, new Map(timings));
    if (!free?.length) return;
    changeInterfaces({ ...step, body: toWholeGroups(device.interfaceList, free) }, (record, { presetTiming }) =>
      chooseTiming(device, record, complete(presetTiming), TimingSelect.presetTiming),
    );
  },

  'PUT interface/preset-thumb-timing': (step) =>
    changeInterfaces(
      { ...step, body: toWholeGroups(step.device.interfaceList, step.body) },
      (record, { presetThumbTiming: wish }) =>
        chooseTiming(step.device, record, toTiming(wish), wish.timingSelect ?? TimingSelect.presetThumbTiming),
    ),

  'PUT interface/color-space': chooseColour('colorSpace'),
  'PUT interface/color-depth': chooseColour('colorDepth'),
  'PUT interface/color-gamut': chooseColour('colorGamut'),
  'PUT interface/color-range': chooseColour('colorRange'),
  'PUT interface/color-dynamic-range': chooseColour('colorDynamicRange'),

  'PUT interface/hdr'(step) {
    const { device } = step;
    // The body comes either as a bare array or with the array under list.
    const body = 'list' in step.body ? step.body.list : step.body;
    changeInterfaces(
      { ...step, body },
      (record, { interfaceId: _id, hdr, ...overrides }) => {
        // What remains after interfaceId and hdr are taken out counts as overrides. A record that
        // has no overrides keeps none, as the assignment is skipped.
        record.hdr = withChanges(record.hdr, hdr);
        record.hdrOverrides &&= withChanges(record.hdrOverrides, overrides);
      },
      [interfaceHdrTag, 'hdr'],
    );
    // This must follow the change, since the report is read from the records and not from the
    // request.
    reportHdrConfig(step, device, body);
  },

  'PUT interface/reset/hdr'(step) {
    changeInterfaces(
      step,
      (record) => {
        record.hdr = factoryHdr();
        record.hdrOverrides &&= factoryHdrOverrides();
      },
      [interfaceHdrTag, 'hdr'],
    );
    reportHdrConfig(step, step.device, step.body);
  },

  'PUT interface/ledhdr': setField('hdr', interfaceHdrTag),
};

/**
 * Both kinds of check end here. The full timing is put in after the entry is spread, so it
 * replaces the one that was sent.
 */
function estimate(device: DeviceState, entry: Check) {
  const timing = 'thumbTiming' in entry ? toTiming(entry.thumbTiming) : complete(entry.timing);
  return estimateBandwidth(getInterface(device, entry.interfaceId), entry.tagName, { ...entry, timing });
}

/**
 * The defaults stand before the spread, so values that were sent win over them. The blanking
 * stands after it and is always worked out anew: a total of 2200 with 1920 visible gives 280.
 */
const complete = (timing: TimingCheck['timing']): Timing => ({
  interlaced: InterlaceMode.LineByLine,
  standardType: EdidTimingStandard.NoStandard,
  ...timing,
  hBlank: timing.horizontal.totalTime - timing.horizontal.addTime,
});

/**
 * Overrides are spread first, so they cannot replace the id or hdr. A record without them adds
 * nothing.
 */
const describeHdr = ({ interfaceId, hdr, hdrOverrides }: InterfaceRecord) => ({ ...hdrOverrides, interfaceId, hdr });

/**
 * Reports just the interfaces that the request named, in its order.
 */
function reportHdrConfig({ report }: Step, device: DeviceState, named: OfInterface[]): void {
  const entries = named.map(({ interfaceId }) => describeHdr(getInterface(device, interfaceId)));
  report(device, interfaceHdrConfigTag, entries);
}
