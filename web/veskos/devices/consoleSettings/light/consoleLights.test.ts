import { expect, test } from 'vitest';
import { connectPage } from '../../../../../tests/support/connectedPage';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { LightType } from '../../../foundation/enums/consoleSettings';
import type { LightRecord } from '../../../foundation/types/consoleSettings';
import { consoleLightsAtom, lightSetting, readLights, resetLights } from './consoleLights';
import { LIGHT_GROUPS, LightSection } from './lightSections';

const LIGHTS = 'PUT vexhub/video-station/peripheral/light';
const REFUSAL = { kind: 'refusal', code: 7, endpoint: LIGHTS, times: 1 } as const;
const RED = { R: 255, G: 0, B: 0 };

const listGroup = (wanted: LightSection, lights: readonly LightRecord[] = consoleLightsAtom.get()) =>
  lights.filter((light) => LIGHT_GROUPS.find(({ key }) => key === wanted)?.holds(light));

test('a reset without the defaults of the console changes nothing and says so', async () => {
  const { service, toasts } = await connectPage();
  service.faults.add({ kind: 'refusal', code: 7, endpoint: 'GET vexhub/feature-description', times: 1 });
  await readLights();
  const before = consoleLightsAtom.get();
  await resetLights();
  expect([consoleLightsAtom.get(), toasts]).toEqual([before, ['The operation failed. Please try again.']]);
});

test('each light stands in its section, also where others are missing', async () => {
  const { service } = await connectPage();
  service.faults.add({ kind: 'sparse' });
  await readLights();
  const count = (lights: readonly LightRecord[]) => LIGHT_GROUPS.map(({ key }) => listGroup(key, lights).length);
  expect(count(consoleLightsAtom.get())).toEqual([1, 1, 1, 1, 1, 1, 4, 8]);
  expect(consoleLightsAtom.get()).not.toContainEqual(expect.objectContaining({ lightType: LightType.power }));

  service.cause('SIM30006A', 'consoleModel', { lights: [LightType.logo] });
  service.happen(({ state }) => {
    state.lights = state.lights.filter(({ lightType, index }) => lightType !== LightType.screen || index === 0);
  });
  await readLights();
  expect(count(consoleLightsAtom.get())).toEqual([1, 0, 0, 0, 1, 1, 4, 8]);
});

test('a light that is set while the lights are read keeps what was set', async () => {
  const { service } = await connectPage();
  await readLights();
  const readDim = (lights: readonly LightRecord[]) => lights.filter(({ brightness }) => brightness === 11).length;
  const reading = readLights();
  const hand = lightSetting.begin(listGroup(LightSection.lcd));
  hand.move((light) => ({ ...light, brightness: 11 }));
  await reading;
  expect(readDim(consoleLightsAtom.get())).toBe(1);
  await hand.end();
  expect([readDim(consoleLightsAtom.get()), readDim(service.state.lights)]).toEqual([1, 1]);
});

test('lights of two sections that change within one wait both arrive, and a refusal puts the old ones back', async () => {
  const { service, toasts } = await connectPage();
  await readLights();
  const [screens, knobs] = [listGroup(LightSection.lcd), listGroup(LightSection.midiknob)];
  const hands = [screens, knobs].map((lights) => lightSetting.begin(lights));
  for (const hand of hands) hand.move((light) => ({ ...light, brightness: 11 }));
  await Promise.all(hands.map((hand) => hand.end()));
  const readDim = () => service.state.lights.filter(({ brightness }) => brightness === 11);
  expect(readDim()).toHaveLength(5);

  const [, second = expect.unreachable()] = listGroup(LightSection.midiknob);
  service.faults.add(REFUSAL);
  expect(await lightSetting.set([second], (light) => ({ ...light, color: RED }))).toBe(false);
  expect(listGroup(LightSection.midiknob)[1]?.color).toEqual(second.color);
  expect(toasts).toHaveLength(1);
  expect(await lightSetting.set([second], (light) => ({ ...light, color: RED }))).toBe(true);
  expect(service.state.lights.filter(({ color }) => color.G === 0 && color.R === 255)).toMatchObject([
    { lightType: LightType.midiknob, index: 1 },
  ]);

  service.faults.add(REFUSAL);
  await resetLights();
  expect(listGroup(LightSection.lcd)[0]?.brightness).toBe(11);
  await resetLights();
  expect([listGroup(LightSection.lcd)[0]?.brightness, readDim()]).toEqual([70, []]);
});

test('a light that is dimmed keeps the colour that another console has given it', async () => {
  const { service, other } = await startLiveConsole();
  await readLights();
  const [knob = expect.unreachable()] = listGroup(LightSection.midiknob) ?? [];
  other(LIGHTS, { body: [{ ...knob, color: RED }] });
  expect(await lightSetting.set([knob], (light) => ({ ...light, brightness: 11 }))).toBe(true);
  const dim = service.state.lights.filter(({ brightness }) => brightness === 11);
  expect(dim).toMatchObject([{ lightType: LightType.midiknob, index: knob.index, color: RED }]);
  expect(consoleLightsAtom.get().filter(({ brightness }) => brightness === 11)).toMatchObject([{ color: RED }]);
});
