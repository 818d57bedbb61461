import { isSuccess } from '../../../api/client/serviceReply';
import { getVideoStationPeripheralLight } from '../../../api/endpoints/videoStation';
import type { LightType } from '../../../foundation/enums/consoleSettings';
import type { LightRecord } from '../../../foundation/types/consoleSettings';

/** The console's lights of these types, all dark, for a test that begins with them so. Empty when they are unknown. */
export async function fetchDarkLights(types: readonly LightType[]): Promise<LightRecord[]> {
  const reply = await getVideoStationPeripheralLight();
  if (!isSuccess(reply)) return [];
  return reply.data
    .filter(({ lightType }) => lightType !== undefined && types.includes(lightType))
    .map((light) => ({ ...light, brightness: 0 }));
}
