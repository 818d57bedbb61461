import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { isSeen } from '../../screens/air/isScreenOnAir';
import { useScreenStore } from '../../screens/stores/screenStore';

/** Names the screens that the audience sees and that these devices send a part of. */
export function ScreensAtStake({ snList }: { snList: readonly string[] }) {
  const formatMessage = useFormatMessage();
  const names = useScreenStore(({ allScreen }) =>
    allScreen
      .filter((screen) => screen.snList.some((sn) => snList.includes(sn)) && isSeen(screen))
      .map(({ name }) => name)
      .join(', '),
  );
  return (
    names && (
      <p className="at-stake">
        <strong>{formatMessage({ id: 'device-info-power-dark' }, { names })}</strong>
      </p>
    )
  );
}
