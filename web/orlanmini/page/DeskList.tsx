/*
 * Draws one button for each desk in the store's list and marks the one whose serial number equals
 * the store's selected key. A click runs `selectDesk` only if `refuseDuringCheck` gives a falsy
 * answer, and the component keeps no choice of its own.
 */
import { refuseDuringCheck } from '../../veskos/device/levers/leverCheck';
import { selectDesk } from '../link/smallDesks';
import { useFormatMessage } from '../messages/lookup';
import { useMiniPageStore } from '../stores/miniPageStore';
import { findDeskObstacle } from './findDeskObstacle';

/** Lists all small desks that the service knows. */
export function DeskList() {
  const formatMessage = useFormatMessage();
  const desks = useMiniPageStore((state) => state.orlanminiDeviceList);
  const selected = useMiniPageStore((state) => state.selectedMiniDeviceKey);
  return (
    <nav className="desk-list" aria-label={formatMessage({ id: 'mini-page-desks' })}>
      {desks.map((desk) => {
        // An obstacle does not disable the button. Its text takes the place of the serial number,
        // and the desk can still be selected.
        const obstacle = findDeskObstacle(desk);
        const name = desk.deviceName || desk.sn;
        return (
          <button
            key={desk.sn}
            type="button"
            data-sn={desk.sn}
            title={name}
            aria-current={desk.sn === selected}
            onClick={() => refuseDuringCheck() || selectDesk(desk.sn)}
          >
            <b className="ellipsis">{name}</b>
            <span className="ellipsis">{obstacle ? formatMessage({ id: obstacle }) : desk.sn}</span>
          </button>
        );
      })}
    </nav>
  );
}
