import { readDocuments, toListing } from '../../featureDescriptions';
import type { ServiceState } from '../state';

const [TIMECODE, LIGHTS] = ['public/timeCode.xml', 'public/light.xml'];

/** What the console says of itself. Consoles differ in their lights, and some know no timecode. */
export function describeConsole({ consoleSystem: { lacking } }: ServiceState): string {
  const { [TIMECODE]: timecode = '', [LIGHTS]: lights = '', ...documents } = readDocuments('console');
  return toListing({
    ...documents,
    [TIMECODE]: lacking?.hasNoTimecode ? timecode.replace('Support="1"', 'Support="0"') : timecode,
    [LIGHTS]: (lacking?.lights ?? []).reduce(
      (text, kind) => text.replace(`LightType="${kind}" Support="1"`, `LightType="${kind}" Support="0"`),
      lights,
    ),
  });
}
