import { selectDesk } from '../link/deviceLists';
import { useFormatMessage } from '../messages/lookup';
import { useMiniPageStore } from '../stores/miniPageStore';
import { findDeskObstacle } from './findDeskObstacle';

/** All small desks that the service knows. */
export function DeskList() {
  const formatMessage = useFormatMessage();
  const desks = useMiniPageStore((state) => state.orlanminiDeviceList);
  const selected = useMiniPageStore((state) => state.selectedMiniDeviceKey);
  return (
    <nav className="desk-list">
      {desks.map((desk) => {
        const obstacle = findDeskObstacle(desk);
        return (
          <button key={desk.sn} type="button" aria-current={desk.sn === selected} onClick={() => selectDesk(desk.sn)}>
            <b className="ellipsis">{desk.deviceName || desk.sn}</b>
            <span className="ellipsis">{obstacle ? formatMessage({ id: obstacle }) : desk.ip}</span>
          </button>
        );
      })}
    </nav>
  );
}
