import type { MessageId } from '../../foundation/messages/lookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { isSeen } from '../../screens/air/isScreenOnAir';
import { useScreenStore } from '../../screens/stores/screenStore';

interface ScreensAtStakeProps {
  snList: readonly string[];
  /** What happens to the screens that it names. */
  messageId?: MessageId;
}

/** Names the screens that the audience sees and that these devices send a part of. */
export function ScreensAtStake({ snList, messageId = 'device-info-power-dark' }: ScreensAtStakeProps) {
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
        <strong>{formatMessage({ id: messageId }, { names })}</strong>
      </p>
    )
  );
}
