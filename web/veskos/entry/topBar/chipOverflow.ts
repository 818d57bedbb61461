import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { toShownStage, useProjectDeviceStore } from '../../api/stores/projectDevices';
import { type DeviceCondition, getDeviceCondition } from '../../devices/home/condition/deviceCondition';

const TROUBLES: readonly DeviceCondition[] = ['offline', 'invalid', 'needsLogin', 'failed', 'silent'];

/** The entered device always shows: it takes the last place when it has none of its own. */
export function splitChips(snList: readonly string[], enteredSn: string | undefined, room: number) {
  const shown = snList.slice(0, Math.max(room, 1));
  if (enteredSn && snList.includes(enteredSn) && !shown.includes(enteredSn)) shown[shown.length - 1] = enteredSn;
  return { shown, hidden: snList.filter((sn) => !shown.includes(sn)) };
}

/** How many of these devices need the operator. A fault must not go unseen for lack of room. */
export function useTroubleCount(snList: readonly string[]): number {
  const readiness = useProjectDeviceStore((state) => state.readiness);
  return useDeviceListStore(
    ({ deviceList }) =>
      deviceList.filter(
        (device) =>
          TROUBLES.includes(getDeviceCondition(device, toShownStage(readiness[device.sn]), true)) &&
          snList.includes(device.sn),
      ).length,
  );
}
