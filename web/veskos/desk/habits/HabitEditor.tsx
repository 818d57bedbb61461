import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { ConfigType } from '../../foundation/enums/deskConfig';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { CustomConfigStore } from '../stores/customConfigStore';

/** The editor of the habit that is chosen as `selectedHabitConfig`: on which keys the objects of the project lie. */
export function HabitEditor() {
  const formatMessage = useFormatMessage();
  return (
    <KitButton onClick={() => CustomConfigStore.setState({ configType: ConfigType.defalut })}>
      {formatMessage({ id: 'config-back-to-switch' })}
    </KitButton>
  );
}
