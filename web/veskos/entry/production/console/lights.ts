import { getVideoStationPeripheralLight, putVideoStationPeripheralLight } from '../../../api/endpoints/videoStation';
import type { LightType } from '../../../foundation/enums/consoleSettings';
import { OnOff } from '../../../foundation/enums/screen';
import type { LightRecord } from '../../../foundation/types/consoleSettings';
import type { TestRun } from '../runner/productionTest';
import { noteLights, putLightsBack } from './leftOnConsole';

export const LEVEL_MS = 2000;

/** The levels that a test goes through, in per cent, for screens and for the lights of knobs and faders. */
export const BRIGHTNESS_LEVELS = [10, 30, 50, 70, 100];

export const STRIP_COLOURS: readonly (readonly [name: 'red' | 'green' | 'blue' | 'white', LightRecord['color']])[] = [
  ['red', { R: 255, G: 0, B: 0 }],
  ['green', { R: 0, G: 255, B: 0 }],
  ['blue', { R: 0, G: 0, B: 255 }],
  ['white', { R: 255, G: 255, B: 255 }],
];

export type SetLights = (change: Partial<LightRecord>, type?: LightType) => Promise<unknown>;

/**
 * Takes the console's lights of these types for a test, and puts them back as they were at its end. A console without
 * one of the types fails the test, as nothing of it would have been seen.
 */
export async function takeLights(run: TestRun<never>, types: readonly LightType[]): Promise<SetLights> {
  const all = await run.need(getVideoStationPeripheralLight());
  const lights = all.filter(({ lightType }) => types.includes(lightType));
  const missing = types.find((type) => !lights.some(({ lightType }) => lightType === type));
  if (missing !== undefined) run.fail(`no light of type ${missing}`);
  noteLights(lights);
  let pending: Promise<unknown> | undefined;
  run.atEnd(() => {
    const putBack = putLightsBack(lights);
    // The last request of the test may arrive after this one, so the lights are put back once more when it is answered.
    return pending ? pending.then(() => putLightsBack(lights)) : putBack;
  });
  return async (change, type) => {
    const changed = lights
      .filter(({ lightType }) => type === undefined || lightType === type)
      .map((light) => ({ ...light, onOff: OnOff.on, ...change }));
    const failure = await run.change(() => {
      const sent = putVideoStationPeripheralLight(changed).finally(() => {
        if (pending === sent) pending = undefined;
      });
      pending = sent;
      return sent;
    });
    if (failure) await run.need(failure);
  };
}
