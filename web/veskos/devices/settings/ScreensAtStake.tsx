import type { MessageId } from '../../foundation/messages/lookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { isSeen } from '../../screens/air/isScreenOnAir';
import { useScreenStore } from '../../screens/stores/screenStore';

/** Lists the screens that the audience sees and that these devices send a part of. */
export const listScreensAtStake = (snList: readonly string[], { allScreen } = useScreenStore.getState()) =>
  allScreen.filter((screen) => screen.snList.some((sn) => snList.includes(sn)) && isSeen(screen));

interface ScreensAtStakeProps {
  snList: readonly string[];
  /** The only screens that are touched, where those are not all of the devices. */
  guids?: readonly string[];
  /** The text that says what happens to the named screens. */
  messageId?: MessageId;
}

/** The warning that names what the audience would miss. */
export function ScreensAtStake({ snList, guids, messageId = 'device-info-power-dark' }: ScreensAtStakeProps) {
  const formatMessage = useFormatMessage();
  const names = useScreenStore((state) =>
    listScreensAtStake(snList, state)
      .filter(({ guid }) => guids?.includes(guid) ?? true)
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
