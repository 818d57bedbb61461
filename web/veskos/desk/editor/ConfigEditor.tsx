import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { ConfigType } from '../../foundation/enums/deskConfig';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { CustomConfigStore } from '../stores/customConfigStore';

/** The editor of the configuration that is open in `CustomConfigStore`. */
export function ConfigEditor() {
  const formatMessage = useFormatMessage();
  return (
    <KitButton onClick={() => CustomConfigStore.setState({ configType: ConfigType.defalut, isConfiguring: false })}>
      {formatMessage({ id: 'config-back-to-console' })}
    </KitButton>
  );
}
