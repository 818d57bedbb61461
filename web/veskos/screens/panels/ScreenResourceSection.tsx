import { KitIcon } from '../../../kit/controls/iconFont';
import { CustomSwitch } from '../../../kit/controls/smallControls';
import { useScreenResourceStateStore } from '../../api/stores/screenResourceState';
import { OnOff } from '../../foundation/enums/screen';
import type { MessageId } from '../../foundation/messages/lookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';

const LABEL_ID = 'common-screen-resource-show';

/** Shows or hides on the operating page how much of the cards' resources the screens take. */
export function ScreenResourceSection() {
  const formatMessage = useFormatMessage();
  const { screenResouceState, setScreenResouceState } = useScreenResourceStateStore();
  return (
    <section>
      <div className="fenn-field-row" data-kind="switch">
        <ScreenResourceLabel label={LABEL_ID} screenResouceState={screenResouceState} />
        <CustomSwitch
          size="small"
          aria-label={formatMessage({ id: LABEL_ID })}
          checked={Boolean(screenResouceState)}
          onChange={(isOn) => setScreenResouceState(isOn ? OnOff.on : OnOff.off)}
        />
      </div>
    </section>
  );
}

interface ScreenResourceLabelProps {
  label: MessageId;
  screenResouceState: OnOff;
}

/** An eye beside the label tells that the operator sees the resources. */
export function ScreenResourceLabel({ label, screenResouceState }: ScreenResourceLabelProps) {
  const formatMessage = useFormatMessage();
  return (
    <span className="fenn-field-label">
      {formatMessage({ id: label })}{' '}
      {label === LABEL_ID && screenResouceState === OnOff.on && <KitIcon type="icon-eye-fill" />}
    </span>
  );
}
