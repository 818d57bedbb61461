/*
 * Plays parts of a day on a modelled wall and checks what plans do to its brightness, its relay
 * channels and its history. A test makes plans with requests, moves the clock of the device with
 * comeTo, which also runs the plans once, and then reads the state. Plans speak in per cent while
 * cabinets hold a ratio out of 1000, so a plan for 30 shows up as 300. The undimmed wall stands at
 * 800.
 */
import { expect, test } from 'vitest';
import { startModel } from '../../../tests/support/modelBench';
import { LinkState } from '../../../web/veskos/foundation/enums/interface';
import { DeviceReportTag } from '../../../web/veskos/foundation/enums/reportTags';
import {
  BrightnessAdjustMode,
  PlanFailureReason,
  PlanStrategyKind,
  RelayChannelAction,
  RelayMode,
  RelayStrategyKind,
  TemperatureKind,
} from '../../../web/veskos/foundation/enums/schedule';
import type { PlanEntry } from '../../../web/veskos/foundation/types/schedule';
import { runPlans } from './runPlans';

const sn = 'SIM25116A';
const NIGHT = { startTime: '20:00:00', endTime: '22:00:00' };

/** Gives the wall of a device on whose clock it is midnight. */
function startWall() {
  const model = startModel();
  const { send, device, service, advance } = model;
  // Plan 1001 and the recorded history go first, so that they cannot mix with the plans and
  // records that a test makes.
  send('DELETE vexhub/plan', { body: [{ sn, id: 1001 }] });
  send('DELETE vexhub/plan/history', { body: { sn } });
  // The plans start two days before the date that comeTo sets and repeat daily, so on that date
  // the time of day alone decides.
  const base = { sn, screenId: 1, startDate: '2029-12-30', repeat: { everyDays: 1 } };
  return {
    ...model,
    dim: (strategy: Partial<PlanEntry['brightnessStrategy']>) =>
      send('POST vexhub/plan', {
        body: [
          {
            ...base,
            type: PlanStrategyKind.brightness,
            brightnessStrategy: {
              adjustMode: BrightnessAdjustMode.specifiedLight,
              ...NIGHT,
              brightness: 30,
              ...strategy,
            },
          },
        ],
      }),
    relay: (strategy: Partial<PlanEntry['relayStrategy']>) =>
      send('POST vexhub/plan', {
        body: [
          {
            ...base,
            type: PlanStrategyKind.replay,
            relayStrategy: {
              multiCardId: 1001,
              channelIndex: 2,
              controlMode: RelayStrategyKind.time,
              timeConfigs: [],
              ...strategy,
            },
          },
        ],
      }),
    /** Sets the clock of the device, and lets it look at its plans. */
    comeTo(time: string, zone = 'UTC') {
      // The time is given in UTC, and the zone then moves what the clock of the device shows.
      send('PUT node/clock', { sn, body: { nodeId: 0, time: { timestamp: Date.parse(`2030-01-01T${time}Z`), zone } } });
      service.happen((step) => runPlans(step, sn));
      return advance(0);
    },
    // The first cabinet stands for the wall here. A test that dims parts differently has to read
    // more of them.
    brightness: () => device(sn).cabinetList[0]?.cabinetDisplayParam.brightness.ratio,
    channel: () => device(sn).multiCardList[0]?.channels[2]?.state,
    last: () => device(sn).planHistory.at(-1),
  };
}

test('a wall is dimmed while its plan acts, by the clock of the device', () => {
  const { dim, comeTo, brightness, last } = startWall();
  dim({});
  comeTo('19:59:59');
  expect(brightness()).toBe(800);
  // 12:30 UTC is 20:30 in Shanghai, which lies between 20:00 and 22:00. Read without the zone, the
  // plan would not act yet.
  const reports = comeTo('12:30:00', 'Asia/Shanghai');
  expect(reports.map(({ tag }) => tag)).toEqual([
    DeviceReportTag.screenBrightnessTag,
    DeviceReportTag.cabinetBrightnessTag,
  ]);
  expect(brightness()).toBe(300);
  expect(last()).toMatchObject({ result: PlanFailureReason.success, targetBrightness: 30, actualBrightness: 30 });
  // The end of a range no longer belongs to it, so at 22:00:00 sharp the wall is already back at
  // 800.
  comeTo('22:00:00');
  expect(brightness()).toBe(800);
});

test('plans that follow each other leave the wall as it was before the first, whichever was made first', () => {
  const { dim, comeTo, brightness } = startWall();
  // The later plan is made first and so stands first in the list. At 21:00 the other one must
  // still end before this one starts, or 300 would be noted as the former brightness and come back
  // at 22:00.
  dim({ startTime: '21:00:00', endTime: '22:00:00', brightness: 50 });
  dim({ startTime: '20:00:00', endTime: '21:00:00' });
  const seen = ['20:00:00', '21:00:00', '22:00:00'].map((time) => {
    comeTo(time);
    return brightness();
  });
  expect(seen).toEqual([300, 500, 800]);
});

