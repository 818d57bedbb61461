import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { useBizModelStore } from './bizModelStore';

/** Gives the id of this project, or else of the one that is open. */
export const resolveProjectIdentify = (given?: string | number | null): string | undefined =>
  [
    given,
    useBizModelStore.getState().engineData?.identify,
    useDeviceListStore.getState().deviceList[0]?.projectInfo?.identify,
  ]
    .map((identify) => String(identify ?? ''))
    .find(Boolean);
