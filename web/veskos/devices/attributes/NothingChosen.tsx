import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { AttributePanel } from './AttributePanel';

/**
 * Says that nothing is chosen. It also stands in for a panel whose thing is gone, such as a connector of a card that
 * was pulled out.
 */
export function NothingChosen() {
  const formatMessage = useFormatMessage();
  return (
    <AttributePanel title={formatMessage({ id: 'device-attributes' })}>
      <p className="no-rows">{formatMessage({ id: 'device-attributes-none' })}</p>
    </AttributePanel>
  );
}
