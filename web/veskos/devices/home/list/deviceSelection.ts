import { toggleEntry } from '../../../../common/toggleEntry';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';

/** A row of a device list: a device, or a group of them. */
interface DeviceNode {
  sn?: string;
  devices?: readonly { sn: string }[];
}

/** Selects the devices of a row. With Ctrl or Shift held, a device joins the selection or leaves it. */
export function handleDeviceSelectClick(
  { ctrlKey, shiftKey }: Pick<MouseEvent, 'ctrlKey' | 'shiftKey'>,
  { sn, devices }: DeviceNode,
  isBlocked = false,
): void {
  if (isBlocked) return;
  const clicked = sn ? [sn] : (devices ?? []).map((device) => device.sn);
  const { selectedDeviceSN: selected, setSelectedDeviceSN } = useDeviceListStore.getState();
  if (!ctrlKey && !shiftKey) setSelectedDeviceSN(clicked);
  else if (sn) setSelectedDeviceSN(toggleEntry(selected, sn));
}

interface DragStart<Data> {
  active: { id: number | string; data: Data };
  activatorEvent: Event;
}

/** The rows that a drag in a device list has taken up, and the place where it did. */
export function handleDragStartPoint<Data>({ active, activatorEvent }: DragStart<Data>) {
  const touch = 'touches' in activatorEvent ? (activatorEvent as TouchEvent).touches[0] : undefined;
  const { clientX = 0, clientY = 0 } = touch ?? (activatorEvent as Partial<MouseEvent>);
  return { activeId: String(active.id), activeData: active.data, startPoint: { x: clientX, y: clientY } };
}
