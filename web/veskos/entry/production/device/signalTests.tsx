// The tests in which the device measures what comes in through a cable. The operator then confirms the reading.

import { postNodeGenlockOutput, putNodeGenlock } from '../../../api/endpoints/nodeCards';
import { getNodeGenlock } from '../../../api/endpoints/nodeSettings';
import { getNodeExtGenlock, getNodeLtc } from '../../../api/endpoints/productionTests';
import { getGenlockFeatureSupport } from '../../../device/capabilities/genlockFeatures';
import { FRAME_RATE_SCALE } from '../../../device/timing/resolutions';
import { DeviceSort } from '../../../foundation/enums/device';
import { OnOff } from '../../../foundation/enums/screen';
import { GenlockSourceKind } from '../../../foundation/enums/synchronisation';
import { colon } from '../../../foundation/messages/colon';
import { readDeviceBaseInfo, readDeviceXml } from '../../../foundation/stores/readDeviceSections';
import { formatHertz } from '../../../foundation/utils/formatTiming';
import { productionTest } from '../runner/productionTest';
import { formatProductionText, useProductionText } from '../runner/productionText';
import { readUntil } from './followDevice';

/** How long a device may take to lock to a new beat, or to read a timecode. It needs much less. */
const SIGNAL_LIMIT_MS = 10_000;

/**
 * The rates of the beat, in hundredths of a hertz. There are two, so that a beat from elsewhere in the factory is not
 * taken for that of the device.
 */
const RATES = [5000, 6000] as const;
const RATE_TOLERANCE = 5;

const formatRate = (frame: number) => formatHertz(frame / FRAME_RATE_SCALE);

const nodeOf = (sn: string) => ({ nodeId: readDeviceBaseInfo(sn)?.nodeId });

/** The test of the genlock. The device makes a beat of its own, and has to find the same at its input. */
export const genlockTest = productionTest<{ frame?: number }>({
  key: 'genlock',
  titleId: 'production-menu-genlock',
  stepIds: ['production-genlock-step1', 'production-genlock-step2', 'production-genlock-step3'],
  judge: 'operator',
  isOffered: ({ sn }) => getGenlockFeatureSupport(readDeviceXml(sn)).genlockOut,
  cables: 1,
  async run(run) {
    const { sn, need, tell, note, show, atEnd, fail } = run;
    const target = { sn };
    tell('production-genlock-configuring');
    const { genlock, genlockOut = OnOff.off } = await need(getNodeGenlock({ nodeId: nodeOf(sn).nodeId }, target));
    const { frame: before } = await need(getNodeExtGenlock(nodeOf(sn), target));
    const rate = RATES.find((one) => Math.abs(one - before) > RATE_TOLERANCE) ?? RATES[0];
    atEnd(() => putNodeGenlock({ genlock }, target));
    atEnd(() => postNodeGenlockOutput({ enable: genlockOut }, target));
    await need(putNodeGenlock({ genlock: { type: GenlockSourceKind.internalFrame, frame: rate } }, target));
    await need(postNodeGenlockOutput({ enable: OnOff.on }, target));

    show({});
    const isOwn = ({ frame }: { frame: number }) => Math.abs(frame - rate) <= RATE_TOLERANCE;
    const reading = await readUntil(run, () => need(getNodeExtGenlock(nodeOf(sn), target)), isOwn, SIGNAL_LIMIT_MS);
    show(reading);
    const words = `${formatProductionText({ id: 'production-genlock-frame-rate' })}${colon()}${formatRate(reading.frame)}`;
    if (!isOwn(reading)) fail(`${words} ≠ ${formatRate(rate)}`);
    note(words);
    tell('production-genlock-test-complete');
  },
  Live: function GenlockRate({ state }) {
    const format = useProductionText();
    if (!state) return null;
    const { frame } = state;
    const rate = frame === undefined ? format({ id: 'production-genlock-reading' }) : formatRate(frame);
    return (
      <p>
        {format({ id: 'production-genlock-frame-rate' })}
        {colon()}
        {rate}
      </p>
    );
  },
});

const TIMECODE = /^(\d{1,2}:\d{1,2}:\d{1,2})[:;.]\d+$/;

/** Hours, minutes and seconds. */
const toClock = (time: string) => TIMECODE.exec(time)?.[1];

/** The test of the timecode input. A timecode that stands still may be left over from before, so it has to run. */
export const timecodeInTest = productionTest<string>({
  key: 'ltcIn',
  titleId: 'production-menu-ltc',
  stepIds: ['production-ltc-desc-step1'],
  busyId: 'production-ltc-btn-loading',
  judge: 'operator',
  isOffered: ({ sort }) => sort === DeviceSort.videoSwitch,
  cables: 1,
  async run(run) {
    const { sn, need, tell, note, show, fail } = run;
    tell('production-ltc-testing');
    const read = () => need(getNodeLtc(nodeOf(sn), { sn }));
    const first = await read();
    const runs = ({ time }: { time: string }) => toClock(time) !== undefined && time !== first.time;
    const last = await readUntil(run, read, runs, SIGNAL_LIMIT_MS);
    const id = runs(last) ? 'production-ltc-self-check-result-normal' : 'production-ltc-self-check-result-fail';
    const result = `${formatProductionText({ id })} ${toClock(last.time) ?? '--:--:--'}`;
    show(result);
    if (!runs(last)) fail(result);
    note(result);
  },
  Live: ({ state }) => state && <p>{state}</p>,
});
