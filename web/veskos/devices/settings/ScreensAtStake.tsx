import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { isSeen } from '../../screens/air/isScreenOnAir';
import { useScreenStore } from '../../screens/stores/screenStore';

/** Names the screens that the audience sees and that a device sends a part of. */
export function ScreensAtStake({ sn }: { sn: string }) {
  const formatMessage = useFormatMessage();
  const names = useScreenStore(({ allScreen }) =>
    allScreen
      .filter((screen) => screen.snList.includes(sn) && isSeen(screen))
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
