import { KitIcon } from '../../../kit/controls/iconFont/KitIcon';
import { getThemeToken } from '../../../kit/theme/tokens';
import type { OnOff } from '../../foundation/enums/screen';
import type { MessageId } from '../../foundation/messages/lookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';

interface Props {
  IsNormalScreen: boolean;
  label: MessageId;
  screenResouceState?: OnOff | boolean;
}

/** A label of the screen's attribute panel. That of the resources is marked while they are on display. */
export function ScreenResourceLabel({ IsNormalScreen, label, screenResouceState }: Props) {
  const text = useFormatMessage()({ id: label });
  const isMarked = label === 'common-screen-resource-show' && Boolean(screenResouceState);
  return (
    <span style={{ lineHeight: IsNormalScreen ? '18px' : '32px' }}>
      {text} {isMarked && <KitIcon type="icon-eye-fill" color={getThemeToken('a06')} />}
    </span>
  );
}
