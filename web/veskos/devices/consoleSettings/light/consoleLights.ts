import { createSetting } from '../../../../kit/form/createSetting';
import { toast } from '../../../../kit/toast/toast';
import { repeatChange } from '../../../api/changes/repeatChange';
import { describeRefusal } from '../../../api/changes/tellRefusal';
import { type Failure, isSuccess } from '../../../api/client/serviceReply';
import { getVideoStationPeripheralLight, putVideoStationPeripheralLight } from '../../../api/endpoints/videoStation';
import { readConsoleSection } from '../../../device/utils/xml/XmlUtils';
import { LightType } from '../../../foundation/enums/consoleSettings';
import { OnOff } from '../../../foundation/enums/screen';
import { formatMessage } from '../../../foundation/messages/lookup';
import { createAtom } from '../../../foundation/stores/atom';
import type { LightRecord } from '../../../foundation/types/consoleSettings';

type Lights = readonly LightRecord[];

/** How long a slider has to rest before its value is sent. */
const LIGHT_WAIT_MS = 300;

/** All lights of the console but that of its power button, which nobody sets. @owner page */
export const consoleLightsAtom = createAtom<Lights>('console-lights', []);

const nameLight = ({ lightType, index }: Pick<LightRecord, 'lightType' | 'index'>) => `${lightType} ${index}`;

/** Gives the lights to show, in the order of their numbers, by which the rows of a section are named. */
const toShownLights = (lights: Lights) =>
  lights.filter(({ lightType }) => lightType !== LightType.power).toSorted((a, b) => a.index - b.index);

/** Gives the new record of each light that is among the changed ones. */
function putLights(changed: Lights): void {
  const byName = new Map(changed.map((light) => [nameLight(light), light]));
  consoleLightsAtom.set(consoleLightsAtom.get().map((light) => byName.get(nameLight(light)) ?? light));
}

/** The values of lights as a setting. Lights that change together leave as one request. */
export const lightSetting = createSetting<LightRecord, LightRecord, Failure>({
  read: (light) => light,
  nameOf: nameLight,
  track(light) {
    const key = nameLight(light);
    return { key, find: () => consoleLightsAtom.get().find((other) => nameLight(other) === key) };
  },
  receiverOf: () => 'console',
  /** A request carries whole records, and no report tells of what another console has changed in them. */
  async askUnseen(_console, lights) {
    const reply = await getVideoStationPeripheralLight();
    if (!isSuccess(reply)) {
      toast.error(describeRefusal(reply));
      return false;
    }
    const names = lights.map(nameLight);
    putLights(reply.data.filter((light) => names.includes(nameLight(light))));
    return true;
  },
  draw: (edits) => putLights(edits.map(({ value }) => value)),
  send: (_console, edits, repetition) =>
    repeatChange(() => putVideoStationPeripheralLight(edits.map(({ value }) => value)), repetition),
  tellRefusal: (_console, failure) => toast.error(describeRefusal(failure)),
  readBack: () => readLights(),
  pace: { afterRestMs: LIGHT_WAIT_MS },
});

/** Reads the lights. The console sets them to their values again, in case they have just been switched on. */
export async function readLights(): Promise<Failure | undefined> {
  const before = consoleLightsAtom.get();
  const reply = await getVideoStationPeripheralLight();
  if (!isSuccess(reply)) return reply;
  // What the operator has set meanwhile is newer than the answer, and must not be taken back.
  if (consoleLightsAtom.get() !== before) return undefined;
  const lights = Array.isArray(reply.data) ? reply.data : [];
  const shown = toShownLights(lights);
  consoleLightsAtom.set(shown);
  const isStillMeant = () => consoleLightsAtom.get() === shown;
  if (lights.length > 0) void repeatChange(() => putVideoStationPeripheralLight(lights), { isStillMeant });
  return undefined;
}

/** Reads the values that the lights have when they leave the factory, from the description of the console. */
async function readDefaultLights(): Promise<LightRecord[]> {
  const description = await readConsoleSection('light');
  const lights = (description?.list('Light') ?? [])
    .filter((kind) => kind.supports())
    .flatMap((kind) =>
      kind.list('LightOne').map((light) => ({
        lightType: kind.number('LightType') as LightType,
        mode: 0,
        index: light.number('Index') ?? 0,
        onOff: light.number('OnOff.Value') === OnOff.on ? OnOff.on : OnOff.off,
        position: light.number('Position') ?? 0,
        brightness: light.number('Brightness.Value') ?? 0,
        color: {
          R: light.number('Color.R.Value') ?? 0,
          G: light.number('Color.G.Value') ?? 0,
          B: light.number('Color.B.Value') ?? 0,
        },
      })),
    );
  return toShownLights(lights);
}

/**
 * Resets the lights. That goes the way of all changes, so that one which is still waiting does not come after it. The
 * operator is told when the console has not said how its lights leave the factory.
 */
export async function resetLights(): Promise<void> {
  const defaults = new Map((await readDefaultLights()).map((light) => [nameLight(light), light]));
  const lights = consoleLightsAtom.get().filter((light) => defaults.has(nameLight(light)));
  if (lights.length === 0) toast.error(formatMessage({ id: 'operation-failed-tip' }));
  else await lightSetting.set(lights, (light) => defaults.get(nameLight(light)) ?? light);
}