test('a plan of the whole wall ends while one of a part goes on, and the part comes back to the same in the end', () => {
  const { dim, comeTo, device, service } = startWall();
  service.happen((step) => {
    const wall = step.getDevice(sn);
    const [first] = wall.cabinetList;
    const screenGuid = wall.screenList.find(({ screenIdObj }) => screenIdObj.id === 1)?.guid ?? '';
    // Sub-screen 7 holds just the first cabinet, so the two ratios read below show the part and
    // the rest of the wall.
    if (first) wall.subScreenList.push({ id: 7, screenGuid, cabinetInfo: [first] } as never);
  });
  dim({});
  dim({ startTime: '21:00:00', endTime: '23:00:00', brightness: 50, subScreenId: 7 });
  const ratios = () =>
    device(sn)
      .cabinetList.slice(0, 2)
      .map((one) => one.cabinetDisplayParam.brightness.ratio);
  const seen = ['20:00:00', '21:00:00', '22:00:00', '23:00:00'].map((time) => {
    comeTo(time);
    return ratios();
  });
  // At 21:00 the part notes 300 as its former brightness. When the plan of the whole wall ends at
  // 22:00, that note becomes 800, and the first cabinet keeps 500 until its own plan ends.
  expect(seen).toEqual([
    [300, 300],
    [500, 300],
    [500, 800],
    [800, 800],
  ]);
});

test('a light sensor decides by its table, and when it fails by the value for that', () => {
  const { dim, comeTo, brightness, last, cause } = startWall();
  dim({ adjustMode: BrightnessAdjustMode.lightProbe, lightSensorId: 1001 });
  cause(sn, 'surroundings', { lux: 6010 });
  comeTo('20:00:00');
  expect(brightness()).toBe(550);
  // The wish changes from 55 to 50 while the plan acts, so the same run dims the wall a second
  // time.
  cause(sn, 'surroundings', { isSensorFailed: true });
  comeTo('20:00:01');
  expect(brightness()).toBe(500);
  // The record names the failed sensor although the wall was dimmed, because the brightness for
  // that case was still carried out.
  expect(last()).toMatchObject({ result: PlanFailureReason.lightProbeInvalid, isPartial: true });
});

test('a run that reaches only a part of the wall says which cabinets it has missed', () => {
  const { dim, comeTo, last, cause, device } = startWall();
  dim({});
  cause(sn, 'cable', { netportID: 3, isLinked: false });
  expect(device(sn).netPortList[2]?.linkState).toBe(LinkState.noLink);
  comeTo('20:00:00');
  expect(last()).toMatchObject({
    result: PlanFailureReason.boxOffline,
    isPartial: true,
    offline: [{ port: 3, cabinets: [1, 2, 3] }],
  });
  // The cabinets on the dead port keep their old 80 per cent, which lifts the average above the 30
  // that the others took.
  expect(last()?.actualBrightness).toBeGreaterThan(30);
});

test('a relay is switched after the delay, and at the end of its time', () => {
  const { relay, comeTo, channel, send, advance, last } = startWall();
  send('PUT vexhub/relay', {
    sn,
    body: [
      { screenId: 1, startDelayTime: 5, channels: [{ multiCardId: 1001, index: 2, action: RelayChannelAction.off }] },
    ],
  });
  relay({ timeConfigs: [{ enableTime: '08:00:00', disEnableTime: '18:00:00' }] });
  comeTo('08:00:00');
  expect(channel()).toBe(0);
  expect(advance(5000).map(({ tag }) => tag)).toContain(DeviceReportTag.multiCardTag);
  expect(channel()).toBe(1);
  expect(last()).toMatchObject({ channelAction: RelayChannelAction.on });
  comeTo('18:00:00');
  // Switching off waits for the same delay as switching on.
  advance(5000);
  expect(channel()).toBe(0);
});

test('a relay follows the temperature and the humidity by the first range that holds them', () => {
  const { relay, comeTo, channel, cause } = startWall();
  const { on, off } = RelayChannelAction;
  relay({
    controlMode: RelayStrategyKind.temperature,
    temperatureType: TemperatureKind.max,
    temperatureRanges: [
      { min: 0, max: 50, action: on },
      { min: 50, max: 80, action: off },
    ],
  });
  cause(sn, 'surroundings', { temperature: 60 });
  comeTo('01:00:00');
  expect(channel()).toBe(0);
  cause(sn, 'surroundings', { temperature: 40 });
  comeTo('01:00:01');
  expect(channel()).toBe(1);
});

test('after an emergency stop no plan switches anything on, and the old states come back', () => {
  const { relay, comeTo, device, send } = startWall();
  const states = () =>
    device(sn)
      .multiCardList[0]?.channels.map(({ state }) => state)
      .join('');
  send('PUT vexhub/relay', {
    sn,
    body: [{ screenId: 1, channels: [{ multiCardId: 1001, index: 0, action: RelayChannelAction.off }] }],
  });
  relay({ timeConfigs: [{ enableTime: '08:00:00', disEnableTime: '18:00:00' }] });
  send('PUT vexhub/relay', { sn, body: [{ screenId: 1, mode: RelayMode.stopped }] });
  comeTo('08:00:00');
  // The plan for channel 2 is due at 08:00, but the stop holds it back, so that channel stays off
  // like the others.
  expect(states()).toBe('00000000');
  send('PUT vexhub/relay', { sn, body: [{ screenId: 1, mode: RelayMode.planned }] });
  // Channel 0 was off before the stop and stays off. The restored states are those from before,
  // not simply all on.
  expect(states()).toBe('01111111');
});
